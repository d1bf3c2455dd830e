/*
 * Checks messages first as plain data, then as a box on the screen. The tests of the data hand in
 * the time themselves and use addresses as owners, each of which has one message that a new one
 * replaces. The geometry is checked with bare numbers, and the rest draws over black and looks at
 * a pixel beside the letter. Drawing also moves the box and its fading on, so the order and number
 * of frames matter there.
 */
#include "panels/MessageLine.h"

#include "foundation/clock.h"
#include "panels/TestPanels.h"

using namespace irr;
using Rows = MessageLine::Rows;

TEST(TimedMessages, JoinTheirTextsInTheColourOfTheMostUrgent) {
    // Just the addresses count; the values are never looked at.
    const int owners[3] = {};
    TimedMessages messages;
    messages.set(&owners[1], L"b", TimedMessages::GREY, -1, 0);
    EXPECT_EQ(messages.getColor(), video::SColor(200, 200, 200, 200));
    messages.set(&owners[0], L"a", TimedMessages::RED, 100, 0);
    messages.set(&owners[2], L"c", TimedMessages::GREEN, 0, 0);
    // The RED one leads although it was set after the GREY one. The other two follow in the order
    // of their owners.
    EXPECT_EQ(messages.getText(), L"a\nb\nc");
    EXPECT_EQ(messages.getColor(), video::SColor(200, 255, 0, 0));

    messages.set(&owners[1], L"B", TimedMessages::YELLOW, -1, 50);
    // A message lasts up to and including its timeout: c with 0 is still there at 0 and gone at 1,
    // a with 100 is there at 100 and gone at 101.
    messages.removeExpired(0);
    EXPECT_EQ(messages.getText(), L"a\nB\nc");
    messages.removeExpired(1);
    EXPECT_EQ(messages.getText(), L"a\nB");
    messages.removeExpired(100);
    EXPECT_EQ(messages.getText(), L"a\nB");
    messages.removeExpired(101);
    EXPECT_EQ(messages.getText(), L"B");
    EXPECT_EQ(messages.getColor(), video::SColor(200, 255, 255, 0));
    // About 25 days in milliseconds, one more than a signed 32-bit number holds. A timeout of -1
    // has to outlast that too.
    messages.removeExpired(1u << 31);
    EXPECT_EQ(messages.getText(), L"B");
    messages.remove(&owners[1]);
    // Removing an owner that has no message is allowed.
    messages.remove(&owners[1]);
    EXPECT_EQ(messages.getText(), L"");
    EXPECT_EQ(messages.getColor(), video::SColor(128, 0, 255, 0));
}

TEST(TimedMessages, BeginWithTheMostUrgentAndNewest) {
    const int owners[5] = {};
    TimedMessages messages;
    const auto say = [&](int owner, const wchar_t* text, TimedMessages::MESSAGECOLOR level, int nowMs) {
        messages.set(&owners[owner], text, level, -1, nowMs);
        return messages.getText();
    };
    // Line breaks around a text are kept while it is alone and dropped once it is joined with
    // others, as the next results show. An empty text adds no line.
    EXPECT_EQ(say(0, L"\nPower lost.\n", TimedMessages::RED, 0), L"\nPower lost.\n") << "stands out alone";
    say(1, L"saved", TimedMessages::GREY, 0);
    say(2, L"", TimedMessages::GREEN, 0);
    say(3, L"TRAFFIC:\n1NM", TimedMessages::YELLOW, 100);
    EXPECT_EQ(say(4, L"\nBattery: 14%\n", TimedMessages::RED, 200),
              L"Battery: 14%\nPower lost.\nTRAFFIC:\n1NM\nsaved");
    // At 1NM the traffic stood behind both RED messages; at 0.4NM it leads them though it is still
    // YELLOW. Between the RED ones the newer battery stays first.
    const wchar_t* const all = L"TRAFFIC:\n0.4NM\nBattery: 14%\nPower lost.\nsaved";
    // Repeating the same text must not change the order.
    for (const int nowMs : {300, 400, 500})
        EXPECT_EQ(say(3, L"TRAFFIC:\n0.4NM", TimedMessages::YELLOW, nowMs), all) << "is a danger now";
    // New wording in RED doesn't overtake the near traffic either.
    EXPECT_EQ(say(4, L"\nBattery: 13%\n", TimedMessages::RED, 600),
              L"TRAFFIC:\n0.4NM\nBattery: 13%\nPower lost.\nsaved");
}

