// Draws every control, text and shape into pictures, dark and light, on a small and on a large screen.

#include <cmath>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/skin/ScrollBarSkinExtension.h"
#include "graphics/skin/Skin.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/ScrollBar.h"
#include "gui/toolkit/SpinningGUIImage.h"
#include "support/TestWindow.h"

using namespace irr;
using namespace gui;

// AURILON_HOME must be a string literal, as the compiler joins it with the slash. The skin gets
// this function too, to find its own files.
static std::string home(const std::string& path) { return AURILON_HOME "/" + path; }

/// The user interface of one mode and screen. Places are in buttons: (1, 2) is one button from the left and
/// two from the top.
class Sheet : public IEventReceiver {
public:
    // Takes over the event receiver and the skin of the window until the destructor gives them
    // back, so only one sheet may exist for a window at a time.
    Sheet(TestWindow& window, Skin::Mode mode);
    ~Sheet() override;

    // Only adjusts the list of an open combo box. False tells that the event isn't used up, so the
    // others still get it.
    bool OnEvent(const SEvent& event) override {
        engine::fitOpenComboBox(event);
        return false;
    }

    void showButtons();
    void showControls();
    void showToolkit();
    void showShapes();

private:
    core::recti area(float x, float y, float width, float height) const;
    void click(const IGUIElement& element);
    // Draws the elements and then the given shapes over them. The function is called once in each
    // of two frames, so it has to leave fonts and colours ready for another run.
    void draw(const std::function<void()>& shapes = [] {});
    AggregateGUIElement* addAirports();
    BeautifulGUIButton* newButton(const wchar_t* text, const char* style, float space) const;
    video::ITexture* loadPicture(const std::string& name) const;
    void drawToolkitLooks();
    void drawShapes();

    // Must stay the first member: the ones below are initialized from it, in the order of their
    // declaration.
    TestWindow& window_;
    IGUIEnvironment& gui_ = window_.gui;
    Drawer2D drawer_{window_.device};
    FlexibleFontManager fonts_{window_.device};
    FlexibleFont* font_ = nullptr;
    // Declared after the drawer that it is given, so it is released before the drawer is
    // destroyed.
    Counted<Skin> skin_;
};

// The skin comes first, because area() asks it for the size of a button, and the scale of the font
// depends on that size.
Sheet::Sheet(TestWindow& window, Skin::Mode mode) : window_(window) {
    skin_.reset(new Skin(Counted<IGUISkin>(gui_.createSkin(EGST_WINDOWS_CLASSIC)), window.device, drawer_,
                         {home, setAllBeautifulTextStandardColor}, mode));
    // The device keeps a plain pointer to this sheet, which the destructor has to take back.
    window.device.setEventReceiver(this);
    skin_->setGUITransparency(255);
    gui_.setSkin(skin_.get());

    fonts_.addFontLoader(std::make_unique<BMFontLoader>(fonts_));
    font_ = fonts_.getFont(home("media/sdff/Roboto.fnt").c_str());
    font_->setDefaultMaterialType(fonts_.getSDFFMaterialType());
    // Chosen so that eight broad letters fit into one button. The same factor for width and height
    // keeps the shape of the letters.
    const f32 scale =
        font_->calculateOptimalScale(L"OOOOOOOO", core::dimension2du(area(0, 0, 1, 1).getSize()));
    font_->setDefaultScale({scale, scale});
    skin_->setFont(font_);
}

// The window outlives the sheet, so nothing in it may still refer to the sheet's members. The
// elements go first, as some of them were given the drawer and the skin. A plain skin then
// replaces the own one, before the drawer and the fonts are destroyed.
Sheet::~Sheet() {
    window_.device.setEventReceiver(nullptr);
    gui_.clear();
    gui_.setSkin(Counted<IGUISkin>(gui_.createSkin(EGST_WINDOWS_CLASSIC)).get());
}

