#pragma once

#include "foundation/irrlicht.h"

class Context;
class PanelText;

/// Tells that a panel's picture isn't complete yet. `middle` and `clip` are pixels of the current viewport.
void drawDrawingNotice(Context& context, PanelText& text, irr::core::vector2di middle,
                       const irr::core::recti* clip = nullptr);
