#pragma once

// What the platform does to the readings of the computer's own sensors.

/// False where the system hands out only rates that it has calibrated itself.
inline bool isRawGyro() { return true; }

/// By how many radians the screen is rolled against the sensors.
inline double getScreenOrientationRoll() { return 0; }
