/*
 * Builds the dark and light looks of the controls. The constructor loads the textures, registers
 * the extensions that are the same in both modes, sets the sizes and then applies a mode.
 * setMode() copies a palette into the default colours and registers the extensions that depend on
 * it anew, while OnScreenChanged() derives the sizes from the screen. Default colours are stored
 * in the parent skin, whereas the background is read straight from the palette.
 */
#include "graphics/skin/Skin.h"

#include <cmath>
#include <utility>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/RectangularAggregation.h"
#include "graphics/skin/ScrollBarImageSkinExtension.h"
#include "graphics/skin/looks.h"

using namespace irr;
using namespace gui;

namespace {

// White as a tint leaves the colours of a texture as they are.
const video::SColor Untinted = 0xFFFFFFFF;

/// What differs between the modes. Colours are 0xAARRGGBB.
struct Palette {
    // Compared by setMode(), so it must stay as it is where the display name may change.
    const char* name;
    const wchar_t* displayName;
    u32 background;
    u32 text;
    u32 list;
    u32 edit;
    u32 editFocused;
    u32 editDisabled;
    u32 scrollBar;
    u32 touchScrollBar;
    u32 lightItem;
    u32 darkItem;
    const char* sunkenPane;
};

// Indexed by Mode, so the order must be that of the enum: Dark is 0, Light is 1.
const Palette palettes[] = {
    {
        .name = "Dark",
        .displayName = L"Dark",
        .background = 0xFF40465B,
        .text = 0xFFFFFFFF,
        .list = 0xFF545C78,
        .edit = 0xFF545C78,
        .editFocused = 0xFF757E9F,
        .editDisabled = 0xFF283C4E,
        .scrollBar = 0xFF40465B,
        .touchScrollBar = 0xFF606060,
        .lightItem = 0xFF2B4055,
        .darkItem = 0xFF1D2C39,
        .sunkenPane = "sunkenPaneBgAlpha",
    },
    {
        .name = "Light",
        .displayName = L"Light",
        .background = 0xFFD5D6DD,
        .text = 0xFF000000,
        .list = 0xFFF5F5FF,
        .edit = 0xFFA8AE94,
        .editFocused = 0xFFDFE7FF,
        .editDisabled = 0xFFFFFFFF,
        .scrollBar = 0xFF9A9BA8,
        .touchScrollBar = 0xFFFFFFFF,
        .lightItem = 0xFF9DB5CD,
        .darkItem = 0xFF789BBA,
        .sunkenPane = "sunkenPaneBgAlphaLight",
    },
};

}  // namespace

// Members are initialised in the order of their declaration in the class. The driver, the services
// and the texture map must stay declared before the textures, since addButtonTexture() and
// loadTexture() use them here. Both services are called before the constructor ends, so neither
// may be empty.
Skin::Skin(Counted<IGUISkin> parent, IrrlichtDevice& device, Drawer2D& drawer, Services services, Mode mode)
    : IExtendableSkin(std::move(parent), device, drawer),
      driver_(*device.getVideoDriver()),
      services_(std::move(services)),
      buttonNormal_(addButtonTexture("bNormal", "button_normal_bright", 0.164f, 0.164f)),
      buttonPressed_(addButtonTexture("bPressed", "button_normal_pressed_bright", 0.164f, 0.164f)),
      sunkenPane_(addButtonTexture("sunkenPane", "sunkenPaneBg", 0.33f, 0.01f)),
      sunkenPaneFlat_(addButtonTexture("sunkenPaneFlat", "sunkenPaneFlat", 0.33f, 0.01f)),
      guiRectangle_(addButtonTexture("guiRectangle", "guiRectangle", 0.4f, 0.015f)),
      windowBackground_(addButtonTexture("windowBg", "windowBg", 0.4f, 0.1f)),
      windowBackgroundBright_(addButtonTexture("windowBgBright", "windowBgBright", 0.4f, 0.1f)),
      windowShadow_(addButtonTexture("windowShadow", "windowShadow", 0.4f, 0.1f)),
      buttonImage_(loadTexture("button")),
      buttonPressedImage_(loadTexture("button_pressed")),
      tick_(loadTexture("tick")),
      itemSelectIconSource_(loadTexture("ascending"), loadTexture("descending"), loadTexture("mkdir"),
                            loadTexture("file"), loadTexture("folder")),
      arrows_(*this, driver_) {
    // Boxes of panels and map labels
    addButtonTexture("pfdRect", "pfdRect", 0.3f, 0.05f);
    // The returned references are dropped, as these textures are found by name through
    // getButtonTexture().
    addButtonTexture("pfdLabel", "pfdLabel", 0.3f, 0.05f);
    addButtonTexture("pfdLabel2", "pfdLabel2", 0.3f, 0.05f);
    addButtonTexture("labelBg", "labelBg", 0.3f, 0.05f);
    addButtonTexture("label3DBg", "label3DBg", 0.1f, 0.05f);
    addButtonTexture("drawing", "drawing", 0.22f, 0.05f);

    addButtonStyles();
    addFixedExtensions();
    // These two colours are in no palette, so setMode() leaves them alone.
    IExtendableSkin::setColor(EGDC_GRAY_TEXT, 0xFF808080);
    IExtendableSkin::setColor(EGDC_HIGH_LIGHT, 0xFF0092D1);
    OnScreenChanged();
    setMode(mode);
}

