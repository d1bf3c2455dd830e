#pragma once

#include "gui/toolkit/Axis.h"

class KineticScroll;

/// For content without a scroll bar: a line along the far edge of `view`, as long as what is seen is of the
/// whole. Nothing when all is seen.
void drawScrollMark(irr::gui::IGUIEnvironment& gui, const KineticScroll& scroll, Axis axis,
                    const irr::core::recti& view, const irr::core::recti* clip);
