/*
 * Feeds events to an EventReceiver, directly or by way of the device, and looks at who got them:
 * the queue, a sub-receiver, a GUI element or nobody. The fixture registers the receiver with the
 * device, so posted events pass through it. A finger's press, moves and release belong together,
 * and much here is about what happens when the screen changes between them or between two taps.
 * Tests about double taps set the static doubleTapSecs and put it back to 0, since others tap in
 * quick succession.
 */
#include "shell/EventReceiver.h"

#include <filesystem>

#include "foundation/clock.h"
#include "gui/comboBox.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "support/TestAppContext.h"
#include "support/mouseEvent.h"

using namespace irr;

static SEvent userEvent(s32 number) {
    SEvent event = engine::zeroEvent(EET_USER_EVENT);
    event.UserEvent.UserData1 = number;
    return event;
}

static SEvent keyEvent(EKEY_CODE key, bool down) {
    SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    event.KeyInput.Key = key;
    event.KeyInput.PressedDown = down;
    return event;
}

class EventReceivers : public testing::Test {
protected:
    EventReceivers() { context.window.device.setEventReceiver(&receiver); }

    /// Presses and releases a key. True when the release went no further.
    bool type(EKEY_CODE key) {
        EXPECT_FALSE(receiver.OnEvent(keyEvent(key, true)));
        return receiver.OnEvent(keyEvent(key, false));
    }

    // Empties the queue, whatever is in it. A call whose result is dropped serves to start the
    // next count from nothing.
    int countClicks() {
        int clicks = 0;
        while (receiver.isEventAvailable()) {
            const SEvent event = receiver.popEvent();
            clicks +=
                event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == gui::EGET_BUTTON_CLICKED;
        }
        return clicks;
    }

    TestAppContext context;
    gui::IGUIEnvironment& gui = context.window.gui;
    // The queue holds 200 events, which the tests below fill exactly and then exceed by one.
    EventReceiver receiver{context, 200};
};

TEST_F(EventReceivers, KeepEventsInTheirOrder) {
    for (s32 i = 0; i < 200; ++i) EXPECT_FALSE(receiver.OnEvent(userEvent(i)));
    // getEvent looks at the first event without taking it, so popEvent gives 0 once more.
    EXPECT_EQ(receiver.getEvent().UserEvent.UserData1, 0);
    for (s32 i = 0; i < 200; ++i) EXPECT_EQ(receiver.popEvent().UserEvent.UserData1, i);
    EXPECT_FALSE(receiver.isEventAvailable());
}

TEST_F(EventReceivers, KeepWhoHasSentAnEventUntilItIsHandled) {
    gui::IGUIButton* const button = gui.addButton({0, 0, 100, 100});
    engine::pressButton(*button);
    button->remove();
    // Has to be kept as a QueuedEvent, which holds on to the sender. The button has no parent any
    // more, but it is still there to be compared.
    const QueuedEvent event = receiver.popEvent();
    ASSERT_EQ(event.GUIEvent.Caller, button);
    EXPECT_FALSE(button->getParent()) << "or a new button may get its address";
}

TEST_F(EventReceivers, ForgetAllWhenNobodyTakesThem) {
    for (s32 i = 1; i <= 201; ++i) receiver.OnEvent(userEvent(i));
    // The 201st event finds the queue full. The 200 old ones are dropped together and the new one
    // is kept alone.
    ASSERT_EQ(receiver.getEventQueue().size(), 1u);
    EXPECT_EQ(receiver.popEvent().UserEvent.UserData1, 201);
}

TEST_F(EventReceivers, IgnoreLogLines) {
    SEvent event = engine::zeroEvent(EET_LOG_TEXT_EVENT);
    event.LogEvent.Text = "dead soon";
    EXPECT_FALSE(receiver.OnEvent(event));
    EXPECT_FALSE(receiver.isEventAvailable());
}