std::string Skin::picturePath(const char* name) const {
    return services_.getAbsolutePath(std::string("media/") + name + ".png");
}

// The driver keeps the texture and returns the same one when asked for the path again, so repeated
// calls are cheap and callers must not drop it. Null when the file can't be loaded.
video::ITexture* Skin::loadTexture(const char* name) const {
    return driver_.getTexture(picturePath(name).c_str());
}

// A name already taken keeps its first texture, and the new arguments are ignored. The members can
// hold references to the result because a std::map doesn't move its entries when others are added.
const ButtonTexture& Skin::addButtonTexture(const char* name, const char* picture, float boxCorner,
                                            float screenCorner) {
    return buttonTextures_
        .try_emplace(name, driver_, getDrawer2D(), picturePath(picture), boxCorner, screenCorner)
        .first->second;
}

void Skin::addPane(unsigned id, const AggregateSkinExtension::Look& look) {
    registerExtension(std::make_unique<AggregateSkinExtension>(*this, look), id);
}

void Skin::addScrollBar(unsigned id, video::SColor color) {
    const ScrollBarSkinExtension::Look look{color, color, 0.09f, 0.3f};
    // The corner size is taken from the screen root at registration: a root of 1000 gives 10
    // pixels. The widening stays 0, so the thumb keeps its width and is clipped.
    const ScrollBarImageSkinExtension::Boxes boxes{
        .thumb = loadTexture("button_normal_bright"),
        .track = loadTexture("button_normal_pressed_bright"),
        .cornerFraction = 0.33f,
        .cornerSize = static_cast<float>(getScreenRoot(driver_) * 0.01)};
    registerExtension(std::make_unique<ScrollBarImageSkinExtension>(*this, look, boxes), id);
}

void Skin::addFixedExtensions() {
    registerExtension(std::make_unique<IAggregatableSkinExtension>(*this, true, false), looks::Element);
    const ScrollBarSkinExtension::Look plain{Untinted, 0xFFC4C6C9, 0.1f, 0.3f};
    registerExtension(std::make_unique<ScrollBarSkinExtension>(*this, plain), looks::PlainScrollBar);
    registerExtension(std::make_unique<RectangularAggregation>(*this), looks::Frame);
    addPane(looks::Paper, {.sunkenPane = true, .texture = loadTexture("sunkenPaneBg")});
    addScrollBar(looks::PaperScrollBar, Untinted);
}

// Uses the same ids in both modes, so each call destroys the extensions of the previous one. Reads
// mode_, which must be set before.
void Skin::addModeExtensions() {
    const Palette& palette = palettes[mode_];
    video::ITexture* border = loadTexture(palette.sunkenPane);
    addPane(looks::ActivePane, {.highlight = true, .sunkenPane = true, .texture = border});
    addPane(looks::Pane, {.sunkenPane = true, .texture = border});
    addPane(looks::Clear, {});
    addPane(looks::ActiveClear, {.highlight = true});
    addPane(looks::ActiveLight, {.highlight = true, .background = palette.lightItem});
    addPane(looks::ActiveDark, {.highlight = true, .background = palette.darkItem});
    addScrollBar(looks::ScrollBar, palette.touchScrollBar);
}

// The comparison is exact, so "light" gives the dark mode.
void Skin::setMode(const std::string& name) { setMode(name == palettes[Light].name ? Light : Dark); }

