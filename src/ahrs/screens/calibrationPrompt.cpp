#include "ahrs/screens/calibrationPrompt.h"

#include "ahrs/screens/CoverWindow.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;

bool askForGyroCalibration(Context& context) {
    const CoverWindow cover(context);
    const auto box = hold(new CMBox(
        *context.device,
        L"Calibration:\nDO NOT TOUCH/MOVE YOUR DEVICE DURING CALIBRATION.\n\nFor enhanced precision it is "
        L"recommended to perform a gyro rate calibration before each flight. This will take ~15 seconds. "
        L"During that time the tablet must not be touched, moved or rotated. The gyro rate calibration must "
        L"not be performed in flight or while moving.\n",
        0.75f, 0.75f, L"Calibrate now", L"Cancel", context.skin->getButtonStyle("confirmation"),
        context.skin->getButtonStyle("cancellation")));

    std::optional<bool> answer;
    const auto takeAnswer = [&](const SEvent& event) {
        if (event.EventType != EET_GUI_EVENT || event.GUIEvent.Caller != box.get()) return;
        if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_YES) answer = true;
        if (event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_NO) answer = false;
    };
    runModalLoop(context, {.isOpen = [&] { return !answer.has_value(); }, .processEvent = takeAnswer});
    removeWithFocus(*context.device->getGUIEnvironment(), *box);
    return answer.value_or(false);
}
