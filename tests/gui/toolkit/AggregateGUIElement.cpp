/*
 * Examines strips, which line up elements in a row or column, optionally scroll them and keep
 * track of which are selected. Plain strips divide their length in proportion to the elements'
 * spaces, while scrolling ones take a space as a fraction of the visible length. Layout takes
 * place in a frame, so tests draw one before they read positions or tap. Much of the rest concerns
 * telling a tap from a scroll, and strips or rows that are removed while they handle an event.
 */
#include "gui/toolkit/AggregateGUIElement.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/ScrollBar.h"

using namespace irr;
using namespace gui;

using Rectangles = std::vector<core::recti>;

class StripTest : public ToolkitWindow {
protected:
    // The caller has to put the element into a strip, as it is made without a parent.
    EmptyGUIElement* element(float space) { return new EmptyGUIElement(gui, {.space = space}); }

    /// Five rows of 100 pixels, of which four are seen.
    AggregateGUIElement* addList() {
        AggregateGUIElement::Elements rows;
        for (int i = 0; i < 5; ++i)
            rows.push_back(new EmptyGUIElement(gui, {.space = 0.25f, .activable = true}));
        auto* list = new AggregateGUIElement(gui, Strip::ScrollingColumn,
                                             {.parent = dialog, .rectangle = {100, 20, 300, 421}}, rows);
        frame();
        return list;
    }

    static Rectangles placesIn(const AggregateGUIElement* strip) {
        Rectangles places;
        for (unsigned i = 0; i < strip->getSubElementCount(); ++i)
            places.push_back(strip->getSubElement(i)->getRelativePosition());
        return places;
    }
};

TEST_F(StripTest, SharesItsLength) {
    const ElementOptions wide{.parent = dialog, .rectangle = {10, 10, 111, 61}};
    // The rectangle yields 100 × 50 pixels. Spaces of 1, 1 and 2 give 25, 25 and 50, whereas three
    // halves in a scrolling row take 150, so scrolling to the end shifts them by 50. Content that
    // fits stays where it is even at position 1, and spaces that add up to 0 give empty places.
    const struct {
        Strip strip;
        std::vector<float> spaces;
        Rectangles places;
        float scrollPosition;
    } cases[] = {
        {Strip::Row, {1, 1, 2}, {{0, 0, 25, 50}, {25, 0, 50, 50}, {50, 0, 100, 50}}, 0},
        {Strip::Column, {1, 1}, {{0, 0, 100, 25}, {0, 25, 100, 50}}, 0},
        {Strip::ScrollingRow, {0.5f, 0.5f, 0.5f}, {{0, 0, 50, 50}, {50, 0, 100, 50}, {100, 0, 150, 50}}, 0},
        {Strip::ScrollingRow, {0.5f, 0.5f, 0.5f}, {{-50, 0, 0, 50}, {0, 0, 50, 50}, {50, 0, 100, 50}}, 1},
        {Strip::ScrollingColumn, {0.5f}, {{0, 0, 100, 25}}, 1},
        {Strip::Row, {0, 0}, {{0, 0, 0, 50}, {0, 0, 0, 50}}, 0},
    };
    for (const auto& c : cases) {
        auto* strip = new AggregateGUIElement(gui, c.strip, wide);
        for (const float space : c.spaces) strip->addSubElement(element(space));
        strip->setScrollPosition(c.scrollPosition, false);
        frame();
        EXPECT_EQ(placesIn(strip), c.places);
    }
}

TEST_F(StripTest, ShowsWhichPartOfItIsSeen) {
    // Compares a point at the right edge of the list with one further inside at the same height,
    // so a mark is found whatever its colour is.
    const auto isMarked = [this](s32 y) { return window.pixel(298, y) != window.pixel(280, y); };
    AggregateGUIElement* list = addList();
    EXPECT_TRUE(isMarked(25));
    EXPECT_FALSE(isMarked(415));
    list->setScrollPosition(1, false);
    frame();
    EXPECT_FALSE(isMarked(25));
    EXPECT_TRUE(isMarked(415));

    auto* bar = new ScrollBar(gui, Axis::Vertical, {.parent = dialog});
    bar->linkToScrollable(list);
    frame();
    EXPECT_FALSE(isMarked(415)) << "the bar shows it";
    bar->unlinkScrollable();
    // The four rows that remain fill the 400 pixels exactly, so there is nothing left to mark.
    list->removeSubElement(0);
    frame();
    EXPECT_FALSE(isMarked(415)) << "all is seen";
}

TEST_F(StripTest, KeepsAspectRatios) {
    auto* square = new EmptyGUIElement(gui, {.maintainAspectRatio = true});
    new AggregateGUIElement(gui, Strip::Row, {.parent = dialog, .rectangle = {0, 0, 101, 51}}, {square});
    frame();
    // The height of 50 limits the square, which is centred in the 100 pixels of width.
    EXPECT_EQ(square->getRelativePosition(), core::recti(25, 0, 75, 50));
}

