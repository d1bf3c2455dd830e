#pragma once

#include "foundation/irrlicht.h"

/// A combo box whose text keeps clear of the frame, which that of Irrlicht's own touches.
irr::gui::IGUIComboBox* addIndentedComboBox(irr::gui::IGUIEnvironment& environment,
                                            const irr::core::recti& place,
                                            irr::gui::IGUIElement* parent = nullptr, int id = -1);
