/*
 * Holds the wording and icon paths of the sensor profiles as constants, without any logic.
 * addSensorProfiles hands each of them to a profile object, which keeps a reference and makes its
 * strings from it when asked. The constants therefore have to outlive the profiles, which
 * namespace scope ensures.
 */
#pragma once

// What the pilot reads of the sensor profiles, in their order.

struct ProfileText {
    // Some names hold a line break, so whatever shows them has to cope with two lines.
    const wchar_t* name;
    // SensorProfile passes the path to getPicture; for null it skips that call and its icon is
    // null too.
    const char* icon;  // null for the usual one
    // Adjoining literals are joined without anything between them, so each piece has to end with
    // its own space or line break.
    const wchar_t* description;
};

namespace profileTexts {

// Choosing this profile fails with a message unless gyroscope, accelerometer, magnetometer and
// GNSS are all there. The sensors named here should stay in step with handleSensors.
constexpr ProfileText internalSensors{
    L"Tablet/Phone Sensors\n(AHRS)", "media/tabletIcon.png",
    L"Many modern tablets/smartphones are not only equipped with a GNSS/GPS receiver but also with a "
    L"gyroscope, accelerometer and magnetometer. If you have all these sensors our sensor fusion "
    L"algorithms can calculate the full pose (Attitude/Heading/Position) of your aircraft even "
    L"without external sensors.\n"
    L"If you use internal sensors it is very important not to move your device during flight and to "
    L"calibrate your sensors before takeoff.\n"
    L"For more informations please read our manual chapter: \"2.2 How to get an Accurate Attitude\"."};

// Its profile uses the same attitude sensor as the one above, but in the mode INTERNAL_GNSS_ONLY
// and without asking which sensors the device has.
constexpr ProfileText internalGNSS{
    L"Int. GPS/GNSS only\n(no AHRS)", "media/gnssIcon.png",
    L"If you choose to use GNSS/GPS only you can still use all visualizations of \"Aurilon\" but the "
    L"attitude indication will always indicate straight and level. Nevertheless Aurilon is still a "
    L"very useful EFIS application even without attitude indication. Here you can use the "
    L"tablet's/phone's GNSS receiver."};

// Its profile also offers a product page, and it can be chosen only when the search for the device
// succeeds.
constexpr ProfileText nodrix{
    L"Pelmar Radezori Nodrix", "media/nodrixIcon.png",
    L"The Pelmar Radezori Nodrix has the following features:\n"
    L"\n"
    L"- GNSS (GPS,Galileo,GLONASS,BeiDou,QZSS) receiver with WAAS/EGNOS/MSAS/GAGAN\n"
    L"- AHRS (Attitude and Heading Reference System)\n"
    L"- ADS-B reception (traffic and weather)\n"
    L"- ILS reception (Localizer and Glideslope)\n"
    L"\n"
    L"It can be used fully independent of built in avionics and is specifically made for this "
    L"application \"Aurilon\",\n"};

// The profile itself asks for nothing: OneSensorConfig leaves the settings to the setup of the
// sensor's factory.
constexpr ProfileText positionSimulator{
    L"Flight Planning Mode\n(Position Simulation)", "media/posSimIcon.png",
    L"In Flight Planning / Position Simulation Mode you can choose a location (e.g. airport, navaid, "
    L"...).\n"
    L"The position of this location is used for a simulated position.\n"
    L"This can be used to set the home airport as start location for flight planning."};

// Belongs to a GDL90Config with a flavor of its own and the default port, neither of which the
// text mentions.
constexpr ProfileText talos{
    L"TalosAvionics Device", "media/talosIcon.png",
    L"TalosAvionics Devices Features:\n"
    L"\n"
    L"-ADAHRS (Air Data Attitude and Heading Reference System)\n"
    L"-GNSS\n"
    L"-ADS-B dual frequency receiver (Traffic and Weather)\n"
    L"-AoA (Sensorless Angle of Attack with visual indication and aural warning)\n"
    L"-Tethered USB connection to the tablet/smartphone for safer connection and charging\n"
    L"-Internal backup battery (PRO models)\n"
    L"-Fully integrated in \"Aurilon\".\n"};

// The port in this text is the default argument of GDL90Config. A change of one needs a change of
// the other.
constexpr ProfileText gdl90{
    L"Stratux or Compatible GDL90 Device", "media/gdl90Icon.png",
    L"A GDL90 device can provide (depending on your device) position, attitude, heading, weather and "
    L"traffic data. GDL90 is a common protocol which is supported by many devices. For calibration "
    L"procedures please contact the manufacturer of your device. In case de-facto standard compliant "
    L"GDL90 messages are used it is possible to use a GDL90 device together with Aurilon. Port 4000 "
    L"is used by default. For other ports please use the Advanced/Custom Sensor Setup."};

// Also a GDL90Config, but with port 43211 in place of the default. The text doesn't tell the pilot
// so.
constexpr ProfileText levil{
    L"Levil Aviation Device", "media/levilIcon.png",
    L"Levil devices turn Aurilon into the ultimate Glass Cockpit by providing real-time sensor data "
    L"from the pitot-static system, AHRS, WAAS GPS and optional ADS-B traffic information. All flight "
    L"parameters are stored inside the Levil devices for further review."};

// The port is written out once more in GLD90WeatherTraffic, apart from the default of GDL90Config.
// The two kinds of internal sensors are the two entries of the list that this profile shows when
// it is chosen.
constexpr ProfileText gdl90WeatherTraffic{
    L"Tablet/Phone + GDL90 Traffic/Weather", "media/combinationIcon.png",
    L"Many GLD90 device don't provide position or attitude informations. Therefore it is useful to "
    L"combine either the whole internal sensor fusion or the internal GPS/GNSS receiver only with the "
    L"output of a GDL90 device for weather/traffic. If you choose this you get weather and traffic "
    L"information from the GDL90 device (port 4000) while you get position and optional AHRS via your "
    L"tablet/phone sensors."};

// Describes a GDL90Config that differs from the generic one in its flavor and keeps the default
// port.
constexpr ProfileText pilotAware{
    L"PilotAware", "media/pilotAwareIcon.png",
    L"Rosetta is an inexpensive portable, electronic traffic awareness system developed by PilotAware "
    L"that is used to help you \"See\" other aircraft and for you to \"Be Seen\" by PilotAware users "
    L"and OGN-R stations for the purpose of tracking and Search and Rescue. This can be GA aircraft, "
    L"Permit aircraft, Microlights, Hangliders and Paragliders. PilotAware is also available as a "
    L"permanent installation."};

// Shown for a OneSensorConfig, which makes this device the source of all that it can deliver, not
// just of the pose.
constexpr ProfileText flyBox{
    L"Flybox Autopilot + Sensors", "media/flyboxIcon.png",
    L"A Flybox Autopilot can be connected with Aurilon. This makes it possible that your aircraft "
    L"automatically follows the flightplan / procedures set up inside Aurilon. Pose Information "
    L"(Position and Attitude) can also be used from the connected Flybox device."};

// Names a menu path and a chapter of the manual, so it has to follow when either of them is
// renamed or renumbered.
constexpr ProfileText logFile{
    L"Log File", "media/file.png",
    L"A log file is a recording of a previous flight. You can replay a log file such that you can see "
    L"the whole recorded flight again. To replay a log file choose your log file here. To record a "
    L"log file go to Menu->Forwarding and set up forwarding of the current sensor data into a log "
    L"file. Please also read manual chapter \"3.4.2 Forwarding: Logfiles and Multiple Displays\" for "
    L"more information."};

// Names the same two simulators as the list in FlightSimulatorConfig. Another one would have to be
// added in both places.
constexpr ProfileText flightSimulator{
    L"Flight Simulator", "media/gamepadIcon.png",
    L"You can use a flight simulator to use Aurilon at home. Currently XPlane and FlightGear is "
    L"supported. Please also read the manual chapter \"3.4.4 Connect with Flight Simulators\" for "
    L"more detailed information on how to set up the flight simulators."};

// The only profile without an icon of its own. What it sets up is decided in the setup window that
// it opens.
constexpr ProfileText custom{
    L"Custom", nullptr,
    L"Select the \"Custom\" configuration in case you need a more sophisticated sensor configuration, "
    L"e.g. combinations of multiple sensor data sources, etc..)."};

}  // namespace profileTexts