TEST_F(StripTest, GivesMoreRoomToActiveElements) {
    auto* growing = new EmptyGUIElement(gui, {.activeSpace = 3, .activable = true});
    new AggregateGUIElement(gui, Strip::Row, {.parent = dialog, .rectangle = {0, 0, 101, 51}},
                            {growing, element(1)});
    frame();
    tap(growing);
    frame();
    // Once tapped, the element counts 3 against 1 and gets 75 of the 100 pixels.
    EXPECT_EQ(growing->getRelativePosition(), core::recti(0, 0, 75, 50));
}

TEST_F(StripTest, ForgetsElementsThatLeaveIt) {
    EmptyGUIElement *first = element(1), *second = element(1), *third = element(1);
    auto* strip = new AggregateGUIElement(gui, Strip::Row, {.parent = dialog, .rectangle = {0, 0, 101, 51}},
                                          {first, second, nullptr, third});
    // An element belongs to one strip at a time, so the second strip takes it away from the first.
    new AggregateGUIElement(gui, Strip::Row, {.parent = dialog}, {second});
    // Adding an element again moves it instead of listing it twice. With the second and third gone
    // and the null pointer not counted, it remains alone and fills the strip.
    strip->addSubElement(first);  // goes to the end
    third->remove();
    frame();
    EXPECT_EQ(strip->getSubElementCount(), 1u);
    EXPECT_EQ(first->getRelativePosition(), core::recti(0, 0, 100, 50));
    strip->removeSubElement(0);
    EXPECT_TRUE(strip->getChildren().empty());
}

TEST_F(StripTest, ShowsOtherElementsWhileActive) {
    EmptyGUIElement *usual = element(1), *active = element(1);
    // The first list is shown while the strip is inactive, the second while it is active. Both
    // belong to the strip, so clear() removes the hidden elements too.
    auto* strip = new AggregateGUIElement(gui, Strip::Row, {.parent = dialog}, {usual}, {active});
    EXPECT_TRUE(usual->isVisible());
    EXPECT_FALSE(active->isVisible());
    strip->setActive(true);
    EXPECT_FALSE(usual->isVisible());
    EXPECT_TRUE(active->isVisible());
    EXPECT_EQ(messages, (std::vector<Message>{{EGET_ACTIVATION_CHANGED, strip, dialog}}));
    strip->clear();
    EXPECT_TRUE(strip->getChildren().empty());
}

TEST_F(StripTest, KeepsOneElementSelected) {
    AggregateGUIElement* list = addList();
    const auto tapRow = [&](unsigned row) { tap(list->getSubElement(row)); };
    IAggregatableGUIElement* selected = nullptr;
    EXPECT_EQ(list->getSingleSelected(&selected), -1);
    tapRow(1);
    tapRow(2);
    EXPECT_FALSE(list->getSubElement(1)->isActive());
    EXPECT_EQ(list->getSingleSelected(&selected), 2);
    EXPECT_EQ(selected, list->getSubElement(2));
    // Tapping the selected row again deselects it, and that is reported like a selection.
    tapRow(2);
    EXPECT_EQ(list->getSingleSelected(), -1);
    EXPECT_EQ(messages, (std::vector<Message>{{EGET_LISTBOX_CHANGED, list, list->getSubElement(1)},
                                              {EGET_LISTBOX_CHANGED, list, list->getSubElement(2)},
                                              {EGET_LISTBOX_CHANGED, list, list->getSubElement(2)}}));

    // From here on, rows are switched independently, so the second tap leaves the first row
    // active.
    list->setMultiSelectable(true);
    tapRow(2);
    tapRow(1);
    EXPECT_TRUE(list->getSubElement(1)->isActive());
    EXPECT_TRUE(list->getSubElement(2)->isActive());
}

TEST_F(StripTest, SelectsNothingWhileItScrolls) {
    // Up to 4 pixels count as a tap and 5 as a scroll, in both directions.
    const struct {
        int way;
        bool selects;
    } cases[] = {{4, true}, {5, false}, {-5, false}};
    for (const auto& c : cases) {
        AggregateGUIElement* list = addList();
        list->setScrollPosition(0.5f, false);
        frame();
        // Past the finger, whose trembling is longer than that
        IGUIElement* const row = list->getElementFromPoint({200, 200});
        row->OnEvent(fingerEvent(EMIE_LMOUSE_PRESSED_DOWN, {200, 200}));
        row->OnEvent(fingerEvent(EMIE_MOUSE_MOVED, {200, 200 + c.way}));
        row->OnEvent(fingerEvent(EMIE_LMOUSE_LEFT_UP, {200, 200 + c.way}));
        EXPECT_EQ(list->getSingleSelected() >= 0, c.selects) << c.way;
        frame();
        // Half of the 100 hidden pixels puts the first row at -50. The list follows the finger
        // even by the 4 pixels that still select, which gives -46.
        EXPECT_EQ(list->getSubElement(0)->getRelativePosition().UpperLeftCorner.Y, c.way - 50);

        // Hits the row below the one touched before, as a second tap on the same row would take
        // its selection back.
        tap({200, 300});  // unlocked again
        EXPECT_GE(list->getSingleSelected(), 0);
        list->remove();
    }
}