TEST(TimedMessages, StayAwayOnceTheyWereRead) {
    const int owners[2] = {};
    TimedMessages messages;
    const auto say = [&](int owner, const wchar_t* text, std::uint64_t nowMs) {
        messages.set(&owners[owner], text, TimedMessages::RED, -1, nowMs);
        return messages.getText();
    };
    EXPECT_EQ(say(0, L"lost", 0), L"lost");
    messages.dismiss(0);
    // Each repeat comes 900 ms after the one before, which is too soon to count as a new message,
    // so it stays away however long this goes on.
    for (std::uint64_t now = 100; now < 5000; now += 900) EXPECT_EQ(say(0, L"lost", now), L"") << now;
    EXPECT_EQ(say(1, L"traffic", 5000), L"traffic");
    // The argument is the time up to which messages count as read. Traffic came at 5000, so 4999
    // leaves it and 5000 takes it away.
    messages.dismiss(4999);
    EXPECT_EQ(messages.getText(), L"traffic") << "came under the finger";
    messages.dismiss(5000);
    EXPECT_EQ(say(0, L"lost", 5100), L"") << "the first one too";

    EXPECT_EQ(say(1, L"more traffic", 5200), L"more traffic");
    // The last repeat was at 5100, so the pause is 1001 ms. Further down, 1000 ms from 6200 to
    // 7200 is not yet enough to bring a text back.
    EXPECT_EQ(say(0, L"lost", 6101), L"lost\nmore traffic") << "after a pause";
    messages.dismiss(6101);
    // Removing it also forgets that it was read, so the same text shows again without any pause.
    messages.remove(&owners[0]);
    EXPECT_EQ(say(0, L"lost", 6101), L"lost") << "lost anew";

    EXPECT_EQ(say(0, L"TRAFFIC:\n2 o'clock", 6200), L"TRAFFIC:\n2 o'clock");
    messages.dismiss(6200);
    // With several lines the first one decides whether it is still the same message: another time
    // below TRAFFIC: stays away, GEAR: is shown.
    EXPECT_EQ(say(0, L"TRAFFIC:\n3 o'clock", 7200), L"") << "only another wording";
    EXPECT_EQ(say(0, L"TRAFFIC:\n4 o'clock", 8200), L"");
    EXPECT_EQ(say(0, L"GEAR:\n4 o'clock", 8200), L"GEAR:\n4 o'clock");
}

TEST(TimedMessages, WaitUnseenWhileTheyAreRefused) {
    enum { Receiver, Gear, Traffic, Battery, Setting };
    const int owners[5] = {};
    TimedMessages messages;
    std::uint64_t now = 0;
    const auto say = [&](int owner, const wchar_t* text, int timeoutMs) {
        messages.set(&owners[owner], text, TimedMessages::GREY, timeoutMs, now);
    };
    say(Receiver, L"lost", -1);
    say(Setting, L"saved", 10000);
    // Hides what is there already as well as what comes later, but keeps both.
    messages.setAccepting(false);
    say(Battery, L"low", -1);
    say(Gear, L"gear down", 5000);
    say(Receiver, L"lost", -1);  // which it repeats
    EXPECT_EQ(messages.getText(), L"");
    // Must not mark the hidden ones as read, or they would be missing at the end.
    messages.dismiss(now);  // nobody has read them
    say(Receiver, L"lost again", -1);

    for (; now < 60000; now += 40) {
        if (now < 30000) {
            // Last repeated at 29960 with a timeout of 5000, it runs out while hidden. A message
            // that was said once, such as gear down, waits instead.
            say(Traffic, L"traffic", 5000);  // which has flown on since
            say(Receiver, L"lost again", -1);
        }
        // Takes the place of the repeated text of the same owner and is said once, so it waits as
        // well.
        if (now == 30000) say(Receiver, L"established", 10000);
        messages.removeExpired(now);
    }
    // What its owner takes back while it is hidden never shows up.
    messages.remove(&owners[Battery]);
    messages.setAccepting(true);
    EXPECT_EQ(messages.getText(), L"established\ngear down\nsaved");
    // Time spent hidden doesn't count: gear down has its 5000 ms from about 60000 on, so it is
    // there after 4900 ms and gone after 200 more. The others have 10000.
    messages.removeExpired(now += 4900);
    EXPECT_EQ(messages.getText(), L"established\ngear down\nsaved");
    messages.removeExpired(now += 200);
    EXPECT_EQ(messages.getText(), L"established\nsaved");
}

