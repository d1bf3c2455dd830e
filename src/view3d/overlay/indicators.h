#pragma once

#include "foundation/irrlicht.h"

class ViewSheet;
enum class ValuePart;

// The indicators over the scene that remember nothing from frame to frame.

/// With the boxes of ground speed and true airspeed below it.
void drawSpeedBar(const ViewSheet& sheet);
void drawAngleOfAttack(const ViewSheet& sheet);

/// With the safe altitude, and the boxes of QNH and height above ground below it.
void drawAltitudeBar(const ViewSheet& sheet);
void drawVerticalSpeedBar(const ViewSheet& sheet);

// The current values of the two bars, once more for whoever has drawn over them
void drawSpeedValue(const ViewSheet& sheet, ValuePart part);
void drawAltitudeValue(const ViewSheet& sheet, ValuePart part);

void drawBankIndicator(const ViewSheet& sheet);
bool isUnderBankScale(const ViewSheet& sheet, const irr::core::recti& box);
void drawHeadingText(const ViewSheet& sheet);