// Turns buttons into pixels. With a button of 100 by 40, area(0.5, 1, 2, 1) is the rectangle from
// (50, 40) to (250, 80). The far edge is worked out from the sum and not from a rounded width, so
// areas side by side meet without a gap. For an element with a parent, the result counts from the
// parent's corner.
core::recti Sheet::area(float x, float y, float width, float height) const {
    const auto w = static_cast<float>(skin_->getSize(EGDS_BUTTON_WIDTH));
    const auto h = static_cast<float>(skin_->getSize(EGDS_BUTTON_HEIGHT));
    return {s32(x * w), s32(y * h), s32((x + width) * w), s32((y + height) * h)};
}

void Sheet::draw(const std::function<void()>& shapes) {
    for (int frame = 0; frame < 2; ++frame) {  // the first one after a resize still has the old size
        // The background is cleared with the colour of the skin, then come the elements and on top
        // of them the shapes, all in one frame.
        engine::beginFrame(window_.driver, skin_->getBackgroundColor());
        gui_.drawAll();
        shapes();
        window_.driver.endScene();
    }
}

/// Each style as it is, pressed and disabled.
void Sheet::showButtons() {
    // Fifteen ids to a column, and each column is 2.5 buttons wide: id 32 is in column 2 and row
    // 2, so at x = 5 and y = 2. The 57 ids fill three columns and twelve rows of the fourth.
    for (s32 id = 0; id < 57; ++id) {
        const float x = 2.5f * static_cast<float>(id / 15), y = static_cast<float>(id % 15);
        // From 27 on, except for 49, a button has no text to tell its id. Its place does: column
        // times 15 plus row.
        const bool hasIcon = id > 26 && id != 49;
        const core::stringw text = hasIcon ? core::stringw() : core::stringw(id);
        gui_.addButton(area(x + 0.05f, y + 0.05f, 1, 0.9f), nullptr, id, text.c_str());
        IGUIButton* pressed =
            gui_.addButton(area(x + 1.1f, y + 0.05f, 0.6f, 0.9f), nullptr, id, text.c_str());
        // A push button keeps its state, so it still looks pressed when the picture is drawn.
        pressed->setIsPushButton();
        pressed->setPressed();
        gui_.addButton(area(x + 1.75f, y + 0.05f, 0.6f, 0.9f), nullptr, id, text.c_str())->setEnabled(false);
    }
    // Only one element can have the focus, so this box alone shows that look. It is in the free
    // space below the fourth column, which ends with row 11.
    gui_.setFocus(gui_.addEditBox(L"focused", area(7.6f, 13, 2.2f, 1)));
    draw();
}

