/*
 * Shared helpers for the user interface: they search and trim the element tree, place windows,
 * sort out events, test what lies over a place, and draw a plain text screen. No element is
 * remembered between calls. The overlay tests for rectangles and points run through one recursive
 * template, where the type of the place picks the matching covers(). showPleaseWait() leads to
 * showState(), which handles window messages before drawState() makes the frame.
 */
#include "gui/guiUtilities.h"

#include "foundation/math/rects.h"
#include "foundation/text/LanguageManager.h"
#include "graphics/engine.h"

using namespace irr;
using gui::IGUIElement;

bool findGUIElement(const IGUIElement* root, const IGUIElement* element) {
    if (!root || !element) return false;
    if (root == element) return true;
    for (const IGUIElement* child : root->getChildren())
        if (findGUIElement(child, element)) return true;
    return false;
}

void removeWithFocus(gui::IGUIEnvironment& gui, IGUIElement& element) {
    // Asked before the removal: remove() may delete the element and its children, and then there
    // is no tree left to search. When nothing has the focus, the search gets null and answers
    // false.
    const bool hasFocus = findGUIElement(&element, gui.getFocus());
    element.setVisible(false);  // a modal one that can be seen gives no focus away
    element.remove();           // nor does it while it has a parent
    if (hasFocus) gui.setFocus(nullptr);
}

void removeTitleBar(gui::IGUIWindow& window) {
    window.getCloseButton()->setVisible(false);
    window.setDrawTitlebar(false);
}

void makeBare(gui::IGUIWindow& window) {
    removeTitleBar(window);
    window.setDraggable(false);
}

void keepOnScreen(gui::IGUIEnvironment& gui, gui::IGUIWindow& window) {
    const core::recti place = window.getAbsolutePosition();
    const core::recti visible = limitRect(place, gui.getRootGUIElement()->getAbsolutePosition());
    // Both rectangles are screen pixels, but a relative position counts from the parent. With the
    // parent's corner at (100, 50), a place that starts at (120, 60) becomes (20, 10).
    if (visible != place)
        window.setRelativePosition(visible - window.getParent()->getAbsolutePosition().UpperLeftCorner);
}

core::recti getScreenArea(const gui::IGUIEnvironment& gui) {
    return {{0, 0}, core::dimension2di(gui.getVideoDriver()->getScreenSize())};
}

IGUIElement* getClickedButton(const SEvent& event) {
    // The type is tested first, since GUIEvent shares its memory with the data of the other event
    // types.
    const bool isClick =
        event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == gui::EGET_BUTTON_CLICKED;
    return isClick ? event.GUIEvent.Caller : nullptr;
}

bool releasesBackKey(const SEvent& event) {
    return event.EventType == EET_KEY_INPUT_EVENT && event.KeyInput.Key == engine::KeyBrowserBack &&
           !event.KeyInput.PressedDown;
}

void moveCursorToEnd(gui::IGUIEditBox& box) {
    SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    event.KeyInput.Key = KEY_END;
    event.KeyInput.PressedDown = true;
    box.OnEvent(event);
}

// The area is a copy, so clipping leaves the caller's alone. Mere contact is no cover: 0 to 10
// clipped against 10 to 20 leaves a width of 0.
static bool covers(const IGUIElement& element, core::recti area) {
    area.clipAgainst(element.getAbsolutePosition());
    return area.getWidth() > 0 && area.getHeight() > 0;
}

static bool covers(const IGUIElement& element, core::vector2di point) {
    return element.getAbsolutePosition().isPointInside(point);
}

// A hidden child rules out all that is below it. A visible one that misses the place is still
// searched, because its children may reach beyond its rectangle.
template <class Place>
static bool isCoveredBelow(const IGUIElement& parent, const Place& place) {
    for (const IGUIElement* child : parent.getChildren())
        if (child->isVisible() && (covers(*child, place) || isCoveredBelow(*child, place))) return true;
    return false;
}

bool isOverlayedBySingleGUIElement(const IGUIElement& element, const core::recti& area) {
    return engine::isTrulyVisible(&element) && covers(element, area);
}

bool isOverlayedBySingleGUIElement(const IGUIElement& element, core::vector2di point) {
    return engine::isTrulyVisible(&element) && covers(element, point);
}

bool isOverlayedByGUIElements(const IGUIElement& parent, const core::recti& area) {
    return isCoveredBelow(parent, area);
}

bool isOverlayedByGUIElements(const IGUIElement& parent, core::vector2di point) {
    return isCoveredBelow(parent, point);
}

void drawState(IrrlichtDevice& device, const std::wstring& text) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    engine::beginFrame(driver, {255, 0, 0, 0});
    if (gui::IGUIFont* font = device.getGUIEnvironment()->getSkin()->getFont())
        font->draw(text.c_str(), core::recti({0, 0}, core::dimension2di(driver.getScreenSize())),
                   {255, 255, 255, 255}, true, true);
    driver.endScene();
}

bool showState(IrrlichtDevice& device, const std::wstring& text) {
    // Messages are handled first, so that the question whether the window is active gets a fresh
    // answer. An inactive window isn't drawn, but the result still tells whether the device runs.
    const bool running = device.run();
    if (device.isWindowActive()) drawState(device, text);
    return running;
}

bool showPleaseWait(IrrlichtDevice& device) {
    static const ConstantLanguagePhrases defaultPhrases{{L"PLEASE_WAIT", L"Please wait..."}};
    return showState(device, translate(L"PLEASE_WAIT", defaultPhrases));
}
