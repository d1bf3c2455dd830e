#pragma once

class Context;

/// Recommends a gyro rate calibration, and waits for the answer. True when the user wants one now.
bool askForGyroCalibration(Context& context);