void Sheet::showControls() {
    // The places of the elements inside count from the corner of this window, not of the screen.
    IGUIWindow* form = gui_.addWindow(area(0.1f, 0.2f, 3.4f, 7), false);
    form->setDrawTitlebar(false);
    // The close button is an element of its own and would stay visible without the title bar.
    form->getCloseButton()->setVisible(false);
    gui_.addStaticText(L"Departure", area(0.2f, 0.4f, 1.4f, 1), false, true, form);
    gui_.addEditBox(L"EDDF", area(1.7f, 0.4f, 1.5f, 1), true, form);
    gui_.addStaticText(L"Destination", area(0.2f, 1.6f, 1.4f, 1), false, true, form);
    gui_.addEditBox(L"EDDM", area(1.7f, 1.6f, 1.5f, 1), true, form);
    gui_.addEditBox(L"disabled", area(1.7f, 2.8f, 1.5f, 1), true, form)->setEnabled(false);
    gui_.addCheckBox(true, area(0.2f, 2.8f, 1.4f, 1), form, -1, L"Terrain");
    gui_.addCheckBox(false, area(0.2f, 4, 1.4f, 1), form, -1, L"Airspaces");
    gui_.addCheckBox(true, area(1.7f, 4, 1.5f, 1), form, -1, L"disabled")->setEnabled(false);
    // The id of a button selects its look, so the number of the style is passed in its place.
    gui_.addButton(area(0.2f, 5.6f, 1.4f, 1), form, skin_->getButtonStyle("cancellation"), L"Cancel");
    gui_.addButton(area(1.7f, 5.6f, 1.5f, 1), form, skin_->getButtonStyle("confirmation"), L"Ok");

    // Begins at 3.7, as the first window ends at 3.5.
    IGUIWindow* lists = gui_.addWindow(area(3.7f, 0.2f, 3, 7), false);
    lists->setDrawTitlebar(false);
    lists->getCloseButton()->setVisible(false);
    IGUIListBox* list = gui_.addListBox(area(0.2f, 0.3f, 2.6f, 3.8f), lists, -1, true);
    for (const wchar_t* row :
         {L"Frankfurt", L"Gräfelfing", L"Munich", L"Nuremberg", L"Stuttgart", L"Ulm", L"Würzburg", L"Zurich"})
        list->addItem(row);
    // A share of the button's height, so the rows grow with the screen.
    list->setItemHeight(area(0, 0, 1, 0.8f).getHeight());
    // Counted from 0, so this is Munich.
    list->setSelected(2);
    // Irrlicht selects the first item that is added, so the closed box shows it.
    gui_.addComboBox(area(0.2f, 4.4f, 2.6f, 1), lists)->addItem(L"Nautical miles");
    // A new scroll bar goes from 0 to 100, so this is a little less than a third of the way.
    gui_.addScrollBar(true, area(0.2f, 5.8f, 2.6f, 0.7f), lists)->setPos(30);

    // No dialog of the program has any of these: they are as Irrlicht draws them.
    gui_.addWindow(area(6.9f, 0.2f, 3, 2), false, L"Title");
    IGUITabControl* tabs = gui_.addTabControl(area(6.9f, 2.5f, 3, 2.5f), nullptr, true, true);
    // In pixels, so it is taken from the height of a button to suit both screens.
    tabs->setTabHeight(area(0, 0, 1, 1).getHeight());
    tabs->addTab(L"Airport");
    tabs->addTab(L"Weather");
    IGUIContextMenu* menu = gui_.addContextMenu(area(6.9f, 5.4f, 1, 1));
    // A menu is removed by default when it loses the focus. The click on the combo box below takes
    // the focus away, and the menu would be gone before the picture is drawn.
    menu->setCloseHandling(ECMC_IGNORE);
    menu->addItem(L"Direct to");
    // The flag disables this item. The last item below has a check mark, so the menu shows each
    // state once.
    menu->addItem(L"Delete", -1, false);
    menu->addSeparator();
    menu->addItem(L"Show", -1, true, false, true);

    // Added after the rest, so nothing covers its list, and filled before the click, as the list
    // is built from the items when it opens.
    IGUIComboBox* opened = gui_.addComboBox(area(0.2f, 7.6f, 2.6f, 1));
    for (const wchar_t* item : {L"Feet", L"Metres", L"Flight level"}) opened->addItem(item);
    click(*opened);
    // The looks go into the same picture, over the elements.
    draw([this] { drawToolkitLooks(); });
}

void Sheet::showShapes() {
    draw([this] { drawShapes(); });
}

// Presses and releases the left button in the middle of the element, as the combo box needs both
// to open. The element must be visible and not covered there, because the environment looks for
// the target by the place.
void Sheet::click(const IGUIElement& element) {
    const core::position2di place = element.getAbsolutePosition().getCenter();
    for (const EMOUSE_INPUT_EVENT kind : {EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP}) {
        SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
        event.MouseInput.X = place.X;
        event.MouseInput.Y = place.Y;
        event.MouseInput.Event = kind;
        gui_.postEventFromUser(event);
    }
}

// The driver keeps the textures by name, so asking again in each frame doesn't read the file
// again. It also owns them, so they must not be dropped here.
video::ITexture* Sheet::loadPicture(const std::string& name) const {
    return window_.driver.getTexture(home("media/" + name + ".png").c_str());
}

