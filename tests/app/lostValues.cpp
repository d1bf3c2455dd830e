// A source that no longer sends one of its values takes it away from everybody at once.

#include "devices/flybox/AutopilotRoute.h"
#include "panels/Navigation.h"
#include "procedures/RouteProgram.h"
#include "sensors/core/trafficWarning.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "view3d/FlightData.h"
#include "view3d/FlightReader.h"

namespace {

using enum ISensorData::Type;

// Feeds one sensor and asks the parts that read it which values they still have. The readers are
// members and live through all the losses, so a value has to be taken from them, not just never
// given.
class LostValues : public RouteProgram {
protected:
    /// Ten seconds in which the source sends all but one type of data. Other aircraft are heard less often.
    void fly(ISensorData::Type lost) {
        // Leaves out the records of the lost type, so that its last value grows old while the
        // others stay fresh.
        const auto send = [&](auto record) {
            if (record.getType() != lost) flight.measure(std::move(record));
        };
        // Traffic, localizer and glideslope don't go through the loop below. They are set on the
        // sensor itself, which is told which type to keep quiet about.
        flight.sensor->silent = lost;
        flight.sensor->add(Traffic_Data()).targets[1].icaoAddress = 1;
        flight.sensor->add(LocGs_Data(true)).amplitude90Hz = 1;
        flight.sensor->add(LocGs_Data(false)).amplitude90Hz = 1;
        // At 50 rounds for ten seconds, the 120 for traffic make 24 seconds.
        for (int i = 0; i < (lost == TRAFFIC ? 120 : 50); ++i) {
            send(Position_Data(origin.longitude, origin.latitude, 0));
            send(Altitude_Data(1000, 0));
            send(GroundSpeed_Data(100, 0));
            send(Heading_Data(0, 0));
            send(Attitude_Data());
            send(Pressure_Data(900, false, 0));
        }
        plan.Update(false);
    }

    /// What still goes by a value, a letter each.
    std::string listLive() {
        const SensorManager& sensors = *context.sensorManager;
        const OwnFlight own = sensors.getOwnFlight();
        // Must come before the letters V, G, l and g, which are read from the view it fills.
        FlightReader(context, view_).update();
        std::string live;
        // A lost value leaves a dash, so each letter keeps its place among the 13 and two lists
        // can be compared at a glance.
        const auto add = [&live](char letter, bool isLive) { live += isLive ? letter : '-'; };
        add('B', navigation_.getBearing() && navigation_.getLength());  // bearing and distance
        add('E', navigation_.getETE().has_value());
        // This is a real update of the autopilot, so listing also moves it on by a step.
        add('P', autopilot_.update(*flight.sensor).active);
        add('T', own.position.has_value());  // traffic with a position
        add('H', own.altitude.has_value());  // and its height
        add('O', own.heading.has_value());   // and its direction, like a clock
        add('A', sensors.getIndicatedAltitude().has_value());
        add('V', !view_.isFrozen);
        add('G', view_.groundSpeed.has_value());
        add('L', sensors.getDefaultSensorsWarningLevel() == ISensor::GOOD);  // the warning lamp
        add('X', sensors.getDefaultData<Traffic_Data>(TRAFFIC));             // other aircraft
        add('l', view_.localizer.has_value());
        add('g', view_.glideslope.has_value());
        return live;
    }

private:
    const Navigation navigation_{context};
    AutopilotRoute autopilot_{context};
    FlightData view_;
};

TEST_F(LostValues, LeaveEverybodyAtOnceAndReturn) {
    planFlight(directTo(at(0, 30000)));
    // Matches no type, so `fly()` sends everything.
    constexpr auto nothing = static_cast<ISensorData::Type>(-1);
    flight.load();
    flight.pass(0.1);
    plan.Update(false);
    EXPECT_EQ(listLive(), "-------------") << "nothing was measured yet";
    // Without the position, for example, bearing, time, autopilot and traffic go, the view freezes
    // and the warning lamp is no longer good: "----HOA-G-Xlg". V and L go together in all rows. H
    // goes with the outside pressure, not with the altitude, which takes A.
    for (const auto& [lost, live] : {std::pair(POSITION, "----HOA-G-Xlg"),
                                     {ALTITUDE, "BE-THO--G-Xlg"},
                                     {GROUND_SPEED, "B-PTHOAV-LXlg"},
                                     {HEADING, "BE-TH-A-G-Xlg"},
                                     {ATTITUDE, "BEPTHOA-G-Xlg"},
                                     {OUTSIDE_PRESSURE, "BEPT-OAVGLXlg"},
                                     {TRAFFIC, "BEPTHOAVGL-lg"},
                                     {LOCALIZER, "BEPTHOAVGLX-g"},
                                     {GLIDESLOPE, "BEPTHOAVGLXl-"}}) {
        // Brings back what the row before took away, so each loss starts from a full list and the
        // return is checked as well.
        fly(nothing);
        EXPECT_EQ(listLive(), "BEPTHOAVGLXlg") << "before the loss of " << lost;
        fly(lost);
        EXPECT_EQ(listLive(), live) << lost;
    }
}

}  // namespace
