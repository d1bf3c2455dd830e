/*
 * Checks which measurement the compass takes as heading, and where its two markers appear. The
 * window tests find a marker by its colour after drawing, so they see the effect of taps, headings
 * and the course on the picture itself.
 */
#include "panels/instruments/Compass.h"

#include "panels/instruments/InstrumentWindow.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Heading_Data.h"

using namespace irr;

TEST(CompassHeading, IsTheTrackOfASourceWithoutHeadings) {
    const units::UnitConverter unitConverter(true);
    Flight flight(unitConverter);
    EXPECT_EQ(Compass::getHeading(flight.sensors).trust, Trust::None);
    GPS_Data gps;
    gps.groundTrack = 45;
    flight.measure(gps);
    EXPECT_EQ(Compass::getHeading(flight.sensors).trust, Trust::None) << "the receiver knows no track";
    gps.trackAvailable = true;
    flight.measure(gps);
    EXPECT_EQ(Compass::getHeading(flight.sensors).trust, Trust::Good);
    EXPECT_EQ(Compass::getHeading(flight.sensors).degrees, 45);
    // A heading goes before the track, even though the track is still good.
    flight.measure(Heading_Data(90, 0));
    EXPECT_EQ(Compass::getHeading(flight.sensors).degrees, 90);
}

class CompassWindow : public InstrumentWindow {
protected:
    const video::SColor orange{255, 255, 134, 0}, magenta{255, 255, 80, 255};
    /// Where on the dial a marker is: degrees clockwise from the top, -1 when there is none.
    int find(video::SColor color) {
        // Drawing first makes the result show the latest state. Two hits 3 degrees apart keep a
        // stray pixel from counting, and the first hit is an edge of the marker, not its middle;
        // hence the tolerance of 8 in the tests.
        draw(compass, dial);
        for (int degrees = 0; degrees < 360; ++degrees)
            if (isNear(at(0.86, degrees), color) && isNear(at(0.86, degrees + 3), color)) return degrees;
        return -1;
    }

    // The compass asks for the course through its callback, so a test can change it between two
    // drawings.
    std::optional<double> course;
    Compass compass{context, [this] { return course; }};
};

// The marker moves on release or on a drag with the left button held, not on the press, and not
// for a release outside the dial. It then belongs to the rose: set at 90 under heading 0, it
// appears at 90 - 30 = 60 under heading 30.
TEST_F(CompassWindow, KeepsTheMarkerOnItsPlaceOfTheRose) {
    flight.measure(Heading_Data(0, 0));
    EXPECT_NEAR(find(orange), 0, 8);
    const core::position2di middle = dial.getCenter();
    EXPECT_FALSE(compass.processEvent(mouse(EMIE_LMOUSE_PRESSED_DOWN, middle.X + 90, middle.Y)));
    EXPECT_NEAR(find(orange), 0, 8);
    EXPECT_TRUE(compass.processEvent(mouse(EMIE_LMOUSE_LEFT_UP, dial.LowerRightCorner.X + 1, middle.Y)));
    EXPECT_FALSE(compass.processEvent(mouse(EMIE_LMOUSE_LEFT_UP, middle.X + 90, middle.Y)));
    EXPECT_NEAR(find(orange), 90, 8);
    flight.measure(Heading_Data(30, 0));
    EXPECT_NEAR(find(orange), 60, 8);

    EXPECT_FALSE(compass.processEvent(mouse(EMIE_MOUSE_MOVED, middle.X, middle.Y + 50, EMBSM_LEFT)));
    EXPECT_NEAR(find(orange), 180, 8);
    EXPECT_TRUE(compass.processEvent(mouse(EMIE_MOUSE_MOVED, middle.X, middle.Y - 50)));
    EXPECT_NEAR(find(orange), 180, 8);
}

TEST_F(CompassWindow, PointsToTheCourse) {
    flight.measure(Heading_Data(100, 0));
    EXPECT_EQ(find(magenta), -1);
    course = 140;
    // The course is shown relative to the heading: 140 - 100 = 40.
    EXPECT_NEAR(find(magenta), 40, 8);
}