// The style is given by name, and its number becomes the id of the button. The space is its part
// of the strip that it is put into.
BeautifulGUIButton* Sheet::newButton(const wchar_t* text, const char* style, float space) const {
    return new BeautifulGUIButton(
        &gui_, Strip::Row, {.space = space, .id = skin_->getButtonStyle(style)},
        {new BeautifulGUIText(&gui_, text, {.centerH = true, .centerV = true}, {})});
}

/// A list with its scroll bar.
AggregateGUIElement* Sheet::addAirports() {
    // Four names, while the pictures repeat after three rows and the ids after two, so the
    // combinations vary down the list. Row 4, counted from 0, is Frankfurt again, with a file and
    // id 7.
    const wchar_t* names[] = {L"EDDF  Frankfurt", L"EDDM  München", L"EDFE  Egelsbach", L"LSZH  Zürich"};
    auto* list = new AggregateGUIElement(&gui_, Strip::ScrollingColumn, {.space = 0.93f, .id = 3});
    // Thirty rows of 0.11 come to 3.3, far more than the list can show at once, so there is
    // something to scroll. Within a row, picture, text and button share the width: 0.15 + 0.6 +
    // 0.25 = 1.
    for (int i = 0; i < 30; ++i)
        list->addSubElement(new AggregateGUIElement(
            &gui_, Strip::Row, {.space = 0.11f, .activable = true, .id = i % 2 ? 6 : 7},
            {new BeautifulGUIImage(&gui_, drawer_, loadPicture(i % 3 ? "file" : "folder"),
                                   {.space = 0.15f, .maintainAspectRatio = true}),
             new BeautifulGUIText(&gui_, names[i % 4], {.centerV = true}, {.space = 0.6f}),
             newButton(L"Info", "stdNormal", 0.25f)}));
    auto* bar = new ScrollBar(&gui_, Axis::Vertical, {.space = 0.05f, .id = 10});
    // Connects the bar with the list, which are neighbours in the row below and otherwise know
    // nothing of each other.
    bar->linkToScrollable(list);
    // List, gap and bar fill the width: 0.93 + 0.02 + 0.05 = 1. The row isn't returned, as
    // showToolkit() gets it as the parent of the list.
    new AggregateGUIElement(&gui_, Strip::Row, {.id = 4, .rectangle = area(0.2f, 0.5f, 6, 13)},
                            {list, new EmptyGUIElement(&gui_, {.space = 0.02f}), bar});
    return list;
}

void Sheet::showToolkit() {
    AggregateGUIElement* airports = addAirports();
    // The places are brought up to date before the list is scrolled and a row is made active.
    airports->getParent()->updateAbsolutePosition();
    airports->setScrollPosition(0.1f, true);
    // The rows were made activable, and this one shows how an active row differs from its
    // neighbours.
    airports->getSubElement(4)->setActive(true, true);

    // Makes a new element with each call, as an element can have only one place in the column.
    const auto newGap = [&] { return new EmptyGUIElement(&gui_, {.space = 0.3f}); };
    // Created ahead of the column, as its state is set through the pointer. The same goes for the
    // disabled button.
    auto* ticked = new BeautifulCheckBox(&gui_, L"Terrain", {.centerV = true}, {});
    ticked->setChecked(true);
    BeautifulGUIButton* disabled = newButton(L"Disabled", "confirmation", 1);
    disabled->setEnabled(false);
    new AggregateGUIElement(
        &gui_, Strip::Column, {.id = 2, .rectangle = area(6.7f, 0.5f, 3, 13)},
        {new BeautifulCheckBox(&gui_, L"Airspaces", {.centerV = true}, {}), ticked,
         new BeautifulGUIText(&gui_, L"Two lines\nin the middle", {.centerH = true, .centerV = true},
                              {.space = 2}),
         addAggregatableEditBox(&gui_, L"EDDF", 1, true, -3), newGap(), addAggregatableComboBox(&gui_, 1, -1),
         newGap(), disabled, newGap(), newButton(L"Cancel", "cancellation", 1), newGap(),
         newButton(L"Ok", "confirmation", 1),
         new SpinningGUIImage(&gui_, drawer_, loadPicture("waiting"), -0.3,
                              {.space = 2, .maintainAspectRatio = true})});
    draw();
}

