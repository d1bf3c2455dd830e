/*
 * Holds the five instruments to the rules they share: signs for bad data, the same picture when
 * partly off the screen, names and settings for the layout, and ground and outline. Most tests
 * walk through makeFactories(), create an instrument and compare pixels of the drawn dial. The
 * measurements come from the one flight of the fixture, so its age and warnings act on whichever
 * instrument is drawn next.
 */
#include "panels/instruments/RoundInstrument.h"

#include "panels/instruments/Altimeter.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/InstrumentWindow.h"
#include "panels/instruments/SpeedIndicator.h"
#include "panels/instruments/VerticalSpeedIndicator.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

using namespace irr;

class Instruments : public InstrumentWindow {
protected:
    // One record for each of the instruments. A call to flight.measure() advances the clock by
    // only 0.04 seconds, so the first record is still fresh after the last.
    void measure() {
        flight.measure(Attitude_Data());
        flight.measure(Altitude_Data(1000, 0));
        flight.measure(Heading_Data(0, 0));
        flight.measure(VerticalSpeed_Data(0, 0));
        flight.measure(AirSpeed_Data(130, 0));
    }

    // The order matters: AreKnownToTheLayout pairs it with its list of names and expects the last
    // factory alone to have a form.
    std::vector<std::unique_ptr<IPanelFactory>> makeFactories() {
        std::vector<std::unique_ptr<IPanelFactory>> factories;
        factories.push_back(std::make_unique<AttitudeIndicatorFactory>(context));
        factories.push_back(std::make_unique<AltimeterFactory>(context, nullptr));
        factories.push_back(std::make_unique<CompassFactory>(context, [] { return std::nullopt; }));
        factories.push_back(std::make_unique<VerticalSpeedIndicatorFactory>(context));
        factories.push_back(std::make_unique<SpeedIndicatorFactory>(context));
        return factories;
    }
};

TEST_F(Instruments, TellGoodFromBadDataAtAGlance) {
    const auto isAll = [this](video::SColor color, double radii, std::initializer_list<double> degrees) {
        return std::ranges::all_of(degrees, [&](double angle) { return isNear(at(radii, angle), color); });
    };
    // The arms of the cross are looked for on the diagonals. The ring lies at 1.09 radii, outside
    // the dial but within the instrument, whose edge is at 610 / 512 = 1.19.
    const auto hasRedCross = [&] { return isAll(0xFFFF1E1E, 0.4, {45, 135, 225, 315}); };
    const auto hasYellowRing = [&] { return isAll(0xFFFFE11F, 1.09, {0, 45, 200}); };
    for (const auto& factory : makeFactories()) {
        const auto instrument = factory->Create();
        SCOPED_TRACE(instrument->getName());
        const auto expectLook = [&](bool cross, bool ring) {
            draw(*instrument, dial);
            EXPECT_EQ(hasRedCross(), cross);
            EXPECT_EQ(hasYellowRing(), ring);
        };
        // A new sensor has neither the measurements nor the warnings of the previous round, so the
        // instrument starts without data.
        flight.load();
        expectLook(true, false);
        measure();
        expectLook(false, false);
        // The loop doesn't know which type the instrument reads, so it puts all of them in doubt.
        for (int type = 0; type < ISensorData::typeCount; ++type)
            flight.sensor->warnings[ISensorData::Type(type)] = ISensor::MAYBE_WRONG;
        expectLook(false, true);
        // Ten seconds without a measurement make the data too old. The cross then takes the place
        // of the ring, though the warnings are still set.
        flight.pass(10);
        expectLook(true, false);
    }
}

