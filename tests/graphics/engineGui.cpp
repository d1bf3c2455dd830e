/*
 * Drives the engine layer's touch, button, combo box and list box helpers against a real Irrlicht
 * GUI. Events posted to the device reach Receiver first and, since it answers false, go on to the
 * GUI; what the elements then report climbs through their parents back to Receiver. A test acts
 * through tap() or an engine:: call and then checks click counts, selections or positions, hooking
 * onEvent where it has to look into the stream itself.
 */
#include <gtest/gtest.h>

#include <functional>

#include "support/TestWindow.h"

using namespace irr;
using namespace gui;

namespace {

/// Stands where the application's event receiver does.
struct Receiver : IEventReceiver {
    bool OnEvent(const SEvent& event) override {
        // A log line may arrive in the middle of a test; passed on, it would reach onEvent and
        // could overwrite what a test has just recorded there.
        if (event.EventType == EET_LOG_TEXT_EVENT) return false;
        engine::fitOpenComboBox(event);
        clicks += event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED;
        if (onEvent) onEvent(event);
        return false;
    }
    int clicks = 0;
    std::function<void(const SEvent&)> onEvent;
};

class EngineGui : public testing::Test {
protected:
    // The receiver is declared after the window, so only here, in the body, do both exist.
    EngineGui() { window.device.setEventReceiver(&receiver); }

    // A whole click as the GUI expects it: the move comes first so that the element under the
    // pointer is known before the button goes down.
    void tap(s32 x, s32 y) {
        for (EMOUSE_INPUT_EVENT kind : {EMIE_MOUSE_MOVED, EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP}) {
            SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
            event.MouseInput.X = x;
            event.MouseInput.Y = y;
            event.MouseInput.Event = kind;
            window.device.postEventFromUser(event);
        }
    }

    TestWindow window;
    Receiver receiver;
};

TEST_F(EngineGui, CarriesTouchesThroughTheEventQueue) {
    // The values go to the edges of what must survive the packing into an event: fingers 0 and
    // 255, a negative coordinate, and the limits of 16 signed bits.
    const engine::Touch touches[] = {
        {0, engine::Touch::Down, {0, 0}},
        {1, engine::Touch::Move, {-3, 1999}},
        {255, engine::Touch::Up, {32767, -32768}},
    };
    for (const engine::Touch& sent : touches) {
        std::optional<engine::Touch> received;
        receiver.onEvent = [&](const SEvent& event) { received = engine::asTouch(event); };
        window.device.postEventFromUser(engine::touchEvent(sent));
        ASSERT_TRUE(received);
        EXPECT_EQ(received->finger, sent.finger);
        EXPECT_EQ(received->kind, sent.kind);
        EXPECT_EQ(received->position, sent.position);
    }
    // A zeroed user event must not pass for a touch, so even finger 0 at (0, 0) has to be packed
    // with something that tells it apart.
    EXPECT_FALSE(engine::asTouch(engine::zeroEvent(EET_USER_EVENT)));
    EXPECT_FALSE(engine::asTouch(engine::zeroEvent(EET_MOUSE_INPUT_EVENT)));
}

TEST_F(EngineGui, PressesAButtonOnceAsSeenByItsDialogAndTheReceiver) {
    // Stands between the button and the root. It counts the click on its way up and then hands it
    // to IGUIElement::OnEvent, without which the receiver would never see it.
    struct Dialog : IGUIElement {
        explicit Dialog(IGUIEnvironment& gui)
            : IGUIElement(EGUIET_ELEMENT, &gui, gui.getRootGUIElement(), -1, {0, 0, 200, 200}) {}
        bool OnEvent(const SEvent& event) override {
            clicks += event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED;
            return IGUIElement::OnEvent(event);
        }
        int clicks = 0;
    };
    auto* dialog = new Dialog(window.gui);
    // The parent took its own reference when the element was constructed, so the root keeps the
    // dialog alive from here on.
    dialog->drop();
    IGUIButton* button = window.gui.addButton({10, 10, 100, 50}, dialog);

    EXPECT_TRUE(engine::pressButton(*button));
    EXPECT_EQ(dialog->clicks, 1);
    EXPECT_EQ(receiver.clicks, 1);

    button->setEnabled(false);
    EXPECT_FALSE(engine::pressButton(*button));
    button->setEnabled(true);
    // The button's own visible flag stays set; only its parent is hidden. isTrulyVisible()
    // therefore has to take the ancestors into account.
    dialog->setVisible(false);
    EXPECT_FALSE(engine::isTrulyVisible(button));
    EXPECT_FALSE(engine::pressButton(*button));
    dialog->setVisible(true);
    EXPECT_TRUE(engine::isTrulyVisible(button));
    // Still the one click from above: neither refused press may have sent an event.
    EXPECT_EQ(receiver.clicks, 1);

    // A push button keeps its state, so pressButton() switches it on and the tap switches it off.
    // Each sends a click, which brings the count from 1 to 3.
    button->setIsPushButton(true);
    EXPECT_TRUE(engine::pressButton(*button));
    EXPECT_TRUE(button->isPressed());
    tap(50, 30);
    EXPECT_FALSE(button->isPressed());
    EXPECT_EQ(receiver.clicks, 3);
}

TEST_F(EngineGui, PressesAButtonThatClosesItsDialog) {
    IGUIWindow* dialog = window.gui.addWindow({0, 0, 200, 200});
    IGUIButton* button = window.gui.addButton({10, 10, 100, 50}, dialog);
    // Removing the dialog takes away the root's hold on it, and with it the button, while the
    // click is still being delivered. pressButton() must not depend on the button once the event
    // is out.
    receiver.onEvent = [&](const SEvent& event) {
        if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED)
            dialog->remove();
    };
    EXPECT_TRUE(engine::pressButton(*button));
    EXPECT_TRUE(window.gui.getRootGUIElement()->getChildren().empty());
}