TEST_F(EventReceivers, AskTheirSubReceiversFirst) {
    struct Sub : IEventReceiver {
        bool OnEvent(const SEvent&) override {
            ++events;
            if (onEvent) onEvent();
            return takes;
        }
        bool takes = false;
        int events = 0;
        std::function<void()> onEvent;
    } first, second, third;
    for (Sub* sub : {&first, &second, &third}) receiver.addSubEventReceiver(sub);
    second.takes = true;

    // The first is asked and lets the event pass, the second takes it, so the third and the queue
    // don't see it. The state of the key is noted all the same.
    EXPECT_TRUE(receiver.OnEvent(keyEvent(KEY_F1, true)));
    EXPECT_TRUE(receiver.isKeyDown(KEY_F1)) << "whoever takes the event";
    EXPECT_FALSE(receiver.isEventAvailable());
    EXPECT_EQ(first.events, 1);
    EXPECT_EQ(third.events, 0);

    // The list of receivers shrinks while it is being walked through. The second must not be
    // called any more, and the third must not be skipped.
    first.onEvent = [&] { receiver.removeSubEventReceiver(&second); };
    EXPECT_FALSE(receiver.OnEvent(keyEvent(KEY_F1, false)));
    EXPECT_FALSE(receiver.isKeyDown(KEY_F1));
    EXPECT_EQ(second.events, 1) << "gone meanwhile";
    EXPECT_EQ(third.events, 1);
}

TEST_F(EventReceivers, GiveAFingerToWhoeverGotItsPress) {
    struct Area : gui::IGUIElement {
        Area(gui::IGUIEnvironment& gui, core::recti place)
            : IGUIElement(gui::EGUIET_ELEMENT, &gui, gui.getRootGUIElement(), -1, place) {
            // The root element has taken its own reference, so it alone owns the area from here
            // on.
            drop();
        }
        bool OnEvent(const SEvent& event) override {
            if (event.EventType == EET_MOUSE_INPUT_EVENT) ++events;
            return event.EventType == EET_MOUSE_INPUT_EVENT;
        }
        int events = 0;
    };
    struct Keyboard : IEventReceiver {
        bool OnEvent(const SEvent& event) override {
            return event.EventType == EET_MOUSE_INPUT_EVENT && event.MouseInput.Y >= 300;
        }
    } keyboard;
    Area& list = *new Area(gui, {0, 0, 400, 100});
    Area& other = *new Area(gui, {0, 100, 400, 300});
    receiver.addSubEventReceiver(&keyboard);
    // The cover lies over the lower left part of the other area. A press there goes to the queue,
    // although an element is under it.
    receiver.setNoMouseEventBox([](core::position2di place) { return place.Y >= 200 && place.X < 200; });

    const core::position2di onList(10, 10), onOther(300, 150), onCover(10, 250), onPanels(500, 10),
        onKeyboard(10, 350);
    const std::vector places{onList, onOther, onCover, onPanels, onKeyboard};
    // All 25 pairs of start and end are tried. Where the finger ends makes no difference: press,
    // move and release arrive as 3 events at whoever got the press, and as 0 elsewhere.
    for (const core::position2di& from : places) {
        for (const core::position2di& place : places) {
            const core::position2di to = place + core::position2di(20, 0);  // more than it trembles
            const auto isQueued = from == onCover || from == onPanels;
            list.events = other.events = 0;
            for (const SEvent& event :
                 {fingerEvent(EMIE_LMOUSE_PRESSED_DOWN, from), fingerEvent(EMIE_MOUSE_MOVED, to)})
                context.window.device.postEventFromUser(event);
            EXPECT_TRUE(receiver.isFingerDown());
            gui.setFocus(&other);  // by whatever happens meanwhile
            context.window.device.postEventFromUser(fingerEvent(EMIE_LMOUSE_LEFT_UP, to));
            EXPECT_FALSE(receiver.isFingerDown());

            int queued = 0;
            // Other events, such as those about the focus, may be in the queue as well and don't
            // count.
            while (receiver.isEventAvailable())
                queued += receiver.popEvent().EventType == EET_MOUSE_INPUT_EVENT;
            EXPECT_EQ(queued, isQueued ? 3 : 0) << from.X << " to " << to.X;
            EXPECT_EQ(list.events, from == onList ? 3 : 0) << from.X << " to " << to.X;
            EXPECT_EQ(other.events, from == onOther ? 3 : 0) << from.X << " to " << to.X;
        }
    }
    // The keyboard lives on the stack and is gone before the receiver is.
    receiver.removeSubEventReceiver(&keyboard);
}

