#pragma once

#include "foundation/irrlicht.h"

namespace view3d {

class Sheet;
enum class ValuePart;

// The indicators over the scene that remember nothing from frame to frame.

/// With the boxes of ground speed and true airspeed below it.
void drawSpeedBar(const Sheet& sheet);
void drawAngleOfAttack(const Sheet& sheet);

/// With the safe altitude, and the boxes of QNH and height above ground below it.
void drawAltitudeBar(const Sheet& sheet);
void drawVerticalSpeedBar(const Sheet& sheet);

// The current values of the two bars, once more for whoever has drawn over them
void drawSpeedValue(const Sheet& sheet, ValuePart part);
void drawAltitudeValue(const Sheet& sheet, ValuePart part);

void drawBankIndicator(const Sheet& sheet);
bool isUnderBankScale(const Sheet& sheet, const irr::core::recti& box);
void drawHeadingText(const Sheet& sheet);

}  // namespace view3d
