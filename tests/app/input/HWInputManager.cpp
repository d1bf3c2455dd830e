/*
 * Plays a cockpit controller on a pseudo terminal and checks which key and wheel events the input
 * manager makes of its sentences, and what it sends back for the light. `send()` is the usual
 * path: it writes to the terminal, lets the manager read once and collects the events as text.
 * `restart()` replaces the manager, as the settings are written just before a new one is made.
 * Events wait in the queue of the program, so whatever a test doesn't want to see must be taken
 * out first.
 */
#include "app/input/HWInputManager.h"

#include "net/PseudoTerminal.h"
#include "sensors/nmea/sentences.h"
#include "support/RunningProgram.h"

using namespace irr;

/// The program with a controller on its serial port.
class Cockpit : public RunningProgram {
protected:
    Cockpit() {
        plugIn();
        restart("serialPort = " + port);
    }

    Published<HWInputManager> buttons{context.hwInputManager};  // in place of the program's own

    // A new terminal may get another path, so the settings name a link that stays the same. The
    // old link has to go first, since creating one fails where the name is taken.
    void plugIn() {
        controller.emplace();
        std::filesystem::remove(port);
        std::filesystem::create_symlink(controller->path, port);
    }

    void restart(const std::string& settings) {
        writeBytes(settingsFile, settings + "\n");
        buttons.make(context);
        // Drops events that are still waiting, so that they don't count for the next step.
        takeEvents();
    }

    /// Keys and turns of the wheel since the last call, such as "F1 down;Ctrl up;".
    std::string takeEvents() {
        std::string events;
        while (context.eventReceiver->isEventAvailable()) {
            const SEvent event = context.eventReceiver->popEvent();
            if (event.EventType == EET_KEY_INPUT_EVENT) {
                const SEvent::SKeyInput& key = event.KeyInput;
                // Function keys have consecutive codes: KEY_F1 gives F1 and the code 23 above it
                // gives F24.
                events += "F" + std::to_string(key.Key - KEY_F1 + 1) + (key.PressedDown ? " down;" : " up;");
                EXPECT_FALSE(key.Char || key.Shift || key.Control);
            } else if (event.EventType == EET_MOUSE_INPUT_EVENT &&
                       event.MouseInput.Event == EMIE_MOUSE_WHEEL) {
                const SEvent::SMouseInput& mouse = event.MouseInput;
                events += mouse.Control ? "Ctrl " : "";
                events += mouse.Shift ? "Shift " : "";
                events += mouse.Wheel == 1 ? "up;" : mouse.Wheel == -1 ? "down;" : "?";
                // The event has to carry the place of the cursor, like one from a real mouse.
                EXPECT_EQ(core::position2di(mouse.X, mouse.Y),
                          window.device.getCursorControl()->getPosition());
            }
        }
        return events;
    }

    /// What the program makes of these sentences.
    std::string send(const std::string& sentences) {
        controller->send(sentences);
        context.hwInputManager->update();
        return takeEvents();
    }

    const std::string settingsFile = home.path("data/builtInConfig.ini");
    const std::string port = home.path("port");
    std::optional<PseudoTerminal> controller;
};

TEST_F(Cockpit, HasButtonsThatActAsFunctionKeys) {
    controller->send("$EVBTN,0,1*4A\r\n");
    // Here the program's own update reads the port, not the direct call in `send()`.
    context.yieldAndUpdate();
    EXPECT_EQ(takeEvents(), "F1 down;");
    // The second sentence breaks off after "2". The manager must keep this piece until "3,1*7B"
    // completes it to button 23, which is F24.
    EXPECT_EQ(send("$EVBTN,0,0*4B\r\n$EVBTN,2"), "F1 up;");
    EXPECT_EQ(send("3,1*7B\r\n"), "F24 down;");
    EXPECT_EQ(controller->receive(), "");
}

TEST_F(Cockpit, HasKnobsThatActAsTheWheelOfTheMouse) {
    // The first field picks the knob and the last one the direction, 1 for up and 0 for down. Knob
    // 1 adds Ctrl, knob 2 adds Shift, and 0 and 4 turn the plain wheel. Knob 0 also moves the
    // light by 5, here from 50 to 55.
    EXPECT_EQ(send("$EVROT,0,0,1*47\r\n"), "up;");
    EXPECT_EQ(controller->receive(), "$BRLED,55*71\r\n");
    EXPECT_EQ(
        send(frameSentence("EVROT,1,0,0") + frameSentence("EVROT,2,0,1") + frameSentence("EVROT,4,0,1")),
        "Ctrl down;Shift up;up;");
    EXPECT_EQ(controller->receive(), "") << "a knob that is pressed doesn't change the light";

    // With the focus in an edit box the wheel changes a number, so the light must stay as it is.
    window.gui.setFocus(window.gui.addEditBox(L"", {0, 0, 100, 40}));
    takeEvents();
    EXPECT_EQ(send(frameSentence("EVROT,0,0,0")), "down;");
    EXPECT_EQ(controller->receive(), "") << "nor does one that changes a number";
}