TEST_F(EventReceivers, TurnWhatLiesUnderTheWheelOrHasTheFocusOfAKnob) {
    AggregateGUIElement& form = *new AggregateGUIElement(
        &gui, Strip::ScrollingColumn, {.parent = gui.getRootGUIElement(), .rectangle = {0, 0, 400, 200}});
    AggregatableGUIElementAdapter* const row = addAggregatableComboBox(&gui, 0.2f, -1);
    form.addSubElement(row);
    // Makes the content higher than the form, as otherwise there would be nothing to scroll.
    form.addSubElement(new EmptyGUIElement(&gui, {.space = 2}));
    auto& box = static_cast<gui::IGUIComboBox&>(*getFirstGUIElementChild(row));
    gui::IGUIListBox& list = *gui.addListBox({400, 0, 800, 50});
    for (const wchar_t* text : {L"km", L"NM", L"SM", L"m", L"ft", L"yd", L"in"}) {
        box.addItem(text);
        list.addItem(text);
    }
    gui.drawAll();
    const core::position2di onBox = box.getAbsolutePosition().getCenter(), onForm(200, 150), onList(500, 25),
                            beside(500, 300);
    // Puts form and list back to their tops, turns by one step and names what has moved. "choice"
    // would mean that the box has changed its selection by accident, which no case here expects.
    const auto turn = [&](core::position2di place, bool isKnob) {
        SEvent event = mouseEvent(EMIE_MOUSE_WHEEL, place, 0);
        event.MouseInput.Wheel = -1;
        form.setScrollPosition(0, false);
        list.setSelected(0);  // scrolls it up
        gui.drawAll();        // lays the form out
        // The list tells its scrolling by the item that lies at a fixed point before and after the
        // turn.
        const s32 firstRow = list.getItemAt(500, 25);
        isKnob ? receiver.turnKnob(event) : static_cast<void>(context.window.device.postEventFromUser(event));
        return std::string(form.getScrollPosition() > 0 ? "form " : "") +
               (list.getItemAt(500, 25) != firstRow ? "list " : "") +
               (box.getSelected() != 0 ? "choice " : "");
    };

    gui.setFocus(&box);  // as after a choice
    EXPECT_EQ(turn(onBox, false), "form ");
    EXPECT_EQ(turn(onForm, false), "form ");
    EXPECT_EQ(turn(onList, false), "list ");
    EXPECT_EQ(turn(beside, false), "");
    // The pointer is on the list, but the focus is in the box, so the form around the box scrolls.
    EXPECT_EQ(turn(onList, true), "form ") << "a knob has no pointer";
    gui.setFocus(&list);
    EXPECT_EQ(turn(onForm, true), "list ");

    // A tap opens the box. While its choices are shown, neither the form below nor the list beside
    // it may move.
    for (const EMOUSE_INPUT_EVENT kind : {EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP})
        context.window.device.postEventFromUser(fingerEvent(kind, onBox));
    EXPECT_TRUE(isInOpenComboBox(*gui.getFocus()));
    for (const core::position2di& place : {onForm, onList}) EXPECT_EQ(turn(place, false), "") << "it is open";

    gui.setFocus(&list);
    gui.addWindow({0, 300, 100, 400}, true);
    for (const bool isKnob : {false, true}) EXPECT_EQ(turn(onList, isKnob), "") << "behind a question";
}

TEST_F(EventReceivers, ForgetWhatIsRemovedUnderAFinger) {
    gui::IGUIButton* button = gui.addButton({0, 0, 100, 100});
    context.window.device.postEventFromUser(fingerEvent(EMIE_LMOUSE_PRESSED_DOWN, {50, 50}));
    EXPECT_TRUE(button->isPressed());
    // The release comes when its button has gone, so there must be neither a click nor a call to
    // the removed element.
    button->remove();
    context.window.device.postEventFromUser(fingerEvent(EMIE_LMOUSE_LEFT_UP, {50, 50}));
    EXPECT_EQ(countClicks(), 0);
}

