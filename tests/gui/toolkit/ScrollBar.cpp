/*
 * Moves a scroll bar by finger, wheel and code, alone and linked to a scrolling list. Once linked,
 * a change on either side has to show on the other, as a position between 0 and 1. Either may be
 * removed first, and a list answers to one bar at a time, the one linked last.
 */
#include "gui/toolkit/ScrollBar.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;

/// A bar 200 pixels high with a thumb of 60, beside a list of 200 pixels that goes on for as many.
class ScrollBarTest : public ToolkitWindow {
protected:
    // The body runs after both members below have been made, so they are laid out before the first
    // test touches them.
    ScrollBarTest() { frame(); }

    ScrollBar* const bar =
        new ScrollBar(gui, Axis::Vertical, {.id = 1, .parent = dialog, .rectangle = {300, 100, 320, 300}});
    AggregateGUIElement* const list = new AggregateGUIElement(
        gui, Strip::ScrollingColumn, {.parent = dialog, .rectangle = {100, 100, 300, 301}},
        {new EmptyGUIElement(gui, {.space = 2})});
};

TEST_F(ScrollBarTest, MovesByTheFinger) {
    const struct {
        int from, to;
        float position;
    } cases[] = {{10, 45, 0.25f}, {70, 500, 1}, {170, 0, 0}, {100, 100, 0.5f}};
    // The thumb has 200 - 60 = 140 pixels to go, so 35 of them are 0.25. The cases build on one
    // another, as the second and third grab the thumb where the one before has left it. The last
    // presses beside it, which centres it there: (100 - 30) / 140 = 0.5.
    for (const auto& c : cases) {
        press({310, 100 + c.from});
        move({310, 100 + c.to});
        lift({310, 100 + c.to});
        EXPECT_FLOAT_EQ(bar->getPos(), c.position) << c.from;
    }
    frame();
    const video::SColor thumb(0xFFFFFFFF), track(0xFFC4C6C9);
    // At 0.5 the thumb begins 70 pixels down, so it spans 170 to 230. The points lie a pixel to
    // either side of its ends.
    EXPECT_TRUE(isNear(window.pixel(310, 169), track));
    EXPECT_TRUE(isNear(window.pixel(310, 171), thumb));
    EXPECT_TRUE(isNear(window.pixel(310, 229), thumb));
    EXPECT_TRUE(isNear(window.pixel(310, 231), track));
}

TEST_F(ScrollBarTest, MovesByTheWheel) {
    bar->setPos(0.5f, false);
    turnWheel({310, 200}, 1);
    EXPECT_FLOAT_EQ(bar->getPos(), 0.25f);
    bar->setPos(0.1f, false);
    turnWheel({310, 200}, 1);
    // A notch is 0.25 here, and less than that is left, so it stops at 0.
    EXPECT_EQ(bar->getPos(), 0);
}

TEST_F(ScrollBarTest, MovesItsContentAndFollowsIt) {
    bar->linkToScrollable(list);
    tap({310, 200});
    EXPECT_FLOAT_EQ(list->getScrollPosition(), 0.5f);
    press({200, 200});
    move({200, 150});
    // 50 of the 200 pixels out of sight are a quarter, added to the 0.5 from before.
    EXPECT_FLOAT_EQ(bar->getPos(), 0.75f);
    lift({200, 150});
    turnWheel({200, 200}, 1);
    EXPECT_FLOAT_EQ(bar->getPos(), list->getScrollPosition());
    list->setScrollPosition(0.1f, true);
    EXPECT_FLOAT_EQ(bar->getPos(), 0.1f);
}

TEST_F(ScrollBarTest, FollowsContentThatBecomesLonger) {
    bar->linkToScrollable(list);
    bar->setPos(1, true);
    frame();
    list->getSubElement(0)->setRecommendedSpace(3);
    list->updateAbsolutePosition();
    // What is in view stays: 200 pixels were scrolled, and with three times the height there are
    // now 400 to scroll.
    EXPECT_FLOAT_EQ(bar->getPos(), 0.5f);
}

TEST_F(ScrollBarTest, LosesItsContentAndGoesFirst) {
    bar->linkToScrollable(list);
    list->remove();
    // Irrlicht holds a reference to the focused element, so nothing should keep the list alive
    // when the bar moves.
    gui->setFocus(nullptr);
    bar->setPos(0.5f, true);

    auto* other = new AggregateGUIElement(gui, Strip::ScrollingColumn, {.parent = dialog});
    // The link made from the other side, and this time the bar goes first.
    other->linkToScrollBar(bar);
    bar->remove();
    other->setScrollPosition(0.5f, true);
}

TEST_F(ScrollBarTest, HasOneContent) {
    auto* other = new ScrollBar(gui, Axis::Vertical, {.parent = dialog});
    bar->linkToScrollable(list);
    // Takes the list away from the first bar.
    other->linkToScrollable(list);
    other->setPos(1, true);
    EXPECT_EQ(list->getScrollPosition(), 1);
    list->remove();
    bar->setPos(0, true);  // moves nothing any more
}