/// Numbers are the ids of toolkit elements.
void Sheet::drawToolkitLooks() {
    // Centres the id in both directions, so that a look in the picture can be traced to its
    // number.
    const auto label = [&](unsigned id, const core::recti& place) {
        font_->draw(core::stringw(id), place, skin_->getColor(EGDC_BUTTON_TEXT), true, true);
    };
    // The name is the same for all extensions and only the id tells them apart. The cast isn't
    // checked at run time, so this list may only have ids of strips, and the one below only ids of
    // scroll bars.
    for (const unsigned id : {2, 3, 4, 5, 6, 7, 8, 9}) {
        auto* look =
            static_cast<AggregateSkinExtension*>(skin_->getExtension(aggregatableSkinExtensionName, id));
        // Each id is 1.2 buttons to the right of the one before, beginning with 2 at 0.2, so 5 is
        // at 3.8.
        const core::recti place = area(0.2f + 1.2f * float(id - 2), 11.8f, 1, 1.5f);
        look->drawSunkenPane(nullptr, place, nullptr);
        label(id, place);
        const core::recti active = area(0.2f + 1.2f * float(id - 2), 13.8f, 1, 1);
        look->drawSunkenPane(nullptr, active, nullptr);
        // After the pane, so that the highlight lies on it, and before the label, which has to
        // stay readable.
        look->drawHighlight(nullptr, active, nullptr);
        label(id, active);
    }
    // To the right of the open combo box of showControls(), which ends at 2.8.
    float x = 3.8f;
    for (const unsigned id : {1, 10, 11}) {
        auto* bar =
            static_cast<ScrollBarSkinExtension*>(skin_->getExtension(aggregatableSkinExtensionName, id));
        // The first area is the slider, from 8.2 to 9, and it lies within the second one, the
        // whole bar from 7.6 to 10.1.
        bar->drawScrollbar(nullptr, area(x, 8.2f, 0.25f, 0.8f), area(x, 7.6f, 0.25f, 2.5f), nullptr);
        x += 0.5f;
    }
}

