// The weather box beside an airport's symbol.

#include "charts/IChart.h"
#include "panels/instruments/Flight.h"
#include "renderers/Easel.h"
#include "renderers/airport/WeatherRenderer.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/GPS_Data.h"
#include "support/chartPackages.h"
#include "weather/FISDataManager.h"
#include "weather/reports/Metar.h"
#include "weather/reports/Taf.h"

using namespace irr;

namespace {

// Puts a chart package with a single airport in place and offers two ways to its weather: through
// the airport's own renderer, or straight through the WeatherRenderer with show().
class WeatherBox : public Easel {
protected:
    // Reports are filed under this number and drawn by it, so both sides must use the same one.
    static constexpr int airportId = 0;

    WeatherBox() {
        airport.isPrivate = true;  // so it has no label of its own
        options.privateAirports = true;
        installChartPackage(home, {airport});
        // Has to come after the installation, for the chart is to find the new package.
        context.chart->reloadPackages();
    }

    template <class Report = Metar>
    void receive(const std::string& groups) {
        // The prefix gives station and time, the 12th at 12:00 UTC. The age check below relies on
        // that hour.
        context.fisDataManager->addReport(airportId, Report(splitReport("XSMP 121200Z " + groups)), 0);
    }
    /// As large as its pictures, with the upper left corner at `corner`.
    void show(const std::string& groups, float rotationDeg = 0) {
        // Reports pile up under one airport and time, and the tests count on the latest being
        // drawn. Clearing removes the ink of the picture before.
        receive(groups);
        clear();
        renderer.renderCurrentWeather(airportId, {corner, corner + 128}, nullptr, rotationDeg);
    }
    bool shows(Point inBox, video::SColor colour) { return isNear(colourAt(corner + inBox), colour); }

    AirportElement airport = airportWith({3000});
    // Half of 128, which centres the box on the middle of the picture.
    const Point corner = middle - 64;
    const ElementPainter painter{context};
    // Declared after the painter, from which it is built.
    WeatherRenderer renderer{painter};
};

TEST_F(WeatherBox, StandsLeftOfAnAirportWithAMetar) {
    const auto drawAirport = [&](bool selected) {
        clear();
        rendererOf(airport).render2D(airport, map, airportId, false, selected);
    };
    receive<Taf>("OVC010");
    drawAirport(false);
    EXPECT_TRUE(labels().empty()) << "a forecast is no observation";
    receive("OVC010");
    drawAirport(true);
    EXPECT_TRUE(labels().empty()) << "selected";

    drawAirport(false);
    // The airport has no label of its own, so this one must be the weather.
    ASSERT_EQ(labels().size(), 1u);
    const RGDContent& box = labels().front();
    const Point centre = map.calcFinalRGDContentRect(box).getCenter();
    EXPECT_LT(centre.X, middle.X);
    EXPECT_NEAR(centre.Y, middle.Y, 1);
    // Drawing the airport only leaves a label behind. Its picture appears when the callback runs.
    EXPECT_FALSE(isInked(centre));
    box.callback->render(box, map, nullptr);
    EXPECT_TRUE(isInked(centre));

    GPS_Data fix;
    // Half past two, two and a half hours after the report.
    fix.setTimeOfDay(14.5 * 3600);
    Flight flight(*context.sensorManager);
    flight.sensor->isUsable = true;  // a receiver
    flight.measure(fix);
    context.fisDataManager->OnSensorUpdate(*context.sensorManager);
    drawAirport(false);
    EXPECT_TRUE(labels().empty()) << "the weather of noon";
}

TEST_F(WeatherBox, ShowsSkyPrecipitationAndWind) {
    constexpr u32 sunYellow = 0xffffd21e, cloudGrey = 0xff55677a, red = 0xffff0000, stormRed = 0xffff5a3c;
    const Point sunRay(22, 52), cloud(70, 60), rainDrop(38, 99);
    show("CAVOK");
    EXPECT_TRUE(shows(sunRay, sunYellow));
    // The point lies below the box, which ends at 128.
    EXPECT_FALSE(isInked(corner + Point(64, 140), 10)) << "no figures";

    // Slashes mean not observed, so wind and temperature are known but no sun may be drawn.
    show("09015KT 9999 // ////// 12/08");
    EXPECT_FALSE(isInked(corner + sunRay)) << "nobody knows the sky";

    // Freezing rain colours the drops red and leaves the cloud grey.
    show("FZRA OVC025");
    EXPECT_FALSE(shows(sunRay, sunYellow));
    EXPECT_TRUE(shows(rainDrop, red));
    EXPECT_TRUE(shows(cloud, cloudGrey)) << "not tinted";

    // The barb points to where the wind comes from, and turns with the map.
    const Point east = middle + Point(90, 0), south = middle + Point(0, 90);
    show("00000KT");
    EXPECT_FALSE(isInked(middle - Point(0, 90), 10));
    // Wind from 90 degrees at 54 knots, one below the speed at which the barb changes colour.
    show("09054KT");
    EXPECT_TRUE(isInked(east, 10));
    EXPECT_FALSE(isNear(colourAt(east), stormRed));
    // A quarter turn of the map moves the barb from east to south.
    show("09055KT", 90);
    EXPECT_FALSE(isInked(east, 10));
    EXPECT_TRUE(isNear(colourAt(south), stormRed));
}

}  // namespace
