#pragma once

#include "foundation/irrlicht.h"

/// A combo box whose text keeps clear of the frame, which that of Irrlicht's own touches.
irr::gui::IGUIComboBox* addIndentedComboBox(irr::gui::IGUIEnvironment& environment,
                                            const irr::core::recti& place,
                                            irr::gui::IGUIElement* parent = nullptr, int id = -1);

/// Shortens what the closed box shows, where that would be cut off without a sign. Call it after each change
/// of the selection or the size.
void fitSelectedText(const irr::gui::IGUIEnvironment& environment, irr::gui::IGUIComboBox& box);

/// Brings the list of a combo box that just opened to the front, also over the rows under it, and makes it
/// wide enough for its items, as far as the screen goes. Call it for every event, after
/// engine::fitOpenComboBox().
void showOpenComboBox(const irr::gui::IGUIEnvironment& environment, const irr::SEvent& event);

/// Whether the element belongs to the list that an open combo box shows. Such a list has the focus.
bool isInOpenComboBox(const irr::gui::IGUIElement& element);

/// What holds the closed combo box that the element belongs to; any other element itself, also null.
/// Irrlicht's would take the wheel for another choice.
irr::gui::IGUIElement* leaveClosedComboBox(irr::gui::IGUIElement* element);
