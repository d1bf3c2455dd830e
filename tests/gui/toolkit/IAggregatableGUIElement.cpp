/*
 * Sends fingers to an empty element and counts its clicks, long taps and the messages its parent
 * gets. A press becomes a click when it is lifted, unless the finger has left the element
 * meanwhile or a long tap has been reported. Clicks and activation are separate: a locked element
 * still clicks. The last tests ask for the room the element wants, look at its highlight and
 * destroy it from within its own callbacks.
 */
#include "gui/toolkit/IAggregatableGUIElement.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;

class Element : public ToolkitWindow {
protected:
    EmptyGUIElement* add(ElementOptions options = {}) {
        // Parent and rectangle are overwritten whatever the caller asked for, so that the points
        // below are inside and outside of every element made here.
        options.parent = dialog;
        options.rectangle = {100, 100, 200, 150};
        auto* element = new EmptyGUIElement(gui, options);
        element->setOnClickCallback([this](IAggregatableGUIElement*) { ++clicks; });
        return element;
    }

    const core::position2di inside{150, 120}, outside{250, 120};
    int clicks = 0;
};

TEST_F(Element, IsSelectedByTaps) {
    EmptyGUIElement* element = add({.activable = true});
    for (const bool active : {true, false}) {
        tap(inside);
        EXPECT_EQ(element->isActive(), active);
        // The third part is the parent, to which the change is reported.
        EXPECT_EQ(messages.back(), (Message{EGET_ACTIVATION_CHANGED, element, dialog}));
    }
    EXPECT_EQ(messages.size(), 2u);
    EXPECT_EQ(clicks, 2);

    // Neither the lock nor the missing flag keeps the two taps from being counted, which brings
    // the clicks from 2 to 4.
    element->setActivationLock(true);
    tap(inside);
    element->setActivationLock(false);
    element->setActivableFlag(false);
    tap(inside);
    EXPECT_FALSE(element->isActive());
    EXPECT_EQ(clicks, 4);
}

TEST_F(Element, IgnoresAFingerThatHasLeftIt) {
    add();
    press(inside);
    move(outside);
    // Coming back doesn't mend it: once the finger has been outside, the tap is lost.
    move(inside);
    lift(inside);
    EXPECT_EQ(clicks, 0);
}

TEST_F(Element, IgnoresAFingerThatItHasMovedAwayFrom) {
    EmptyGUIElement* element = add();
    press({110, 120});
    element->setRelativePosition(core::position2di(120, 100));
    move({150, 120});  // still on the element and where it was
    // The element now begins at x = 160 and the finger is at 150, so the tap is lost, although the
    // element lies under the finger again when that is lifted.
    element->setRelativePosition(core::position2di(160, 100));
    move({150, 120});
    element->setRelativePosition(core::position2di(100, 100));
    lift({150, 120});
    EXPECT_EQ(clicks, 0);
}

TEST_F(Element, TellsItsParentOfChangesOnly) {
    EmptyGUIElement* element = add();
    // The second argument decides whether the parent is told. Of the three calls, the second
    // changes nothing and the third is silent, which leaves one message.
    element->setActive(true, true);
    element->setActive(true, true);
    element->setActive(false, false);
    EXPECT_EQ(messages, (std::vector<Message>{{EGET_ACTIVATION_CHANGED, element, dialog}}));
}

TEST_F(Element, KnowsLongTaps) {
    int longTaps = 0;
    EmptyGUIElement* element = add({.activable = true});
    press(inside);
    // However long it is held, without a callback for long taps it remains an ordinary click.
    frame(500);
    lift(inside);
    EXPECT_EQ(clicks, 1);

    element->setLongTapCallback([&](IAggregatableGUIElement*) { ++longTaps; }, 1);
    press(inside);
    frame(1);
    EXPECT_EQ(longTaps, 0);
    // At exactly one second nothing has happened yet, at 1.1 it has. Holding on for five more
    // doesn't repeat it, and the lift no longer clicks.
    frame(0.1);
    frame(5);
    EXPECT_EQ(longTaps, 1);
    lift(inside);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Element, WantsRoomByItsStateAndRatio) {
    EmptyGUIElement* element = add({.space = 0.5f,
                                    .aspectRatio = 2,
                                    .activeSpace = 1,
                                    .activeAspectRatio = 4,
                                    .maintainAspectRatio = true});
    // Half of 100 is 50, which is 25 across at a ratio of 2, or 100 the other way round. Active,
    // the whole 100 at a ratio of 4 makes 400. The 7 is returned if the ratio isn't to be kept.
    EXPECT_EQ(element->getOtherSpaceForAspectRatio(Axis::Horizontal, 100, 7), 25);
    EXPECT_EQ(element->getOtherSpaceForAspectRatio(Axis::Vertical, 100, 7), 100);
    element->setActive(true, false);
    EXPECT_EQ(element->getThisSpace(100), 100);
    EXPECT_EQ(element->getOtherSpaceForAspectRatio(Axis::Vertical, 100, 7), 400);
    EXPECT_EQ(add({.space = 0.5f})->getOtherSpaceForAspectRatio(Axis::Horizontal, 100, 7), 7);
}

TEST_F(Element, ShowsThatItIsActive) {
    add({.id = 5})->setActive(true, false);
    frame();
    EXPECT_TRUE(isNear(window.pixel(150, 125), skin->getColor(EGDC_HIGH_LIGHT)));
}

TEST_F(Element, MayBeRemovedByItsOwnCallbacks) {
    EmptyGUIElement* element = add({.activable = true});
    element->setOnClickCallback([](IAggregatableGUIElement* tapped) { tapped->remove(); });
    tapDirectly(element);
    EXPECT_TRUE(dialog->getChildren().empty());

    element = add();
    // Takes the dialog away too, so the root is asked afterwards and not the dialog.
    element->setOnClickCallback([&](IAggregatableGUIElement*) { gui->clear(); });
    tapDirectly(element);
    EXPECT_TRUE(gui->getRootGUIElement()->getChildren().empty());
}
