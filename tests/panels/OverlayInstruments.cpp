/*
 * Checks where the attitude indicator and the compass are drawn over the panels and in the manual,
 * and how taps switch both between large and small. A place is recognised by a few pixels in the
 * colours of the current skin, so the same checks work in each colour mode. The tests turn the
 * overlays on, tap, and compare all known places after a fresh frame.
 */
#include "panels/OverlayInstruments.h"

#include "panels/TestPanels.h"

using namespace irr;

class Overlays : public TestPanels {
protected:
    Overlays() {
        addPanel("map", 0, "0 0 1 1");
        load();
    }

    void turnOn() {
        panels.setAttitudeIndicatorOverlay(true, &attitude);
        panels.setCompassOverlay(true, &compass);
    }

    /// Whether an instrument's case lies exactly there.
    bool isAt(const core::recti& place) {
        const core::position2di first = place.UpperLeftCorner, last = place.LowerRightCorner;
        const auto has = [this](s32 x, s32 y, gui::EGUI_DEFAULT_COLOR color) {
            return isNear(window.pixel(x, y), context.skin->getColor(color));
        };
        // Two opposite corners of the border and two points just inside the other corners: a case
        // that is moved or of another size misses at least one.
        return has(first.X, last.Y - 1, gui::EGDC_BUTTON_TEXT) &&
               has(last.X - 1, first.Y, gui::EGDC_BUTTON_TEXT) &&
               has(first.X + 2, first.Y + 2, gui::EGDC_3D_HIGH_LIGHT) &&
               has(last.X - 3, last.Y - 3, gui::EGDC_3D_HIGH_LIGHT);
    }
    /// Whether both lie there and nowhere else.
    bool areAt(const core::recti& attitudePlace, const core::recti& compassPlace) {
        frame();
        // An empty place equals none of these, so passing one means that this instrument must not
        // be seen.
        for (const core::recti& place : {attitude, compass, smallAttitude, smallCompass, manualAttitude,
                                         manualCompass, smallManualAttitude, smallManualCompass})
            if (isAt(place) != (place == attitudePlace || place == compassPlace)) return false;
        return true;
    }
    bool areHidden() { return areAt({}, {}); }

    const core::recti attitude{300, 100, 400, 200}, compass{100, 100, 200, 200};
    const core::recti manualAttitude{652, 46, 785, 179}, manualCompass{519, 46, 652, 179};
    // Both shrink to half as one picture, towards a corner of the area they share, here (400,
    // 100). The compass thus begins at 400 - (400 - 100) / 2 = 250, outside its own large place.
    const core::recti smallAttitude{350, 100, 400, 150}, smallCompass{250, 100, 300, 150};
    const core::recti smallManualAttitude{719, 46, 785, 112}, smallManualCompass{652, 46, 719, 112};
};

TEST_F(Overlays, GetSmallWithinTheirPlaceAndLargeAgainAtATap) {
    turnOn();
    ASSERT_TRUE(areAt(attitude, compass));
    takeNotes();
    tap({300, 200});
    EXPECT_TRUE(areAt(smallAttitude, smallCompass));
    // The same point, on the edge of the large attitude indicator, is outside the small ones, so
    // this tap changes nothing. The next one hits the small compass and enlarges both.
    tap({300, 200});
    EXPECT_TRUE(areAt(smallAttitude, smallCompass));
    tap({250, 149});
    EXPECT_TRUE(areAt(attitude, compass));

    const core::recti lowAttitude{600, 300, 700, 400}, lowCompass{500, 300, 600, 400};
    panels.setAttitudeIndicatorOverlay(true, &lowAttitude);
    panels.setCompassOverlay(true, &lowCompass);
    // The shared area ends at (700, 400), so this time they shrink towards the lower right.
    tap(lowAttitude.getCenter());
    frame();
    EXPECT_TRUE(isAt({650, 350, 700, 400}) && isAt({600, 350, 650, 400}))
        << "in the corner nearer to the edge";
    tap({650, 350});
    turnOn();

    // A finger that has left them meanwhile, or comes from elsewhere, means something else.
    press({350, 150});
    move({250, 150});
    lift({350, 150});
    press({250, 150});
    lift({350, 150});
    EXPECT_TRUE(areAt(attitude, compass));

    panels.setCompassOverlay(false, nullptr);
    EXPECT_TRUE(areAt(attitude, {}));
    // Where the compass was; a hidden instrument must not take the tap.
    tap({150, 150});
    EXPECT_TRUE(areAt(attitude, {}));
    panels.setAttitudeIndicatorOverlay(false, nullptr);
    EXPECT_TRUE(areHidden());
    // Without a place it comes back where it was last.
    panels.setAttitudeIndicatorOverlay(true, nullptr);
    EXPECT_TRUE(areAt(attitude, {}));
}

TEST_F(Overlays, StayInViewInTheManual) {
    // Nobody has turned the overlays on: the manual brings them along by itself and takes them
    // away when it closes.
    panels.setManualVisible();
    EXPECT_TRUE(areAt(manualAttitude, manualCompass));
    tap(manualCompass.getCenter());
    EXPECT_TRUE(areAt(smallManualAttitude, smallManualCompass));
    tap(smallManualCompass.getCenter());
    tapText(L"Ok");
    EXPECT_TRUE(areHidden());
}

TEST_F(Overlays, AreNotThereWhenADialogWaitsForTheManual) {
    // Taps where the attitude indicator would be, then Ok to let the dialog end. The tap must not
    // have made them small either, as the manual opened afterwards shows.
    tapPlacesInDialog(window,
                      {[this] { return std::optional(manualAttitude.getCenter()); }, placeOf(window, L"Ok")});
    context.showHelpPage("index.hti");
    EXPECT_FALSE(isAt(manualAttitude) || isAt(smallManualAttitude));  // on the last frame of the manual
    panels.setManualVisible();
    EXPECT_TRUE(areAt(manualAttitude, manualCompass));
}

TEST_F(Overlays, OutliveTheLayout) {
    turnOn();
    layout.set("", "skinMode", "Light");
    context.reloadAllSettings(layout, false);
    EXPECT_TRUE(areAt(attitude, compass));
    // Unlike a reload, this leaves nothing to show them on.
    panels.unload();
    EXPECT_TRUE(areHidden());
}

TEST_F(Overlays, AreOffOnAnotherScreen) {
    turnOn();
    // Makes them small first, so neither size may be left after the turn.
    tap(attitude.getCenter());
    window.resize({480, 800});
    while (context.yieldAndUpdate() != 1) {
    }
    frame();
    EXPECT_FALSE(isAt(attitude) || isAt(smallAttitude));
    panels.setManualVisible();
    frame();
    // Large again, and a sixth of the screen's width: 80 of 480, as it was 133 of 800.
    EXPECT_TRUE(isAt({385, 46, 465, 126}));
    EXPECT_TRUE(isAt({305, 46, 385, 126}));
}