TEST(TimedMessages, AreShownWhileTheyAreRefusedIfTheyWarn) {
    enum { Traffic, Setting, Power };
    const int owners[3] = {};
    TimedMessages messages;
    std::uint64_t now = 0;
    const auto say = [&](int owner, const wchar_t* text, TimedMessages::MESSAGECOLOR level) {
        messages.set(&owners[owner], text, level, 5000, now);
        messages.removeExpired(now);
        return messages.getText();
    };
    messages.setAccepting(false);
    EXPECT_EQ(say(Setting, L"saved", TimedMessages::GREY), L"");
    EXPECT_EQ(say(Traffic, L"2NM", TimedMessages::GREY), L"");
    EXPECT_EQ(say(Traffic, L"1NM", TimedMessages::YELLOW), L"1NM");
    // Once it has warned, the traffic stays in view in GREY, here up to 8100, so that a distance
    // wavering around the limit doesn't make it flicker. At 10000 it is hidden again.
    for (; now < 9000; now += 900)
        EXPECT_EQ(say(Traffic, L"2NM", TimedMessages::GREY), L"2NM") << "doesn't blink at " << now;
    EXPECT_EQ(messages.getColor(), video::SColor(200, 200, 200, 200));
    now = 10000;
    EXPECT_EQ(say(Traffic, L"2NM", TimedMessages::GREY), L"");
    EXPECT_EQ(say(Power, L"low", TimedMessages::RED), L"low");
    // Reaches just the RED message, the one in view. The two hidden GREY ones come back below,
    // saved even though its 5000 ms have long passed.
    messages.dismiss(now);
    EXPECT_EQ(messages.getText(), L"");
    messages.setAccepting(true);
    EXPECT_EQ(messages.getText(), L"2NM\nsaved") << "nobody has read them";
}

TEST(MessageLine, StaysWholeOnTheScreen) {
    // Rows reserved from 20 on leave no room above for a text 80 high. The box then stops at the
    // upper edge and overlaps them, rather than being cut.
    const MessageLine::Layout layout({300, 80}, 800, 440, {20, 460}, false, 31);
    EXPECT_EQ(layout.box.UpperLeftCorner.Y, 0);
    EXPECT_EQ(layout.text.getHeight(), 80);
}

TEST(MessageLine, LiesAboveTheRowsThatOthersNeed) {
    struct Case {
        const char* what;
        int bottom;
        Rows reserved;
        int textEnd;
    };
    // Unmoved, the text fills rows 430 to 460. Reserved rows that reach either of these push it up
    // until the box ends where they begin: 400 gives a text end of 395. Rows from 461 on don't,
    // although the margin of the box goes down to 465.
    const Case cases[] = {
        {"nothing reserved", 465, {}, 460},       {"overlap", 465, {400, 470}, 395},
        {"touching below", 465, {460, 470}, 455}, {"below", 465, {461, 470}, 460},
        {"touching above", 465, {300, 430}, 295}, {"above", 465, {300, 429}, 460},
        {"inside", 465, {440, 445}, 435},
    };
    for (const Case& it : cases) {
        const MessageLine::Layout layout({101, 30}, 800, it.bottom, it.reserved, false, 31);
        EXPECT_EQ(layout.text, core::recti(350, it.textEnd - 30, 451, it.textEnd)) << it.what;
        // The margin is 5 on each side except the right, where it is 10.
        EXPECT_EQ(layout.box, core::recti(345, it.textEnd - 35, 461, it.textEnd + 5)) << it.what;
    }
    // The close button needs 41 more rows, so the text ends at 419 instead of 460 and the box
    // grows upwards.
    const MessageLine::Layout withClose({100, 30}, 800, 465, {}, true, 31);
    EXPECT_EQ(withClose.box, core::recti(345, 384, 460, 465));
    EXPECT_EQ(withClose.text, core::recti(350, 389, 450, 419));
    EXPECT_EQ(withClose.close, core::recti(364, 444, 393, 460));
    // Centring would begin at -50; the start of the text has to stay readable.
    EXPECT_EQ(MessageLine::Layout({900, 30}, 800, 465, {}, false, 31).text.UpperLeftCorner.X, 0);
}

