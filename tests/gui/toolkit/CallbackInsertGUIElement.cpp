/*
 * Checks that an element made of callbacks offers its event handler each touch before its own
 * click handling, and that drawing depends on visibility while the work after rendering does not.
 */
#include "gui/toolkit/CallbackInsertGUIElement.h"

#include "gui/ToolkitWindow.h"

using namespace irr;
using namespace gui;

TEST_F(ToolkitWindow, CallbacksDrawAndSeeEventsFirst) {
    int drawn = 0, rendered = 0, clicks = 0;
    bool handles = true;
    auto* element = new CallbackInsertGUIElement(gui, dialog,
                                                 {.draw = [&] { ++drawn; },
                                                  .onEvent = [&](const SEvent&) { return handles; },
                                                  .onPostRender = [&](u32) { ++rendered; }});
    EXPECT_EQ(element->getAbsolutePosition(), dialog->getAbsolutePosition());
    element->setOnClickCallback([&](IAggregatableGUIElement*) { ++clicks; });

    tap(element);
    EXPECT_EQ(clicks, 0);
    // An event that the handler doesn't claim goes on to the element, which now clicks.
    handles = false;
    tap(element);
    EXPECT_EQ(clicks, 1);

    frame();
    element->setVisible(false);
    frame();
    EXPECT_EQ(drawn, 1);
    // The second frame, with the element hidden, still counts here.
    EXPECT_EQ(rendered, 2);
}