TEST_F(Cockpit, KeepsTheLightWithinItsRange) {
    HWInputManager& input = *context.hwInputManager;
    EXPECT_EQ(input.getDesiredBrightness(), 50);
    // A step of 5 down from 3 would give -2 and one up from 98 would give 103; both stop at the
    // limit. Setting a value and turning the knob each send one sentence, hence four in the end.
    input.setDesiredBrightness(3);
    send(frameSentence("EVROT,0,0,0"));
    EXPECT_EQ(input.getDesiredBrightness(), 0);
    input.setDesiredBrightness(98);
    send(frameSentence("EVROT,0,0,1"));
    EXPECT_EQ(input.getDesiredBrightness(), 100);
    std::string expected;
    for (const char* light : {"3", "0", "98", "100"})
        expected += frameSentence("BRLED," + std::string(light));
    EXPECT_EQ(controller->receive(), expected);
}

TEST_F(Cockpit, IgnoresWhatMakesNoSense) {
    // Buttons go from 0 to 23, and the long number doesn't fit into 32 bits. These sentences are
    // framed properly, so their content has to be refused.
    for (const char* sentence : {"EVBTN,24,1", "EVBTN,-1,1", "EVBTN,99999999999,1", "EVBTN,1", "EVBTN",
                                 "EVROT,0,0", "EVROT", "EVXYZ,0,0,1", "", "GPGGA,,,,,,,,,,,,,,"})
        EXPECT_EQ(send(frameSentence(sentence)), "") << sentence;
    // Both are valid sentences of the tests above but for the last digit of their checksum.
    EXPECT_EQ(send("$EVBTN,0,1*4B\r\n$EVROT,0,0,1*46\r\n"), "") << "damaged";
    EXPECT_EQ(controller->receive(), "");
}

TEST_F(Cockpit, WorksInADialogThatAnEventOpens) {
    struct Dialog : IEventReceiver {
        explicit Dialog(HWInputManager& input) : input(input) {}
        bool OnEvent(const SEvent& event) override {
            // Calls the manager while it is still passing on F1, as the loop of a dialog would.
            if (event.EventType == EET_KEY_INPUT_EVENT && event.KeyInput.Key == KEY_F1) input.update();
            return false;
        }
        HWInputManager& input;
    } dialog(*context.hwInputManager);
    context.eventReceiver->addSubEventReceiver(&dialog);

    // The receiver sees F1 before it enters the queue. The nested update queues the others first,
    // so F1 comes last. Buttons 1 to 20 become F2 to F21, so none of them starts another nested
    // update.
    std::string sentences = frameSentence("EVBTN,0,1"), keys;
    for (int i = 0; i < 60; ++i) {  // more than one update reads
        sentences += frameSentence("EVBTN," + std::to_string(i % 20 + 1) + ",1");
        keys += "F" + std::to_string(i % 20 + 2) + " down;";
    }
    EXPECT_EQ(send(sentences), keys + "F1 down;");
    // The receiver lives on the stack and must be gone from the list before the test ends.
    context.eventReceiver->removeSubEventReceiver(&dialog);
}

TEST_F(Cockpit, HasNoControllerUnlessOneIsChosen) {
    restart("serialPort = None\nautoSensors = 1");
    EXPECT_TRUE(context.hwInputManager->shouldAutoSelectPreviousSensors());
    EXPECT_FALSE(controller->isOpen());
    // The brightness is kept even with no port to send it to.
    context.hwInputManager->setDesiredBrightness(7);
    EXPECT_EQ(context.hwInputManager->getDesiredBrightness(), 7);
}

TEST_F(Cockpit, FindsAControllerAgainAfterItsSettingsWereConfirmed) {
    // Unplugs the controller while the manager holds its port. Updating and setting the light must
    // get over that.
    controller.reset();
    context.hwInputManager->update();
    context.hwInputManager->setDesiredBrightness(7);
    plugIn();

    context.hwInputManager->edit();
    // The port is closed while its settings are being edited; confirming them opens it again, now
    // to the new terminal.
    EXPECT_FALSE(controller->isOpen());
    tapText(L"Ok");
    EXPECT_EQ(send(frameSentence("EVBTN,0,1")), "F1 down;");
    const IniFile settings(settingsFile);
    EXPECT_EQ(settings.get("", "serialPort"), port);
    EXPECT_EQ(settings.get("", "autoSensors"), "0");
}
