#pragma once

#include <string>

#include "foundation/irrlicht.h"

/// Whether the element is the root or below it. Only compares addresses: the element may be deleted already.
bool findGUIElement(const irr::gui::IGUIElement* root, const irr::gui::IGUIElement* element);

/// Removes an element that may have the focus, or hold what has it. Irrlicht would leave the focus there.
void removeWithFocus(irr::gui::IGUIEnvironment& gui, irr::gui::IGUIElement& element);

/// Takes title bar and close button away.
void removeTitleBar(irr::gui::IGUIWindow& window);

/// Takes title bar and close button away, and fixes the window in its place.
void makeBare(irr::gui::IGUIWindow& window);

/// Moves a window back that was dragged over the edge of the screen.
void keepOnScreen(irr::gui::IGUIEnvironment& gui, irr::gui::IGUIWindow& window);

irr::core::recti getScreenArea(const irr::gui::IGUIEnvironment& gui);

/// Null for any other event than a click on a button.
irr::gui::IGUIElement* getClickedButton(const irr::SEvent& event);

bool releasesBackKey(const irr::SEvent& event);

/// Where the user goes on typing.
void moveCursorToEnd(irr::gui::IGUIEditBox& box);

// Whether something lies over a rectangle or a point of the window. Borders count for points only.

/// Only when the element can be seen, so neither it nor an ancestor is hidden.
bool isOverlayedBySingleGUIElement(const irr::gui::IGUIElement& element, const irr::core::recti& area);
bool isOverlayedBySingleGUIElement(const irr::gui::IGUIElement& element, irr::core::vector2di point);

/// By anything below the parent, whose own rectangle doesn't count.
bool isOverlayedByGUIElements(const irr::gui::IGUIElement& parent, const irr::core::recti& area);
bool isOverlayedByGUIElements(const irr::gui::IGUIElement& parent, irr::core::vector2di point);

/// Draws one frame with nothing but a text in its middle.
void drawState(irr::IrrlichtDevice& device, const std::wstring& text);

/// For what takes long: keeps the window alive and shows a text. False once the window is closed.
bool showState(irr::IrrlichtDevice& device, const std::wstring& text);
/// The same with "Please wait..." in the user's language.
bool showPleaseWait(irr::IrrlichtDevice& device);