TEST_F(EventReceivers, LeaveWhatAQuestionHasCovered) {
    gui::IGUIButton* const button = gui.addButton({0, 0, 100, 100});
    const core::position2di onButton(50, 50), onPanel(300, 300);
    for (const core::position2di& place : {onButton, onPanel}) {
        context.window.device.postEventFromUser(fingerEvent(EMIE_LMOUSE_PRESSED_DOWN, place));
        EXPECT_EQ(button->isPressed(), place == onButton);
        gui::IGUIElement* const question = gui.addWindow({0, 0, 400, 400}, true);
        // Here the receiver notices that something now covers the place of the press, and lets go
        // of the button.
        receiver.prepareFrame();
        EXPECT_FALSE(button->isPressed());
        // A modal window lies in a screen of its own that blocks the rest. Removing the window
        // alone would leave that in place.
        question->getParent()->remove();
        for (const EMOUSE_INPUT_EVENT kind : {EMIE_MOUSE_MOVED, EMIE_LMOUSE_LEFT_UP})
            context.window.device.postEventFromUser(fingerEvent(kind, place + core::position2di(20, 0)));

        int clicks = 0, releases = 0, losses = 0;
        while (receiver.isEventAvailable()) {
            const SEvent event = receiver.popEvent();
            clicks +=
                event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == gui::EGET_BUTTON_CLICKED;
            releases += event.EventType == EET_MOUSE_INPUT_EVENT &&
                        event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN;
            // Whoever reads the queue has seen the press on the panel but will get no release, so
            // FingerLost tells it. The button's press went to the GUI and needs no such notice.
            losses +=
                event.EventType == EET_USER_EVENT && event.UserEvent.UserData1 == EventReceiver::FingerLost;
        }
        EXPECT_EQ(clicks, 0);
        EXPECT_EQ(releases, 0) << "until the finger is lifted, also when the question has gone";
        EXPECT_EQ(losses, place == onPanel ? 1 : 0);
        EXPECT_FALSE(receiver.isFingerDown());
    }
}

TEST_F(EventReceivers, TakeASecondTapOnlyForWhatTheFirstHasReached) {
    EventReceiver::doubleTapSecs = 0.5;
    gui.addButton({0, 0, 50, 50}, nullptr, -1, L"+");
    gui::IGUIButton* const minus = gui.addButton({50, 0, 100, 50}, nullptr, -1, L"-");
    // Counts the clicks of one tap. Two calls in a row lie well within the half second, so a pause
    // has to be asked for with delay.
    const auto tap = [this](core::position2di place) {
        for (const EMOUSE_INPUT_EVENT kind : {EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP})
            context.window.device.postEventFromUser(fingerEvent(kind, place));
        receiver.prepareFrame();
        return countClicks();
    };
    // Ten pixels apart, with the border of the two buttons at 50 between them.
    const core::position2di onPlus(45, 25), onMinus(55, 25);
    EXPECT_EQ(tap(onPlus), 1);
    EXPECT_EQ(tap(onPlus), 1);
    EXPECT_EQ(tap(onMinus), 1) << "beside it, and nothing has changed";

    gui::IGUIElement* const page = gui.addWindow({0, 0, 400, 400});
    gui.addButton({0, 0, 100, 50}, page, -1, L"Add Directly");
    // The place is the same, but the first tap reached another button. After 600 ms the half
    // second is over and the same tap is taken.
    EXPECT_EQ(tap(onMinus), 0) << "on a page that nobody has seen yet";
    delay(600);
    EXPECT_EQ(tap(onMinus), 1);
    page->remove();
    EXPECT_EQ(tap(onMinus), 0) << "under a page that has closed";
    delay(600);
    EXPECT_EQ(tap(onMinus), 1);
    minus->setText(L"Delete");
    EXPECT_EQ(tap(onMinus), 0) << "on what now does something else";
    EventReceiver::doubleTapSecs = 0;
}

class EventReceiversUnderKeys : public EventReceivers {
protected:
    struct Keyboard : IEventReceiver {
        bool OnEvent(const SEvent& event) override {
            // Takes the mouse from y = 100 down, and only while it is shown. Presses are counted,
            // not releases, so one tap is one key.
            if (!isShown || event.EventType != EET_MOUSE_INPUT_EVENT || event.MouseInput.Y < 100)
                return false;
            typed += event.MouseInput.Event == EMIE_LMOUSE_PRESSED_DOWN;
            return true;
        }
        bool isShown = false;
        int typed = 0;
    } keyboard;

    EventReceiversUnderKeys() {
        receiver.addSubEventReceiver(&keyboard);
        EventReceiver::doubleTapSecs = 0.5;
    }
    ~EventReceiversUnderKeys() override {
        EventReceiver::doubleTapSecs = 0;
        // The keyboard is destroyed before the receiver in the base class, so it has to be taken
        // out first.
        receiver.removeSubEventReceiver(&keyboard);
    }