// The palette's colours are opaque. After a change of mode, setGUITransparency() has to be called
// again if the controls are to stay translucent.
void Skin::setMode(Mode mode) {
    mode_ = mode;
    const Palette& palette = palettes[mode];
    // This goes through the override below, which also tells the text service.
    setColor(EGDC_BUTTON_TEXT, palette.text);
    setColor(EGDC_3D_HIGH_LIGHT, palette.list);
    setColor(EGDC_EDITABLE, palette.edit);
    setColor(EGDC_FOCUSED_EDITABLE, palette.editFocused);
    setColor(EGDC_GRAY_EDITABLE, palette.editDisabled);
    setColor(EGDC_SCROLLBAR, palette.scrollBar);
    addModeExtensions();
}

const wchar_t* Skin::getModeName(Mode mode) { return palettes[mode].displayName; }

void Skin::OnScreenChanged() {
    const core::dimension2di screen(driver_.getScreenSize());
    const double root = getScreenRoot(driver_);
    const s32 buttonHeight = static_cast<s32>(root * buttonHeightPerRoot);
    // Multiplied first, since 6 / 10 alone is 0 in integers. A button height of 50 gives a check
    // box of 30, a tick of 38, made 39 by the lowest bit, and arrows of 18.
    const s32 checkBoxWidth = buttonHeight * 6 / 10;
    tickSize_ = checkBoxWidth * 64 / 50 | 1;  // odd, so that it has a pixel in its middle
    arrows_.resize(checkBoxWidth * 6 / 10);

    // Lists keep this much of their width free of text, and engine::fitListBox() makes their bars that wide.
    setSize(EGDS_SCROLLBAR_SIZE, buttonHeight * 6 / 5);
    setSize(EGDS_WINDOW_BUTTON_WIDTH, checkBoxWidth);  // which is also that of the arrow in combo boxes
    setSize(EGDS_TEXT_DISTANCE_X, buttonHeight / 10);
    setSize(EGDS_CHECK_BOX_WIDTH, checkBoxWidth);
    setSize(EGDS_BUTTON_WIDTH, static_cast<s32>(std::lround(root * buttonWidthPerRoot)));
    setSize(EGDS_BUTTON_HEIGHT, buttonHeight);
    setSize(EGDS_MESSAGE_BOX_GAP_SPACE, 10);
    // Text in message boxes takes between an eighth and half of the screen: 240 to 960 pixels on a
    // width of 1920.
    setSize(EGDS_MESSAGE_BOX_MIN_TEXT_WIDTH, screen.Width / 8);
    setSize(EGDS_MESSAGE_BOX_MAX_TEXT_WIDTH, screen.Width / 2);
    setSize(EGDS_MESSAGE_BOX_MIN_TEXT_HEIGHT, screen.Height / 8);
    setSize(EGDS_MESSAGE_BOX_MAX_TEXT_HEIGHT, screen.Height / 2);
}

// Comes from the palette, so setGUITransparency() doesn't affect it.
video::SColor Skin::getBackgroundColor() const { return palettes[mode_].background; }

video::SColor Skin::getColor(const std::string& name) const {
    // setMode() keeps the palette's list colour in this slot.
    return name == "bg" ? getBackgroundColor() : IExtendableSkin::getColor(EGDC_3D_HIGH_LIGHT);
}

void Skin::setColor(EGUI_DEFAULT_COLOR which, video::SColor color) {
    IExtendableSkin::setColor(which, color);
    // Told after the colour is stored, so the service finds the new value if it asks the skin.
    if (which == EGDC_BUTTON_TEXT) services_.setTextColor(color);
}

// Replaces the alpha and keeps the rest: 128 turns 0xFF0092D1 into 0x800092D1. The qualified calls
// go round the overrides, so the text service isn't told.
void Skin::setGUITransparency(int alpha) {
    for (int i = 0; i < EGDC_COUNT; ++i) {
        const auto which = static_cast<EGUI_DEFAULT_COLOR>(i);
        video::SColor color = IExtendableSkin::getColor(which);
        color.setAlpha(static_cast<u32>(alpha));
        IExtendableSkin::setColor(which, color);
    }
}

int Skin::getButtonStyle(const std::string& name) const {
    const auto found = styleIndexByName_.find(name);
    // 0 is a valid style number, hence -1 for an unknown name.
    return found == styleIndexByName_.end() ? -1 : found->second;
}

const ButtonTexture* Skin::getButtonTexture(const std::string& name) const {
    const auto found = buttonTextures_.find(name);
    // The pointer leads into the map itself. It stays good when more textures are added, and dies
    // with the skin.
    return found == buttonTextures_.end() ? nullptr : &found->second;
}