/// Messages of one narrow letter, next to which the box can be seen.
class Messages : public TestPanels {
protected:
    Messages() {
        addPanel("map", 0, "0 0 1 1");
        load();
    }

    /// Whether the box, which lies over black, has that colour.
    testing::AssertionResult isBox(video::SColor color, s32 y = 415) {
        // Draws nothing but what the panels put above the GUI, so the pixel shows the box alone.
        engine::beginFrame(window.driver, 0xFF000000);
        panels.RenderAfterGUI();
        window.driver.endScene();
        const u32 alpha = color.getAlpha();
        // Blending over black leaves channel * alpha / 255, with 127 added to round: 200 at alpha
        // 200 becomes 40127 / 255 = 157.
        const auto shade = [alpha](u32 channel) { return (channel * alpha + 127) / 255; };
        return isNear(window.pixel(410, y),
                      {255, shade(color.getRed()), shade(color.getGreen()), shade(color.getBlue())});
    }
    // Draws a frame too, which is why some tests call it and drop the result.
    bool isShown(s32 y = 415) { return !isBox(0xFF000000, y); }

    const core::position2di inside{410, 415}, outside{410, 300};
};

TEST_F(Messages, LieAboveTheMenuInTheirColour) {
    EXPECT_FALSE(isShown());
    panels.setMessage(this, "i", PanelManager::GREY, -1);
    EXPECT_TRUE(isBox({200, 200, 200, 200}));
    EXPECT_FALSE(isShown(421));  // where the space above the menu begins, below its light edge
    // Another owner, so both messages are there now and the more urgent one gives the colour.
    panels.setMessage(&panels, L"i", PanelManager::RED, -1);
    EXPECT_TRUE(isBox({200, 255, 0, 0}));

    // The box has to end above row 390, so 387 is inside it and 415 no longer is. Changing the
    // page gives the rows free again.
    panels.updateNonMessageYArea(390, 395);
    EXPECT_TRUE(isBox({200, 255, 0, 0}, 387));
    EXPECT_FALSE(isShown());
    panels.nextPage();
    EXPECT_TRUE(isShown());

    // YELLOW is a warning and is shown even so.
    panels.setAcceptMessagesEnabled(false);
    panels.setMessage(&panels, L"i", PanelManager::YELLOW, -1);
    EXPECT_TRUE(isBox({200, 255, 255, 0}));
}

TEST_F(Messages, LeaveWhatPanelsShowReadable) {
    const auto isShownWithValue = [this](s32 y) {
        // Said again before each frame, as a panel would do while it draws.
        panels.keepReadable({0, 380, 800, 449});
        return isShown(y);
    };
    panels.setMessage(this, L"i", PanelManager::GREY, -1);
    EXPECT_FALSE(isShownWithValue(415));
    EXPECT_TRUE(isShownWithValue(374)) << "above it";
    // Covers the whole screen and with it the value, so the box needn't spare those rows any more.
    window.gui.addWindow({0, 0, 800, 480});
    EXPECT_TRUE(isShownWithValue(415)) << "nobody can read it now";
}