    // Gives the keys typed and the buttons clicked by one tap. A tap that was swallowed gives 0
    // for both.
    std::pair<int, int> tap(core::position2di place) {
        keyboard.typed = 0;
        for (const EMOUSE_INPUT_EVENT kind : {EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP})
            context.window.device.postEventFromUser(fingerEvent(kind, place));
        receiver.prepareFrame();
        return std::pair(keyboard.typed, countClicks());
    }

    const core::position2di onField{50, 120}, besideIt{50, 145}, aboveTheKeys{50, 95};
    const std::pair<int, int> nothing{0, 0}, key{1, 0}, click{0, 1};
};

TEST_F(EventReceiversUnderKeys, TypeWhatIsMeantForTheKeysThatATapHasOpened) {
    for (const core::recti& place : {core::recti(0, 80, 100, 100), {0, 100, 100, 130}, {0, 130, 100, 160}})
        gui.addButton(place);

    EXPECT_EQ(tap(onField), click);
    keyboard.isShown = true;
    EXPECT_EQ(tap(onField), nothing) << "a double tap";
    delay(200);
    // 25 pixels away and 200 ms later is still within the half second, but the tap counts as one
    // of its own.
    EXPECT_EQ(tap(besideIt), key) << "nobody hits so far beside the field by mistake, and so late";
    EXPECT_EQ(tap(onField), key);
    // At y = 95 the tap is above the keys, so the button that reaches from 80 to 100 gets it.
    EXPECT_EQ(tap(aboveTheKeys), click);

    delay(600);
    EXPECT_EQ(tap(onField), key);
    gui.addWindow({0, 0, 400, 90}, true);
    // The keys haven't moved, but a modal window has opened since the last tap. The same key would
    // now go to something else.
    EXPECT_EQ(tap(onField), nothing) << "the keys now answer a question";
    delay(600);
    EXPECT_EQ(tap(onField), key);
    keyboard.isShown = false;
    EXPECT_EQ(tap(onField), nothing) << "under keys that have gone";
}

TEST_F(EventReceiversUnderKeys, GoFromOneFieldToTheNext) {
    const gui::IGUIElement* const field = gui.addEditBox(L"", {0, 100, 100, 130});
    gui.addButton({0, 130, 100, 160});
    // Types a key, lets the keys vanish and the focus go, as when a field is finished, and taps
    // the same place after ms. The 600 ms at the start separate it from earlier taps.
    const auto enterAndTap = [&](core::position2di place, unsigned ms) {
        delay(600);
        keyboard.isShown = true;
        EXPECT_EQ(tap(place), key);
        keyboard.isShown = false;
        gui.setFocus(nullptr);
        delay(ms);
        return tap(place);
    };
    enterAndTap(onField, 0);
    EXPECT_EQ(gui.getFocus(), nullptr) << "a double tap on the key";
    EXPECT_EQ(enterAndTap(besideIt, 300), nothing) << "a slow one, on a button that nobody has aimed at";
    // After 300 ms the edit box takes the tap, while the button above did not: a field where the
    // keys have been is likely to be meant.
    enterAndTap(onField, 300);
    EXPECT_EQ(gui.getFocus(), field);

    keyboard.isShown = true;
    // The field got its tap 300 ms ago and the keys came over it. The same place again is still
    // taken for the first target, so nothing is typed.
    delay(300);
    EXPECT_EQ(tap(onField), nothing) << "a slow double tap on the field";
}

TEST_F(EventReceivers, PassOnThatMemoryRunsShort) {
    int requests = 0;
    // A second receiver, given its events directly. The callback runs for MustFreeMemory and not
    // for the other user event.
    EventReceiver asked(context, 200, [&requests] { ++requests; });
    asked.OnEvent(userEvent(EventReceiver::MustFreeMemory));
    asked.OnEvent(userEvent(1));
    EXPECT_EQ(requests, 1);
}

