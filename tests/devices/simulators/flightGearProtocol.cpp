// The protocol file that the pilot gives to FlightGear, against the sensor that reads its datagrams.

#include <map>

#include "devices/SensorBench.h"
#include "devices/measurements.h"
#include "devices/simulators/FlightGearSensor.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/text/XMLParser.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"
#include "support/TemporaryFolder.h"

namespace {

/// Does what FlightGear's generic protocol does in binary mode: each chunk is a property times its factor.
struct GenericOutput : IParsingCallback {
    // The protocol is parsed in the constructor's body, when all members are already initialised.
    // OnCloseTag can therefore use them, and the datagram is complete as soon as the object
    // exists.
    GenericOutput(const std::string& protocol, std::map<std::string, double> values)
        : properties(std::move(values)) {
        XMLParser parser(this);
        for (const char c : protocol) parser.parse(c);
    }

    // Nothing can be taken here, as a tag's text is complete only when the tag closes.
    void OnOpenTag(XMLParser*) override {}
    // Sorts tags by their place. Children close before their parent, so the closing tag of a chunk
    // finds its fields collected and writes them, which keeps the datagram in the order of the
    // protocol file.
    void OnCloseTag(XMLParser* parser) override {
        const XMLTag& tag = *parser->getCurrentDOM();
        // The path runs from the inside out, beginning with the parent. The root has no parent and
        // gets an empty path, which matches neither place.
        const std::string place = tag.parent ? tag.parent->getInheritance() : "";
        if (place == "chunk->output->generic->PropertyList") chunk[tag.name] = tag.text;
        if (place != "output->generic->PropertyList") return;
        // The exchange leaves an empty map behind. Otherwise a chunk without a factor would use
        // that of the chunk before it.
        if (tag.name == "chunk")
            write(std::exchange(chunk, {}));
        else
            settings[tag.name] = tag.text;
    }

    // A chunk without a node or type, or with a property that the test gives no value for, makes
    // at() throw, so it can't pass as a silent zero.
    void write(const std::map<std::string, std::string>& field) {
        const double factor = field.contains("factor") ? std::stod(field.at("factor")) : 1;
        const double value = properties.at(field.at("node")) * factor;
        if (field.at("type") == "double") datagram.big<double>(value);
        // The cast drops the fraction. A type other than these two writes nothing and makes the
        // datagram shorter.
        if (field.at("type") == "int") datagram.big<std::int32_t>(static_cast<std::int32_t>(value));
    }

    const std::map<std::string, double> properties;
    std::map<std::string, std::string> settings, chunk;
    ByteWriter datagram;
};

class FlightGearProtocol : public SensorBench {};

}  // namespace

// Takes the installed protocol file all the way: properties in the simulator's units go in,
// records in the program's units have to come out.
TEST_F(FlightGearProtocol, CarriesEachPropertyToItsRecord) {
    using enum ISensorData::Type;
    // The simulator's accelerations are what the seat does to the pilot: x forward, y right, z down.
    const GenericOutput output(readBytes(AURILON_HOME "/media/doc/aurilon.xml"),
                               {{"/orientation/pitch-deg", 5},
                                {"/orientation/heading-deg", 90},
                                {"/orientation/roll-deg", 15},
                                {"/orientation/pitch-rate-degps", 0},
                                {"/orientation/yaw-rate-degps", 3},
                                {"/orientation/roll-rate-degps", 0},
                                {"/orientation/track-deg", 95},
                                {"/accelerations/pilot/x-accel-fps_sec", 10},
                                {"/accelerations/pilot/y-accel-fps_sec", 5},
                                {"/accelerations/pilot/z-accel-fps_sec", -32.174},
                                {"/velocities/groundspeed-kt", 110},
                                {"/velocities/airspeed-kt", 100},
                                {"/velocities/vertical-speed-fps", 500.0 / 60},
                                {"/position/altitude-ft", 1000},
                                {"/position/latitude-deg", -33.5},
                                {"/position/longitude-deg", 151.25},
                                {"/environment/temperature-degc", 7},
                                {"/environment/pressure-inhg", 28.86},
                                {"/sim/time/utc/hour", 13},
                                {"/sim/time/utc/minute", 14},
                                {"/sim/time/utc/second", 15},
                                {"/sim/time/utc/day", 24},
                                {"/sim/time/utc/month", 12},
                                {"/sim/time/utc/year", 2026}});
    // Comparing the whole map also catches a setting that has been added or left out. The
    // network's byte order is the big-endian one that write uses.
    EXPECT_EQ(output.settings,
              (std::map<std::string, std::string>{
                  {"binary_mode", "true"}, {"binary_footer", "none"}, {"byte_order", "network"}}));
    FlightGearSensor sensor(host, sensors, port, clock);
    ASSERT_TRUE(deliver(sensor, output.datagram.getBytes()));

    // The properties are in degrees, makeAttitude takes radians, with the heading first and the
    // pitch second.
    const Attitude_Data expected =
        makeAttitude(90 / degreesPerRadian, 5 / degreesPerRadian, 15 / degreesPerRadian, 0);
    for (std::size_t i = 0; i < expected.orientation.elements.size(); ++i)
        EXPECT_NEAR(get<Attitude_Data>(sensor, ATTITUDE).orientation.elements[i],
                    expected.orientation.elements[i], 1e-6);
    EXPECT_NEAR(get<Heading_Data>(sensor, HEADING).heading, 90, 1e-6);

    // The record has where a plumb line points: x right, y up, z forward.
    const auto& load = get<Acceleration_Data>(sensor, ACCELERATION);
    // The seat pushes to the right with 5 ft/s², which is 1.524 m/s², so the plumb line swings to
    // the left.
    EXPECT_NEAR(load.X, -1.524, 0.001);
    // An upward push of 32.174 ft/s² is one g, 9.807 m/s², and the line hangs down.
    EXPECT_NEAR(load.Y, -9.807, 0.001);
    // Likewise 10 ft/s² forward are 3.048 m/s² backward.
    EXPECT_NEAR(load.Z, -3.048, 0.001);

    const auto& fix = get<GPS_Data>(sensor, GPS);
    // Degrees and knots are kept as they are, so these values have to arrive exactly.
    EXPECT_EQ(std::tuple(fix.latitude, fix.longitude, fix.groundTrack, fix.groundSpeed),
              std::tuple(-33.5, 151.25, 95, 110));
    // 1000 ft × 0.3048.
    EXPECT_NEAR(fix.altitude, 304.8, 1e-6);
    EXPECT_EQ(std::tuple(fix.hours, fix.minutes, fix.seconds, fix.day, fix.month, fix.year),
              std::tuple(13, 14, 15, 24, 12, 2026));
    EXPECT_EQ(get<AirSpeed_Data>(sensor, AIR_SPEED).airSpeed, 100);
    // 500 feet a minute are 8.333 ft/s, or 2.54 m/s.
    EXPECT_NEAR(get<VerticalSpeed_Data>(sensor, VERTICAL_SPEED).verticalSpeed, 2.54, 1e-6);
    // 28.86 inHg × 33.864 gives 977.3 hPa.
    EXPECT_NEAR(get<Pressure_Data>(sensor, OUTSIDE_PRESSURE).pressure, 977.3, 0.1);
    EXPECT_EQ(get<Temperature_Data>(sensor, OUTSIDE_TEMPERATURE).temperature, 7);
}