TEST_F(Messages, StepAsideForAircraftButFollowNone) {
    std::vector<core::recti> aircraft;
    std::wstring text = L"i";
    /// Where the box begins, seen from the left at its usual height.
    const auto findBox = [&] {
        // The areas have to be reported anew for each frame.
        for (const core::recti& area : aircraft) panels.keepInSight(area);
        panels.setMessage(this, text, PanelManager::GREY, -1);
        isShown();
        s32 x = 0;
        while (x < 800 && !panels.isGUICovered({x, 415})) ++x;
        return x;
    };
    const s32 usual = findBox();
    aircraft = {{390, 400, 420, 430}};
    // Gives the box a frame in which to react; its place is read from the next one.
    findBox();
    const s32 aside = findBox();
    EXPECT_GT(std::abs(aside - usual), 25);
    for (int i = 0; i < 10; ++i) {
        // The aircraft drifts the way the box went, and the letter changes its width. Neither may
        // move the box by more than a pixel.
        aircraft[0] += core::vector2di(aside < usual ? -1 : 1, 0);
        text = i % 2 ? L"i" : L"l";
        EXPECT_NEAR(findBox(), aside, 1) << i;
    }
    aircraft.clear();
    EXPECT_NEAR(findBox(), aside, 1) << "no jump back either";
    panels.removeMessage(this);
    delay(1100);
    // Draws a frame without any message, after which the next one starts from the usual place
    // again.
    isShown();
    EXPECT_EQ(findBox(), usual);
    aircraft = {{0, 0, 800, 480}};
    delay(1100);
    EXPECT_EQ(findBox(), usual) << "there is no free room";
}

TEST_F(Messages, ComeBackToTheirUsualPlaceOnceItIsFree) {
    MessageLine line(context);
    std::uint64_t now = 0;
    const auto isAtUsualPlace = [&](core::position2di aircraft, int seconds) {
        // Plays the given seconds in steps of 100 ms. The clock runs on from one call to the next,
        // so the calls below form one story.
        for (const std::uint64_t end = now + 1000 * seconds; now < end; now += 100) {
            line.keepInSight({aircraft, core::dimension2di(10, 10)});
            line.getMessages().set(this, L"i", TimedMessages::RED, -1, now);
            engine::beginFrame(window.driver, 0xFF000000);
            line.render({0, 0, 800, 400}, now);
            window.driver.endScene();
        }
        return line.covers(core::position2di(400, 390));
    };
    const core::position2di there(395, 380), near(415, 380), elsewhere(200, 100);
    EXPECT_TRUE(isAtUsualPlace(elsewhere, 1));
    EXPECT_FALSE(isAtUsualPlace(there, 2));
    EXPECT_FALSE(isAtUsualPlace(elsewhere, 4));
    // This aircraft doesn't touch the point that is checked, but is too close to it. It also
    // starts the wait anew: 4 seconds after it are not enough, 6 are.
    EXPECT_FALSE(isAtUsualPlace(near, 10)) << "it would have to leave again";
    EXPECT_FALSE(isAtUsualPlace(elsewhere, 4));
    EXPECT_TRUE(isAtUsualPlace(elsewhere, 2));
}

TEST_F(Messages, AreNotFeltBeforeTheyCouldBeRead) {
    MessageLine line(context);
    // Shared by all receivers, so it is put back at the end. A failed ASSERT would return before
    // that, hence EXPECT throughout.
    EventReceiver::doubleTapSecs = 0.5;
    const core::position2di place(400, 390);
    const auto tapAt = [&](std::uint64_t now) {
        engine::beginFrame(window.driver, 0xFF000000);
        line.render({0, 0, 800, 400}, now);
        window.driver.endScene();
        for (const EMOUSE_INPUT_EVENT kind : {EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP})
            if (line.processEvent(fingerEvent(kind, place))) return false;
        return true;
    };
    line.getMessages().set(this, L"i", TimedMessages::GREY, -1, 1000);
    EXPECT_FALSE(tapAt(1000)) << "meant what was there before";
    EXPECT_FALSE(tapAt(1400));
    line.getMessages().set(&line, L"l", TimedMessages::RED, -1, 1500);
    // 600 ms after the first message, which is more than the half second it takes to be felt. What
    // counts as read ends at 1600 - 500 = 1100, so the message of 1500 stays.
    EXPECT_TRUE(tapAt(1600));
    EXPECT_EQ(line.getMessages().getText(), L"l") << "which came too late";
    EventReceiver::doubleTapSecs = 0;
}

TEST_F(Messages, ComeBackOnceTheManualIsClosed) {
    panels.setMessage(this, L"i", PanelManager::RED, -1);
    EXPECT_TRUE(isShown());
    panels.setManualVisible();
    int frames = 0;
    const auto read = [&](u32) {
        // Runs while the call below blocks, and ends it in the third frame.
        if (++frames == 3) engine::pressButton(*context.eventReceiver->getBackButton());
    };
    new CallbackInsertGUIElement(&window.gui, ElementOptions{}, {.onPostRender = read});
    panels.blockForManualExit();
    EXPECT_FALSE(isNear(window.pixel(410, 415), {255, 200, 0, 0}));  // still the manual
    EXPECT_TRUE(isBox({200, 255, 0, 0}));
}