TEST_F(EventReceivers, GoBackAsTheUserMeansIt) {
    gui::IGUIElement* dialog = gui.addWindow({0, 0, 400, 400});
    gui::IGUIElement* edit = gui.addEditBox(L"", {10, 10, 100, 40}, true, dialog);
    gui::IGUIElement* button = gui.addButton({10, 50, 100, 90}, dialog);

    gui.setFocus(edit);
    receiver.setBackButton(button);
    // Drops what setting the focus has queued, so that the counts below see nothing but the back
    // key.
    countClicks();
    EXPECT_TRUE(type(engine::KeyBrowserBack)) << "leaves the edit box only";
    EXPECT_EQ(gui.getFocus(), nullptr);
    EXPECT_EQ(countClicks(), 0);

    EXPECT_TRUE(type(engine::KeyBrowserBack)) << "presses the button";
    EXPECT_EQ(countClicks(), 1);

    // A back button serves for one press and is then forgotten, so it has to be set again. While a
    // question is open it isn't pressed and stays set for the next time.
    receiver.setBackButton(button);
    gui::IGUIElement* question = gui.addWindow({0, 0, 400, 400}, true);
    EXPECT_FALSE(type(engine::KeyBrowserBack)) << "means the question";
    EXPECT_EQ(gui.getFocus(), question);
    EXPECT_EQ(countClicks(), 0);
    question->getParent()->remove();  // with what blocks the others
    EXPECT_TRUE(type(engine::KeyBrowserBack));
    EXPECT_EQ(countClicks(), 1);

    gui.setFocus(dialog);
    EXPECT_FALSE(type(engine::KeyBrowserBack)) << "which is forgotten then";
    EXPECT_EQ(gui.getFocus(), nullptr);
    EXPECT_EQ(countClicks(), 0);

    // The button itself isn't hidden, but the dialog around it is, and that counts too.
    dialog->setVisible(false);
    receiver.setBackButton(button);
    EXPECT_FALSE(type(engine::KeyBrowserBack)) << "can't be seen";
    EXPECT_EQ(receiver.getBackButton(), nullptr);

    receiver.setBackButton(button);
    dialog->remove();
    EXPECT_FALSE(type(engine::KeyBrowserBack)) << "is deleted";
    EXPECT_EQ(countClicks(), 0);
}

TEST_F(EventReceivers, NumberScreenshotsWithoutLosingOne) {
    const std::string folder = context.getPath("Screenshots/");
    const auto exists = [&](const char* name) { return std::filesystem::exists(folder + name); };
    std::filesystem::create_directory(folder);
    type(KEY_INSERT);
    type(KEY_INSERT);
    EXPECT_TRUE(exists("1.png") && exists("2.png") && !exists("3.png"));

    video::ITexture* picture = context.window.driver.getTexture((folder + "1.png").c_str());
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->getOriginalSize(), context.window.driver.getScreenSize());
    // The driver keeps pictures by name, so this one is let go before its file is removed.
    engine::removeTexture(context.window.driver, picture);

    std::filesystem::remove(folder + "1.png");
    writeBytes(folder + "2.png", "keep me");
    // Number 1 is free again, but the next picture gets 3. The content of 2.png shows that it
    // hasn't been written over.
    type(KEY_INSERT);
    EXPECT_EQ(readBytes(folder + "2.png"), "keep me");
    EXPECT_TRUE(exists("3.png"));
}

TEST(Joystick, KeepsItsLastReport) {
    core::array<SJoystickInfo> infos;
    // Reports name a joystick by its device number, the getters by its index in the list: number 5
    // is index 1.
    for (const u8 number : {3, 5}) {
        infos.push_back({});
        infos.getLast().Joystick = number;
    }
    Joysticks joysticks(infos);
    ASSERT_EQ(joysticks.getJoystickCount(), 2u);
    const auto start = joysticks.getLastJoystickUpdateTime(1);

    SEvent::SJoystickEvent report = engine::zeroEvent(EET_JOYSTICK_INPUT_EVENT).JoystickEvent;
    report.Joystick = 5;
    report.Axis[SEvent::SJoystickEvent::NUMBER_OF_AXES - 1] = 77;
    EXPECT_FALSE(hlp_JoystickEventEquality(report, joysticks.getJoystickStatus(1)));
    // Lets the clock move on, so that a new time can be told from the old one.
    delay(2);
    joysticks.update(report);
    EXPECT_TRUE(hlp_JoystickEventEquality(report, joysticks.getJoystickStatus(1)));
    const auto changed = joysticks.getLastJoystickUpdateTime(1);
    EXPECT_GT(changed, start);

    delay(2);
    joysticks.update(report);
    EXPECT_EQ(joysticks.getLastJoystickUpdateTime(1), changed) << "nothing new";
    report.Joystick = 4;
    joysticks.update(report);  // unknown
    EXPECT_EQ(joysticks.getJoystickStatus(0).Axis[0], 0);
}