// Goes down the page: text, then lines, arcs and a star side by side, then pictures, then the
// textures of buttons. Lengths below the text are in heights of a button, for both directions, so
// the shapes look the same on each screen.
void Sheet::drawShapes() {
    const video::SColor text = skin_->getColor(EGDC_BUTTON_TEXT);
    // Kept to be set again after the text. Otherwise the second frame would begin with the scale
    // of the last line and draw all text 2.5 times as large.
    const core::vector2df scale = font_->getDefaultScale();
    float y = 0.1f;
    for (const float size : {0.7f, 1.0f, 1.5f, 2.5f}) {
        font_->setDefaultScale(scale * size);
        font_->draw(L"EDDF 07C  FL 085  121.850  Äß°  iIl1", area(0.1f, y, 10, 2), text);
        // A larger text needs more room below it: the lines are at 0.1, 0.8, 1.8 and 3.3, and the
        // shapes follow from 5.8 on.
        y += size;
    }
    font_->setDefaultScale(scale);

    const s32 h = area(0, 0, 1, 1).getHeight();
    const s32 top = area(0, y + 0.5f, 1, 1).UpperLeftCorner.Y;
    drawer_.setColor(text);
    // Slanting lines with widths of 1, 3, 5 and 7, to compare how smooth their edges are.
    for (s32 i = 0; i < 4; ++i)
        drawer_.drawLine(loadPicture("white"), {h / 2 + i * h, top + 2 * h}, {h + i * h, top}, 2 * i + 1,
                         0.5f);
    // Thicker arcs get smaller radii, so they lie inside each other: h - 3, h - 9 and h - 18. The
    // height of a button must therefore be more than 18 pixels.
    for (const s32 width : {1, 3, 6})
        drawer_.drawArc(nullptr, {6 * h, top + h}, static_cast<float>(h - 3 * width), 0, 270, 5, width, 0.1f);

    Drawer2D::Points star;
    // The angle grows by 0.6283, a tenth of a full turn. Odd points are at the full radius and
    // even ones at half of it, which gives five tips. The first point is at (9h, top + 1.5h).
    for (int i = 0; i < 10; ++i) {
        const float radius = static_cast<float>(i % 2 ? h : h / 2);
        star.push_back(
            {std::sin(float(i) * 0.6283f) * radius + 9 * h, std::cos(float(i) * 0.6283f) * radius + top + h});
    }
    drawer_.drawFilledPolygon(star, 0xFF388FFF, {0, 0}, {1, 1}, nullptr, 1);
    drawer_.setDefaultPolygonAAValue(0.25f);
    drawer_.drawPolygon(star, text, static_cast<float>(h) / 10, 0.1f, nullptr, true, 0.5f, true);
    // The colour of the text must not carry over to the pictures.
    drawer_.setColor(0xFFFFFFFF);

    // A square with the side h. The steps of 5h / 4 leave a gap of a quarter: with h = 40, the
    // first one goes from x = 20 to 60 and the next begins at 70.
    core::recti place(h / 2, top + 5 * h / 2, 3 * h / 2, top + 7 * h / 2);
    for (const char* name :
         {"ascending", "descending", "mkdir", "file", "folder", "gear", "tabletIcon", "gnssIcon",
          "nodrixIcon", "posSimIcon", "talosIcon", "gdl90Icon", "levilIcon", "combinationIcon",
          "pilotAwareIcon", "flyboxIcon", "gamepadIcon", "waiting", "tick"}) {
        drawer_.draw(loadPicture(name), place);
        place += core::position2di(5 * h / 4, 0);
    }
    // A new row, half a height below the pictures. The steps to the right didn't change the lower
    // edge, so it can still be read from the last place. These places are twice as wide, to show
    // how the textures stretch.
    place = {h / 2, place.LowerRightCorner.Y + h / 2, 5 * h / 2, place.LowerRightCorner.Y + 3 * h / 2};
    for (const char* name : {"pfdRect", "pfdLabel", "pfdLabel2", "labelBg", "label3DBg", "drawing",
                             "sunkenPane", "sunkenPaneFlat", "guiRectangle", "windowBgBright"}) {
        skin_->getButtonTexture(name)->drawButton(place);
        place += core::position2di(9 * h / 4, 0);
    }
}

// Takes the folder for the pictures, or else uses the current one.
int main(int argc, char** argv) {
    const std::string folder = argc > 1 ? argv[1] : ".";
    // The name of a page becomes the first part of the file name, so no two may be equal.
    const std::pair<const char*, void (Sheet::*)()> pages[] = {{"buttons", &Sheet::showButtons},
                                                               {"controls", &Sheet::showControls},
                                                               {"toolkit", &Sheet::showToolkit},
                                                               {"shapes", &Sheet::showShapes}};
    TestWindow window;
    // Two sizes, two modes and four pages make 16 pictures.
    for (const core::dimension2du size : {core::dimension2du(800, 480), core::dimension2du(1920, 1080)}) {
        window.resize(size);
        for (const auto& [mode, modeName] : {std::pair(Skin::Dark, "dark"), {Skin::Light, "light"}})
            for (const auto& [name, show] : pages) {
                // A new sheet for each page, so that no element of the page before is left. The
                // picture is saved while the sheet still exists, under a name such as
                // controls-dark-800.png.
                Sheet sheet(window, mode);
                (sheet.*show)();
                window.save(folder + "/" + name + "-" + modeName + "-" + std::to_string(size.Width) + ".png");
            }
    }
}