TEST_F(EngineGui, OpensComboBoxesWithRowsToTouch) {
    // Rows are 40 high. Three rows make 120, which lie below the box from 140 to 260, or above it
    // from 280 to 400. Forty rows would need 1600, so the last list is cut to six rows, 240 to
    // 480.
    const struct {
        const char* where;
        s32 top;
        u32 items;
        core::recti list;
    } cases[] = {
        {"room below", 100, 3, {50, 140, 250, 260}},
        {"more room above", 400, 3, {50, 280, 250, 400}},
        {"too many for either side", 200, 40, {50, 240, 250, 480}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.where);
        IGUIComboBox* box = window.gui.addComboBox({50, row.top, 250, row.top + 40});
        for (u32 i = 0; i < row.items; ++i) box->addItem(L"item");
        // More than the 40 items of the last case, so that the box's own row limit is not what
        // shortens the list.
        box->setMaxSelectionRows(50);
        tap(100, row.top + 20);
        // Looks where the middle of the expected list should be; a list opened elsewhere gives
        // null or another element, and the assertion stops before it is used.
        IGUIElement* list = box->getElementFromPoint({100, row.list.getCenter().Y});
        ASSERT_TRUE(list && list->getType() == EGUIET_LIST_BOX);
        EXPECT_EQ(list->getAbsolutePosition(), row.list);
        // The middle of the second row: one row of 40 down and half of the next, at 200 in the
        // first case.
        tap(100, row.list.UpperLeftCorner.Y + 40 + 20);
        EXPECT_EQ(box->getSelected(), 1);
        box->remove();
    }
}

TEST_F(EngineGui, ChoosesTheRowOnWhichAFingerComesDownAndIsLifted) {
    constexpr s32 none = -1;
    // The list reaches from 50 to 210 with rows of 40, so y = 150 is row (150 - 50) / 40 = 2. At
    // 210 the sum gives 4, one past the last row, yet row 3 is meant. Nine rows are 360 high in a
    // list of 160: a finger going from 200 to 80 scrolls by 120. Five rows leave only 40 to
    // scroll, so a way of 180 ends there.
    const struct {
        const char* finger;
        int rows;
        s32 from;
        std::vector<s32> way;
        s32 chosen, scrolled;
    } cases[] = {
        {"taps a row", 3, 150, {150}, 2, 0},
        {"slips on it", 3, 135, {165, 150}, 2, 0},
        {"taps the frame's lowest line", 4, 210, {210}, 3, 0},
        {"taps below the last row", 2, 180, {180}, none, 0},
        {"comes from there", 2, 180, {100}, none, 0},
        {"moves on to another row", 3, 150, {110}, none, 0},
        {"leaves the list", 3, 150, {150, 400}, none, 0},
        {"scrolls", 9, 200, {150, 80}, none, 120},
        {"scrolls there and back", 9, 200, {150, 200}, none, 0},
        {"scrolls to the end", 5, 200, {20}, none, 40},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.finger);
        IGUIListBox* list = window.gui.addListBox({50, 50, 250, 210});
        for (int i = 0; i < row.rows; ++i) list->addItem(L"item");
        engine::fitListBox(*list, 40);
        int changes = 0;
        receiver.onEvent = [&](const SEvent& event) {
            if (event.EventType != EET_GUI_EVENT || event.GUIEvent.Caller != list) return;
            changes += event.GUIEvent.EventType == EGET_LISTBOX_CHANGED;
            // Irrlicht has this event for a row that was already chosen; code that listens for
            // changes would miss such a choice.
            EXPECT_NE(event.GUIEvent.EventType, EGET_LISTBOX_SELECTED_AGAIN);
        };
        const auto touch = [&] {
            // The finger comes down in the constructor, and it is lifted where its last move
            // ended.
            engine::FingerOnList finger(*list, {100, row.from});
            for (const s32 y : row.way) finger.move({100, y});
            finger.lift({100, row.way.back()});
        };
        touch();
        EXPECT_EQ(list->getSelected(), row.chosen);
        EXPECT_EQ(changes, row.chosen == none ? 0 : 1);
        for (IGUIElement* child : list->getChildren()) {
            const auto* bar = dynamic_cast<IGUIScrollBar*>(child);
            EXPECT_TRUE(!bar || bar->getPos() == row.scrolled);
        }
        // The same touch again without a pause: a chosen row must be reported as a change once
        // more, although the selection stays the same.
        touch();
        EXPECT_EQ(changes, row.chosen == none ? 0 : 2) << "again, at once";
        // The lambda refers to this round's list and counter, so it must be gone before the list
        // is removed and the round ends.
        receiver.onEvent = nullptr;
        list->remove();
    }
}

TEST_F(EngineGui, GivesListsAScrollBarForAThumb) {
    IGUIListBox* list = window.gui.addListBox({50, 50, 250, 210});
    for (int i = 0; i < 5; ++i) list->addItem(L"item");
    engine::fitListBox(*list, 40);
    const auto tapLastRow = [&](s32 x) {
        tap(x, 200);
        return list->getSelected();
    };
    // Five rows of 40 in a height of 160 leave 40 to scroll. At y = 200 lies row 3 until the tap
    // at x = 225 hits the bar and scrolls to the end, which brings row 4 there. The bar thus has
    // to cover 225 but leave 215 to the rows.
    EXPECT_EQ(tapLastRow(215), 3);
    EXPECT_EQ(tapLastRow(225), 3) << "scrolls";
    EXPECT_EQ(tapLastRow(215), 4);
}

}  // namespace
