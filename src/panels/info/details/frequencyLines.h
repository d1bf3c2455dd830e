#pragma once

#include "charts/Frequency.h"
#include "foundation/irrlicht.h"

class Context;

/// Adds a line such as "TWR: 118.100, 121.500" for each group, broken where the list is too narrow for it.
/// Returns the height in pixels of the highest line that has a frequency.
unsigned addFrequenciesToListbox(const Context& context, const FrequencyMap& groups,
                                 irr::gui::IGUIListBox& list);
