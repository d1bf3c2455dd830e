#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "foundation/Counted.h"
#include "foundation/clock.h"
#include "foundation/irrlicht.h"

// The layer over Irrlicht: everything that this release does otherwise than the rest of the system
// expects is set right here, once. Main thread only, one device at a time.
namespace engine {

/// Opens the window, or returns null. The caller drops the device. Full screen has the desktop's size.
irr::IrrlichtDevice* openDevice(irr::core::dimension2du size, bool fullscreen, irr::u8 antiAlias);

/// Desktop resolution in pixels, also on X servers without a list of video modes. (0, 0) without a display.
/// Waits for a screen that is off.
/// Call it before openDevice(): Irrlicht logs to the device made last.
irr::core::dimension2du desktopSize();

/// Begins a scene: clears colour and depth and gives the whole window back as viewport. Whoever draws frames
/// keeps the screen lit.
void beginFrame(irr::video::IVideoDriver& driver, irr::video::SColor clear);

/// Cuts `wanted` to the current target and makes it the viewport; the destructor restores the old one.
class ViewportScope {
public:
    ViewportScope(irr::video::IVideoDriver& driver, irr::core::recti wanted);
    ~ViewportScope();
    ViewportScope(const ViewportScope&) = delete;
    ViewportScope& operator=(const ViewportScope&) = delete;

    /// False when nothing of the rectangle is left: draw nothing.
    explicit operator bool() const { return visible_; }

    /// What is left of the rectangle, in target pixels.
    const irr::core::recti area;

private:
    irr::video::IVideoDriver& driver_;
    const irr::core::recti previous_;
    const bool visible_;
};

/// Draws into a texture until destroyed, then restores the previous target and its viewport.
/// The texture then holds colours already multiplied by their alpha. drawBuffer() knows; whoever draws it in
/// a half-transparent colour multiplies that by its alpha too. Solid things in it need opaque colours.
class TargetScope {
public:
    TargetScope(irr::video::IVideoDriver& driver, irr::video::ITexture& target,
                std::optional<irr::video::SColor> clear);
    ~TargetScope();
    TargetScope(const TargetScope&) = delete;
    TargetScope& operator=(const TargetScope&) = delete;

private:
    irr::video::IVideoDriver& driver_;
    const irr::core::recti previous_;
    irr::video::ITexture* const outer_;
};

/// Draws triangles with the current transforms. `material` may say what it means in Irrlicht's own terms;
/// what reaches the driver blends, clamps and filters as meant.
void drawBuffer(irr::video::IVideoDriver& driver, const irr::scene::IMeshBuffer& buffer,
                const irr::video::SMaterial& material);

/// Draws one scene node (mesh, camera, light, sky) outside the scene manager's own drawing.
void drawNode(irr::scene::ISceneManager& scene, irr::scene::ISceneNode& node, irr::u32 timeMs);

/// Compiles a shader material. On failure logs and returns `base`, so that something sound is drawn.
irr::video::E_MATERIAL_TYPE addShader(irr::video::IVideoDriver& driver, const char* vertex, const char* pixel,
                                      irr::video::IShaderConstantSetCallBack& callback,
                                      irr::video::E_MATERIAL_TYPE base);

/// Removes a texture that the driver may still have in use. Null is allowed.
void removeTexture(irr::video::IVideoDriver& driver, irr::video::ITexture* texture);

/// A texture that nobody else has. It leaves the driver with its owner.
struct RemoveTexture {
    irr::video::IVideoDriver* driver = nullptr;
    void operator()(irr::video::ITexture* texture) const { removeTexture(*driver, texture); }
};
using OwnedTexture = std::unique_ptr<irr::video::ITexture, RemoveTexture>;

/// Keeps the screen saver away for a minute: a pilot may touch nothing for hours. Costs nothing when called
/// often, and waits for nothing: the request goes out with the frame.
void keepScreenLit(irr::video::IVideoDriver& driver);

/// The clock of keepScreenLit(), which tests replace.
inline double (*litSecs)() = getSecs;

/// Has the window follow a desktop that gets another size. Called by beginFrame().
void keepFullScreen(irr::video::IVideoDriver& driver);

/// Called once when the window is gone for good, as when the desktop ends before the program at a log-out.
/// The program ends as soon as it returns. Until then nobody may draw or ask for input.
inline std::function<void()> OnWindowLost;

/// The window's picture, for the caller to drop; null when the window is not wholly on the screen.
irr::video::IImage* captureWindow(irr::video::IVideoDriver& driver);

/// The element and all its ancestors are visible.
bool isTrulyVisible(const irr::gui::IGUIElement* element);

/// Clicks a button as a finger would. False when it is disabled or hidden.
bool pressButton(irr::gui::IGUIElement& button);

/// The same in whatever state the button is.
void pressButtonAnyway(irr::gui::IGUIElement& button);

/// Gives a list box rows of that height, and a scroll bar that a thumb hits.
void fitListBox(irr::gui::IGUIListBox& list, irr::s32 rowHeight);

/// Gives the list of a combo box that just opened rows as high as the box. Call it first for every event.
void fitOpenComboBox(const irr::SEvent& event);

/// What a finger does on a list box, also on that of an open combo box, in place of what Irrlicht makes of
/// it: a row is chosen when the finger came down and is lifted on it, and the parent hears of a change, once.
/// A stroke scrolls the list and chooses nothing.
class FingerOnList {
public:
    /// The finger came down there.
    FingerOnList(irr::gui::IGUIListBox& list, irr::core::position2di place);

    void move(irr::core::position2di place);
    /// What hears of the change may remove the list.
    void lift(irr::core::position2di place);

private:
    irr::s32 getRow(irr::core::position2di place) const;

    const Counted<irr::gui::IGUIListBox> list_;
    irr::gui::IGUIScrollBar* bar_ = nullptr;
    const irr::s32 pressedRow_;  // -1 where none is
    const irr::s32 pressedY_;
    irr::s32 scrolledAtPress_ = 0;
    bool hasScrolled_ = false;
};

/// One finger's report; travels as a user event, since this release has no touch events.
struct Touch {
    enum Kind : irr::u8 { Down, Move, Up };
    irr::u8 finger = 0;
    Kind kind = Down;
    irr::core::position2di position;
};

/// An event without garbage in the fields that its maker does not set.
irr::SEvent zeroEvent(irr::EEVENT_TYPE type);
irr::SEvent touchEvent(Touch touch);
std::optional<Touch> asTouch(const irr::SEvent& event);

/// The back key of touch devices, which Irrlicht's list lacks.
constexpr auto KeyBrowserBack = irr::EKEY_CODE(0xA6);

/// Colour in the back buffer, for tests.
irr::u32 pixel(irr::video::IVideoDriver& driver, irr::s32 x, irr::s32 y);

}  // namespace engine
