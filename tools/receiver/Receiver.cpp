/*
 * Sends the measurements of a simulated flight as GDL90 messages by UDP to 127.0.0.1. fly() moves
 * four aircraft on by one tick; report() turns their state into reports, encodes these and sends
 * each message in a frame of its own. ticks_ counts the calls of report(), not those of fly(), so
 * flying ahead without reports doesn't shift the rhythm of the messages. That rhythm is right only
 * if the caller pairs one fly() with one report(), twenty times a second.
 */
#include "Receiver.h"

#include <cmath>
#include <ctime>

#include "devices/gdl90/gdl90Frame.h"
#include "foundation/clock.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "routes.h"

namespace {

// In hPa. The METARs below state Q1018 and Q1017, so change them together with this.
constexpr double seaLevelPressure = 1018;
constexpr int weatherIntervalSecs = 30;

/// The full hour some hours from now, in UTC.
std::string formatHour(const char* format, int hoursAhead) {
    // Adding the hours before the split into day and hour carries them over midnight and the end
    // of a month: at 22:40 on the 31st, 3 hours ahead gives day 01, hour 01.
    const auto time = static_cast<std::time_t>(getEpochSecs()) + 3600 * hoursAhead;
    char text[16];
    return {text, std::strftime(text, sizeof text, format, std::gmtime(&time))};
}

}  // namespace

Receiver::Receiver(int port) : Receiver(port, ownRoute, getEpochSecs) {}

Receiver::Receiver(int port, std::vector<RoutePoint> route, std::function<std::int64_t()> clock)
    : socket_(CreateIpv4UDPSocket(false)),
      clock_(std::move(clock)),
      own_(std::move(route)),
      opposite_(oppositeRoute),
      glider_(gliderRoute),
      leader_(ownRoute, 4) {
    SetUDPSocketTarget(socket_.get(), "127.0.0.1", port);
}

void Receiver::send(const std::string& message) {
    const std::string frame = makeGDL90Frame(message);
    hlp_send(socket_.get(), frame.data(), static_cast<int>(frame.size()));
}

void Receiver::fly() {
    for (SampleAircraft* const aircraft : {&own_, &opposite_, &glider_, &leader_})
        aircraft->fly(1.0 / ticksPerSecond);
}

void Receiver::report() {
    const int secondsOfDay = static_cast<int>(clock_() % 86400);
    const FlightReport flight = describe(own_, 0x3D1234, "DESMP");

    send(attitude(measure(own_, flight), flight));
    send(fix(flight, secondsOfDay, getSecs()));
    // Every fourth tick, so five times a second, while attitude and fix go out on all twenty.
    if (ticks_ % (ticksPerSecond / 5) == 0) {
        send(ownReport(flight));
        send(altitudeBySatellite(flight));
    }
    if (ticks_ % ticksPerSecond == 0) {
        send(heartbeat(secondsOfDay));
        send(identification("Sample flight"));
        send(trafficReport(describe(opposite_, 0x3D4321, "DEOPP")));
        send(trafficReport(describe(glider_, 0x3D0815, "D1234")));
        send(trafficReport(describe(leader_, 0x3D5678, "DELDR")));
    }
    // True at ticks 20, 620, 1220 and so on: one second after the first report, then every 30
    // seconds.
    if (ticks_ % (weatherIntervalSecs * ticksPerSecond) == ticksPerSecond) reportWeather();
    ++ticks_;
}

void Receiver::reportWeather() {
    const std::string issued = formatHour("%d%H00Z", 0);
    const auto period = [](int from, int to) { return formatHour("%d%H/", from) + formatHour("%d%H", to); };
    send(uplink({"METAR XSMP " + issued + " 25010KT 9999 FEW045 15/07 Q1018 NOSIG=",
                 "METAR XGRS " + issued + " 23005KT 9999 SCT035 14/08 Q1018=",
                 "METAR XBAY " + issued + " 28018G28KT 6000 -SHRA BKN018 13/11 Q1017="}));
    send(uplink({"TAF XSMP " + issued + " " + period(0, 9) + " 25010KT 9999 FEW045 BECMG " + period(3, 5) +
                     " 28015KT 8000 -RA BKN025=",
                 "TAF XGRS " + issued + " " + period(0, 9) + " 23005KT 9999 SCT035=",
                 "TAF XBAY " + issued + " " + period(0, 9) + " 28018KT 9999 BKN020 TEMPO " + period(0, 4) +
                     " 3000 TSRA BKN010CB="}));
}

// The pressure altitude is what an altimeter set to standard pressure would show. As 1018 hPa is
// above standard, it comes out some 40 m below the true altitude.
FlightReport Receiver::describe(const SampleAircraft& aircraft, std::uint32_t address, const char* callsign) {
    const double altitude = runwayAltitude + aircraft.height;
    const double pressure = calcPressureFromAltitude(altitude, seaLevelPressure);
    return {address,
            callsign,
            locate(aircraft.forward, aircraft.right),
            altitude,
            calcAltitudeFromPressure(pressure, standardPressure),
            aircraft.speed,
            aircraft.climb,
            Angle0to360(runwayHeading + aircraft.heading * degreesPerRadian),
            aircraft.height > 0};
}

// Speed over ground counts as true airspeed, as if there were no wind. It is divided by the true
// airspeed that belongs to an indicated 1, which gives the indicated one.
Attitude Receiver::measure(const SampleAircraft& aircraft, const FlightReport& flight) {
    constexpr double temperature = 15;
    const double pressure = calcPressureFromAltitude(flight.pressureAltitude, standardPressure);
    return {aircraft.bank * degreesPerRadian,
            aircraft.pitch * degreesPerRadian,
            flight.track,
            aircraft.turnRate * degreesPerRadian,
            aircraft.load,
            aircraft.speed / calcTrueAirspeedFromIndicated(1, pressure, temperature)};
}
