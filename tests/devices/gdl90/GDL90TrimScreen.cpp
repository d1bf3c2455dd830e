/*
 * Plays a pilot's taps on the GDL90 trim screen and checks the trim left behind, the texts shown
 * and the pixels drawn. A test hands `run` a list of places, functions that each do their work and
 * give the point to tap when their turn comes. The screens of one test share the fixture's `trim`,
 * so a second `run` starts from what the first one left.
 */
#include "devices/gdl90/GDL90TrimScreen.h"

#include "support/RunningProgram.h"

using namespace irr;
using namespace gui;

namespace {

class GDL90TrimScreenTest : public RunningProgram {
protected:
    explicit GDL90TrimScreenTest(core::dimension2du size = {800, 480}) : RunningProgram(size) {}

    /// Runs the screen, whose `Cancel` or `OK` the pilot taps after he has done all else.
    void run(std::vector<Place> steps, const std::wstring& last, GDL90Flavor flavor = GDL90Flavor::Generic) {
        steps.push_back(placeOf(window, last));
        tapPlacesInDialog(window, std::move(steps));
        GDL90TrimScreen(context, flavor, trim).run();
    }

    IGUIElement* findStyle(const char* style) const {
        return window.gui.getRootGUIElement()->getElementFromId(context.skin->getButtonStyle(style), true);
    }
    Place button(const char* style) {
        // Looks the button up when the tap is due, since the list is built before the screen
        // exists. The style has to be on the screen then, as the result of `findStyle` is not
        // tested for null.
        return [this, style] { return std::optional(findStyle(style)->getAbsolutePosition().getCenter()); };
    }
    /// Does something, and taps where that changes nothing.
    static Place then(std::function<void()> action) {
        return [action = std::move(action)] {
            action();
            return std::optional(core::position2di(1, 1));
        };
    }

    static void type(IGUIElement& element, wchar_t character) {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = KEY_KEY_0;
        event.KeyInput.Char = character;
        event.KeyInput.PressedDown = true;
        element.OnEvent(event);
    }

    GDL90Trim trim{.roll = 1.5};
};

class GDL90TrimScreenUpright : public GDL90TrimScreenTest {
protected:
    GDL90TrimScreenUpright() : GDL90TrimScreenTest({480, 800}) {}
};

}  // namespace

TEST_F(GDL90TrimScreenTest, ChangesTheTrimAtOnceAndTakesItBackWhenCancelled) {
    const Place plus = button("roll_leftNormal");
    run({plus, plus, plus, button("pitch_upNormal"), then([this] {
             // Three taps add 1 each to the roll of 1.5, before anything is confirmed.
             EXPECT_EQ(trim.roll, 4.5);
             EXPECT_EQ(trim.pitch, -1);
             EXPECT_TRUE(findText(L"4.5"));
             EXPECT_TRUE(findText(L"-1.0"));
         })},
        L"Cancel");
    EXPECT_EQ(trim.roll, 1.5);
    EXPECT_EQ(trim.pitch, 0);
}

TEST_F(GDL90TrimScreenTest, KeepsWhatWasTypedAndChosen) {
    run({then([this] {
             // Only the pitch can show "0.0" here, as the roll starts at 1.5.
             IGUIElement& pitch = *findText(L"0.0");
             pitch.setText(L"");
             for (const wchar_t character : {L'2', L'.', L'5'}) type(pitch, character);
         }),
         placeOf(window, L"Auto"),
         [this] {  // the list opens upwards, with "MSL" in its middle
             const core::recti box = findText(L"Auto")->getAbsolutePosition();
             // Two box heights above the closed box's centre is the second entry from the bottom,
             // if entries are as tall as the box.
             return std::optional(box.getCenter() - core::position2di(0, 2 * box.getHeight()));
         }},
        L"OK");
    EXPECT_EQ(trim.pitch, 2.5);
    EXPECT_EQ(trim.altitude, GDL90Trim::MSL);

    run({then([this] {
            EXPECT_TRUE(findText(L"2.5"));
            EXPECT_TRUE(findText(L"MSL"));
        })},
        L"OK");
}

TEST_F(GDL90TrimScreenTest, ShowsTheAttitudeThatATapMakesSmaller) {
    const core::position2di middle(600, 234), middleOfSmall(671, 163);
    const auto isAt = [this](core::position2di place) {  // the red cross: there is no sensor
        return window.pixel(place.X, place.Y).getRed() > 200;
    };
    run({}, L"OK");
    EXPECT_TRUE(isAt(middle) && !isAt(middleOfSmall));
    // The pixels are read after the screen has closed, from the last picture it drew; `frame`
    // below then draws without it.
    run({[=] { return std::optional(middle); }}, L"OK");
    EXPECT_TRUE(isAt(middleOfSmall) && !isAt(middle));
    frame();
    EXPECT_FALSE(isAt(middleOfSmall));
}

TEST_F(GDL90TrimScreenUpright, CanBeLeftWhileWarningsComeIn) {
    const auto warn = [this] { panels.setMessage(&panels, std::wstring(60, L'W'), PanelManager::RED, -1); };
    // `OK` is already among the steps, so this last place must not be reached: the tap before it
    // has to close the screen.
    run({then(warn), placeOf(window, L"OK")}, L"nothing, which would end the program");
    EXPECT_TRUE(window.device.run());
}

TEST_F(GDL90TrimScreenTest, OffersTheMakersSensorOnlyToThoseWithoutOne) {
    writeBytes(context.getPath("data/server.ini"), "www = http://localhost\n");
    for (const GDL90Flavor flavor : {GDL90Flavor::Generic, GDL90Flavor::Talos, GDL90Flavor::Levil}) {
        run({then([&] {
                // Generic shows the details and the hint, Talos only the hint, and Levil neither.
                EXPECT_EQ(!findText(L"More Details"), flavor != GDL90Flavor::Generic);
                EXPECT_EQ(!findText(L"Please use the free Talos A-EFIS app for calibration."),
                          flavor != GDL90Flavor::Talos);
            })},
            L"OK", flavor);
    }
}