TEST_F(Messages, HaveOpaqueLetters) {
    panels.setMessage(this, L"TTT", PanelManager::RED, -1);
    ASSERT_TRUE(isShown());
    // Black letters as translucent as the box would let 200 * 55 / 255 = 43 of its red through.
    u32 darkest = 255;
    for (s32 y = 400; y < 415; ++y)
        for (s32 x = 390; x < 410; ++x) darkest = std::min(darkest, window.pixel(x, y).getRed());
    EXPECT_LT(darkest, 20U);
}

TEST_F(Messages, FadeOnceTheyAreGone) {
    panels.setMessage(this, L"i", PanelManager::GREY, 50);
    EXPECT_TRUE(isBox({200, 200, 200, 200}));
    delay(60);
    // The fading starts with the first frame after the timeout; the next one finds the box still
    // there, but no longer in its full colour.
    isShown();
    EXPECT_TRUE(isShown());
    EXPECT_FALSE(isBox({200, 200, 200, 200}));
    delay(1000);
    EXPECT_FALSE(isShown());
}

TEST_F(Messages, GoAwayWithATapThatNobodyElseFeels) {
    struct Case {
        core::position2di press, lift;
        bool isFelt, isDismissed;
    };
    const auto addButton = [this] { return window.gui.addButton({300, 350, 500, 440}); };
    // The case that dismisses comes last: the same text set again so soon would stay away.
    for (const Case& it : {Case{inside, outside, false, false}, Case{outside, inside, true, false},
                           Case{inside, inside, false, true}}) {
        panels.setMessage(this, L"i", PanelManager::GREY, -1);
        ASSERT_TRUE(isShown());
        gui::IGUIButton* const button = addButton();  // the box will keep clear of it, but hasn't yet
        takeNotes();
        press(it.press);
        EXPECT_FALSE(button->isPressed());
        EXPECT_EQ(!takeNotes().empty(), it.isFelt);
        lift(it.lift);
        // Whatever the line did with the press, the map has to get later events again.
        move({410, 299});
        EXPECT_FALSE(takeNotes().empty());
        // Before the next frame, or the box would move above the button.
        button->remove();
        EXPECT_EQ(isShown(), !it.isDismissed);
    }
    gui::IGUIButton* const button = addButton();
    press(inside);
    EXPECT_TRUE(button->isPressed());
    // Another letter, as the first was dismissed a moment ago. The box appears above the button
    // while the finger is still down, and the lift belongs to the button, so it dismisses nothing.
    panels.setMessage(this, L"l", PanelManager::GREY, -1);
    EXPECT_FALSE(isShown()) << "over the button";
    EXPECT_TRUE(isShown(344)) << "above it";
    lift(inside);
    EXPECT_FALSE(button->isPressed());
    EXPECT_TRUE(isShown(344));
}

TEST_F(Messages, ThatAreDisabledLeaveNoTrace) {
    panels.setMessage(this, L"i", PanelManager::GREY, -1);
    EXPECT_TRUE(isShown());
    layout.set("", "messagesDisabled", "1");
    load();
    EXPECT_FALSE(isShown());
    gui::IGUIButton* button = window.gui.addButton({300, 350, 500, 440});
    // No box is drawn, so none may catch the press either.
    press(inside);
    EXPECT_TRUE(button->isPressed());
    button->remove();
    layout.set("", "messagesDisabled", "0");
    load();
    EXPECT_TRUE(isShown());  // has outlived the layouts
}

TEST_F(Messages, MayBeATextOfItsOwn) {
    // Without text there is no box, even with a colour that would cover all.
    panels.setMessage(L"", {255, 0, 0, 255}, 0xFF000000, 100, true);
    EXPECT_FALSE(isShown());
    panels.setMessage(L"i", {255, 0, 0, 255}, 0xFF000000, 5000, true);
    EXPECT_TRUE(isBox({255, 0, 0, 255}));
    tap(inside);
    EXPECT_FALSE(isShown());
}
