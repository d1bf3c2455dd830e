/*
 * Runs runModalLoop() with a dialog that closes itself in its third update, and checks which
 * events and how many drawings it gets. The callbacks share the counter of frames, which decides
 * when the dialog is closed.
 */
#include "app/modalLoop.h"

#include "app/ResizeLock.h"
#include "support/RunningProgram.h"

using namespace irr;

class ModalLoop : public RunningProgram {};

TEST_F(ModalLoop, ShowsADialogUntilItIsClosed) {
    panels.setMessage(this, L"Sensor lost", PanelManager::RED, -1);
    // This press comes before the loop starts. It is missing from the expected list, so the dialog
    // must not receive it.
    press({3, 4});
    int frames = 0, drawn = 0;
    std::vector<core::position2di> presses;
    const bool closed = runModalLoop(
        context, {.isOpen = [&] { return frames < 3; },
                  .processEvent =
                      [&](const SEvent& event) {
                          if (event.EventType == EET_MOUSE_INPUT_EVENT)
                              presses.emplace_back(event.MouseInput.X, event.MouseInput.Y);
                      },
                  .update =
                      [&] {
                          // The third update brings the counter to 3 and isOpen becomes false, so
                          // that round is no longer drawn and its press at 3, 10 not delivered.
                          ++frames;
                          press({frames, 10});
                      },
                  .render = [&] { ++drawn; },
                  .background = 0xFF102030});
    EXPECT_TRUE(closed);
    EXPECT_EQ(drawn, 2) << "not any more once it is closed";
    EXPECT_EQ(presses, (std::vector<core::position2di>{{1, 10}, {2, 10}}));
    EXPECT_TRUE(isNear(window.pixel(5, 5), 0xFF102030));
    // The loop must not leave the context locked when it returns.
    EXPECT_FALSE(context.isResizeLocked());
}
