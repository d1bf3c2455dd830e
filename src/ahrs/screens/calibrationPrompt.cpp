/*
 * Puts the question about a gyro calibration to the user and returns the answer; starting the
 * calibration is left to the caller.
 */
#include "ahrs/screens/calibrationPrompt.h"

#include "ahrs/screens/CoverWindow.h"
#include "shell/prompts.h"

bool askForGyroCalibration(Context& context) {
    // Destroyed only after the answer is in, so it lasts as long as the question.
    const CoverWindow cover(context);
    return askToConfirm(
        context,
        L"Calibration:\nDO NOT TOUCH/MOVE YOUR DEVICE DURING CALIBRATION.\n\nFor enhanced precision it is "
        L"recommended to perform a gyro rate calibration before each flight. This will take ~15 seconds. "
        L"During that time the tablet must not be touched, moved or rotated. The gyro rate calibration must "
        L"not be performed in flight or while moving.\n",
        L"Calibrate now");
}