TEST_F(Instruments, LookTheSameBeyondTheEdgeOfTheScreen) {
    measure();
    for (const auto& factory : makeFactories()) {
        const auto instrument = factory->Create();
        const auto getPixels = [&](s32 x) {
            // Only the left edge moves; the size stays, so the same column means the same spot of
            // the instrument in both pictures.
            draw(*instrument, dial + core::position2di(x - dial.UpperLeftCorner.X, 0));
            std::vector<video::SColor> pixels;
            // Columns start at 120 because the cut instrument begins at -110: its first compared
            // pixel is at 10, on the screen.
            for (s32 y = dial.UpperLeftCorner.Y; y < dial.LowerRightCorner.Y; y += 7)
                for (s32 column = 120; column < size; column += 7)
                    pixels.push_back(window.pixel(x + column, y));
            return pixels;
        };
        const auto whole = getPixels(200), cut = getPixels(-110);
        int different = 0;
        // A difference of up to 8 in brightness is let through, so slightly different smoothing
        // doesn't fail the test.
        for (std::size_t i = 0; i < whole.size(); ++i)
            different += std::abs(s32(whole[i].getAverage()) - s32(cut[i].getAverage())) > 8;
        EXPECT_EQ(different, 0) << instrument->getName();
    }
}

TEST_F(Instruments, AreKnownToTheLayout) {
    const char* const names[] = {"AttitudeIndicator", "Altimeter", "Compass", "VerticalSpeedIndicator",
                                 "Ground/AirSpeedIndicator"};
    const auto factories = makeFactories();
    for (std::size_t i = 0; i < factories.size(); ++i) {
        SCOPED_TRACE(names[i]);
        EXPECT_EQ(factories[i]->getName(), names[i]);
        EXPECT_EQ(factories[i]->Create()->getFactory(), factories[i].get());

        engine::beginFrame(window.driver, 0xFF00FF00);
        // The preview is 400 wide and 200 high, so the instrument becomes a square in the middle,
        // from 200 to 400. Column 190 must keep the ground of the frame and 210 must not.
        factories[i]->renderPreview({100, 0, 500, 200});
        window.driver.endScene();
        EXPECT_TRUE(isNear(window.pixel(190, 100), 0xFF00FF00));
        EXPECT_FALSE(isNear(window.pixel(210, 100), 0xFF00FF00));

        const bool hasForm = i == factories.size() - 1;
        EXPECT_EQ(factories[i]->hasSettings(), hasForm);
        if (hasForm) continue;
        IniFile ini;
        // Without a form setup() succeeds at once and writes one sensor, with -1 as its number.
        EXPECT_TRUE(factories[i]->setup(ini, "P1"));
        EXPECT_EQ(ini.get("P1", "SensorCount"), "1");
        EXPECT_EQ(ini.get("P1", "Sensor0"), "-1");
    }
}

TEST_F(Instruments, MayHaveAGroundAndAnOutline) {
    const video::SColor ground(0xFF102030), outline(0xFFFFFFFF);
    // Both pixels lie in the corner beside the round dial: one on the left edge, the other 5
    // pixels further in, where an outline must not reach.
    const auto expectCorner = [this](IPanel& panel, video::SColor edge, video::SColor inside) {
        draw(panel, dial);
        EXPECT_TRUE(isNear(window.pixel(dial.UpperLeftCorner.X, dial.UpperLeftCorner.Y + 5), edge));
        EXPECT_TRUE(isNear(window.pixel(dial.UpperLeftCorner.X + 5, dial.UpperLeftCorner.Y + 5), inside));
    };
    AttitudeIndicator attitude(context);
    expectCorner(attitude, context.skin->getBackgroundColor(), context.skin->getBackgroundColor());
    attitude.setStyle(ground, &outline);
    expectCorner(attitude, outline, ground);
    attitude.setStyle(ground, nullptr);
    expectCorner(attitude, ground, ground);

    Compass compass(context, [] { return std::nullopt; });
    // Unlike the attitude indicator, the compass leaves its corners as they were, here in the
    // green with which draw() begins. It fills them only while it has an outline; a null outline
    // takes the ground away too.
    expectCorner(compass, 0xFF00FF00, 0xFF00FF00);
    compass.setStyle(ground, &outline);
    expectCorner(compass, outline, ground);
    compass.setStyle(ground, nullptr);
    expectCorner(compass, 0xFF00FF00, 0xFF00FF00);
}
