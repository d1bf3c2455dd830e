#pragma once

#include "foundation/irrlicht.h"

/// For a window that opens over the whole screen. Questions, messages and the welcome page take all taps
/// until they are answered, and would be lost behind it.
void bringBoxesToFront(irr::gui::IGUIElement& root);

/// Whether one of them lies in front of the element.
bool isUnderBox(const irr::gui::IGUIElement& element);