TEST_F(StripTest, GoesOnAfterAFlickUntilItIsTouched) {
    AggregateGUIElement* list = addList();
    // The last row becomes ten times as long as the visible part, so the list can't run into its
    // end while it is still moving.
    list->getSubElement(4)->setRecommendedSpace(10);
    frame();
    press({200, 300});
    move({200, 260});
    frame();
    lift({200, 260});
    frame();
    const float position = list->getScrollPosition();
    frame();
    EXPECT_GT(list->getScrollPosition(), position);

    const float stopped = list->getScrollPosition();
    // A touch on the moving list only stops it. The next one selects again.
    tap({200, 200});
    frame();
    EXPECT_EQ(list->getScrollPosition(), stopped);
    EXPECT_EQ(list->getSingleSelected(), -1);
    tap({200, 200});
    EXPECT_GE(list->getSingleSelected(), 0);
}

TEST_F(StripTest, SelectsWithEachOfTwoQuickTaps) {
    // Without a frame between them
    AggregateGUIElement* list = addList();
    // Each tap has to take effect when its events arrive, as no frame comes in between to finish
    // the first.
    tap(list->getSubElement(1));
    tap(list->getSubElement(2));
    EXPECT_EQ(list->getSingleSelected(), 2);
}

TEST_F(StripTest, TurnsByAQuarterOfItsLengthPerNotch) {
    // 200 pixels of which 100 more follow
    auto* strip = new AggregateGUIElement(gui, Strip::ScrollingColumn,
                                          {.parent = dialog, .rectangle = {0, 0, 100, 200}}, {element(1.5f)});
    strip->setScrollPosition(0, false);
    // A notch moves about 50 of the 200 pixels, give or take one for rounding. Two notches reach
    // the end at -100, two lead back to 0, and a fifth changes nothing there.
    const struct {
        float notches;
        int offset;
    } cases[] = {{-1, -51}, {-1, -100}, {1, -49}, {1, 0}, {1, 0}};
    for (const auto& c : cases) {
        turnWheel({50, 100}, c.notches);
        frame();
        EXPECT_EQ(strip->getSubElement(0)->getRelativePosition().UpperLeftCorner.Y, c.offset);
    }
}

TEST_F(StripTest, NeverPressesAButtonWhileItScrolls) {
    const struct {
        int way;
        bool presses;
    } cases[] = {{3, true}, {15, false}};
    for (const auto& c : cases) {
        messages.clear();
        auto* button = new BeautifulGUIButton(gui, Strip::Row, {.space = 0.25f});
        AggregateGUIElement* list = addList();
        list->addSubElement(button);
        // At the end of the list the button is in view, and a finger that moves down still has
        // room to scroll back.
        list->setScrollPosition(1, false);
        frame();
        core::position2di finger = button->getAbsolutePosition().getCenter();
        press(finger);
        // The button is 100 pixels high, so 15 pixels from its centre are still on it. It is the
        // scrolling, not leaving the button, that has to prevent the press.
        finger.Y += c.way;
        move(finger);
        lift(finger);
        EXPECT_EQ(!messages.empty(), c.presses) << c.way;
        list->remove();
    }
}

TEST_F(StripTest, KnowsThatAFingerIsLiftedFromAnElementThatIsGoneThen) {
    AggregateGUIElement* list = addList();
    list->getSubElement(4)->setRecommendedSpace(10);
    // The row vanishes during its own tap. The list must notice the end of the touch nevertheless,
    // or the mouse passing by later would drag it. The long last row makes sure that such a drag
    // would be visible.
    list->getSubElement(1)->setOnClickCallback([](IAggregatableGUIElement* row) { row->remove(); });
    tap(list->getSubElement(1));
    gui->setFocus(nullptr);
    move({200, 50});  // a mouse that only passes by
    frame();
    EXPECT_EQ(list->getScrollPosition(), 0);
}

TEST_F(StripTest, MayBeRemovedByItsOwnCallback) {
    AggregateGUIElement* list = addList();
    // The strip is removed in the middle of its own event handling, so nothing of it may be used
    // after the callback returns.
    list->setOnClickCallback([](IAggregatableGUIElement* tapped) { tapped->remove(); });
    tapDirectly(list);
    EXPECT_TRUE(dialog->getChildren().empty());
}

TEST_F(StripTest, MayBeRemovedByWhoHearsOfTheSelection) {
    AggregateGUIElement* list = addList();
    // Here the removal comes from the listener to the message, while both the row and its list are
    // still busy with the tap.
    onMessage = [&](const Message& message) {
        if (message.type == EGET_LISTBOX_CHANGED) list->remove();
    };
    tapDirectly(list->getSubElement(1));
    EXPECT_TRUE(dialog->getChildren().empty());
}
