// The sources and forwarders as the pilot meets them in the program.

#include "aircraft/AircraftManager.h"
#include "charts/IChart.h"
#include "charts/elements/WaypointElement.h"
#include "devices/flybox/AutopilotRoute.h"
#include "devices/flybox/FlyBoxSensorFactory.h"
#include "devices/forwarding/UDPSensorFactory.h"
#include "devices/logs/LogFileForwarderFactory.h"
#include "foundation/clock.h"
#include "foundation/geo/aviation.h"
#include "foundation/text/utf8.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/Flight.h"
#include "panels/instruments/GMeter.h"
#include "procedures/ProcedureManager.h"
#include "procedures/flyDirectTo.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "sensors/records/Temperature_Data.h"
#include "support/RunningProgram.h"
#include "support/chartPackages.h"
#include "support/reading.h"

using namespace irr;
using enum ISensorData::Type;

// Runs the whole program and taps through its menus. A Place is asked again and again until it
// gives a point to tap, and an empty answer means not yet. The helpers use this to do something
// first, such as scrolling or entering text.
class UsingSources : public RunningProgram {
protected:
    /// A profile at the end of the list, once that is scrolled there.
    Place lateProfile(const std::wstring& name) {
        // The counter lives in the closure and grows with each call. The first two calls only
        // scroll, so that the list can move its elements before the third one looks for the place.
        return [this, name, frames = 0]() mutable -> std::optional<core::position2di> {
            // The list is some ancestor of the text, so the whole chain of parents is searched for
            // elements that can scroll.
            for (gui::IGUIElement* element = findText(name); element; element = element->getParent())
                if (auto* list = dynamic_cast<AggregateGUIElement*>(element))
                    list->setScrollPosition(1, true);
            return ++frames < 3 ? std::nullopt : placeOf(window, name)();
        };
    }

    void installWaypoint() {
        WaypointElement waypoint;
        waypoint.identifier = "NORTH";
        // The longitude comes first: 10° west, 51° north.
        waypoint.position = {-10, 51};
        installChartPackage(home, {waypoint});
        // The chart is already running and has to be told of the new package.
        context.chart->reloadPackages();
    }

    /// Replaces what an edit box shows on the way to the next tap.
    Place enter(const std::wstring& shown, const std::wstring& text, Place next) {
        // The text is entered once, and from the next call on the following place has its turn.
        // Nested calls fill several boxes one after the other.
        return [this, shown, text, next, isEntered = false]() mutable -> std::optional<core::position2di> {
            if (isEntered) return next();
            if (gui::IGUIElement* const box = findText(shown)) {
                box->setText(text.c_str());
                // setText sends no event by itself, so the one that typing would cause is sent by
                // hand.
                SEvent changed = engine::zeroEvent(EET_GUI_EVENT);
                changed.GUIEvent = {box, nullptr, gui::EGET_EDITBOX_CHANGED};
                context.eventReceiver->OnEvent(changed);
                isEntered = true;
            }
            return {};
        };
    }
    /// Once the keyboard is out of the way.
    Place button(const std::wstring& caption) {
        // Takes the focus from an edit box and gives no place in that call, so that the tap waits
        // until the next one.
        return [this, caption]() -> std::optional<core::position2di> {
            const gui::IGUIElement* const focus = window.gui.getFocus();
            if (!focus || focus->getType() != gui::EGUIET_EDIT_BOX) return placeOf(window, caption)();
            window.gui.setFocus(nullptr);
            return {};
        };
    }

    void openForwarding() {
        tapText(L"Setup");
        tapText(L"Forwarding");
    }
    // Updates first, as the compass reads what the manager holds.
    double getHeading() {
        sensors.Update();
        return Compass::getHeading(sensors).degrees;
    }

    SensorManager& sensors = *context.sensorManager;
};

TEST_F(UsingSources, HaveTheirPlacesInTheSettings) {
    const std::pair<int, const char*> places[] = {{1, "LogFile"},
                                                  {2, "UDP (forwarded data)"},
                                                  {3, "Flybox Autopilot + Sensors"},
                                                  {4, "FlightGear Flight Simulator"},
                                                  {5, "XPlane Flight Simulator"},
                                                  {7, "Position Simulation"}};
    for (const auto& [place, name] : places)
        EXPECT_EQ(sensors.getSensorFactories().at(place)->getName(), name);
    // The settings store a forwarder's factory by its number, so one that moves would be mistaken
    // for another when an older file is read.
    EXPECT_EQ(sensors.getForwarderFactory(0).getName(), "LogFile");
    EXPECT_EQ(sensors.getForwarderFactory(1).getName(), "UDP");
}

TEST_F(UsingSources, AFlightIsRecordedAndPlayedFromTheMenu) {
    Flight flight(sensors);
    flight.sensor->onUpdate = [] { return true; };
    // This heading comes before there is a recorder. Still the playback has to begin with it, so
    // the recorder must also store what it finds at its start.
    flight.measure(Heading_Data(10, 0));
    openForwarding();
    const std::wstring hint =
        L"Nothing is forwarded yet. Tap one of the Add buttons to record your flight or to send it to other "
        L"devices.";
    EXPECT_TRUE(findText(hint));
    // The taps within a dialog are arranged before the tap that opens it. The empty name must
    // leave the dialog open, or there would be no Cancel left to tap.
    tapPlacesInDialog(window, {enter(L"Logfile", L"", button(L"Ok")), placeOf(window, L"Cancel")});
    tapText(L"Add LogFile");
    EXPECT_EQ(sensors.getSensorForwarderCount(), 0U) << "a file needs a name";

    // The name must not lead out of the folder. Two dots, slash, ä and space become six
    // underscores, as ä has two bytes in UTF-8, and only the 1 is kept.
    tapPlacesInDialog(window, {enter(L"Logfile", L"../ä 1", button(L"Ok"))});
    tapText(L"Add LogFile");
    for (const double heading : {20, 30}) {
        delay(25);  // more than the recorder's period
        flight.measure(Heading_Data(heading, 0));
    }
    EXPECT_FALSE(findText(hint));
    // The heading of 40 that follows must not get into the file, which is why the playback ends at
    // 30.
    tapText(L"Pause all");
    delay(25);
    flight.measure(Heading_Data(40, 0));
    tapText(L"Remove");
    tap(window.gui.getFocus());  // the question's yes
    EXPECT_EQ(sensors.getSensorForwarderCount(), 0U);

    sensors.setPlaybackState(SensorManager::AT_START);  // as the last recording was left
    sensors.setPlaybackSpeed(4);
    tapPlacesInDialog(window, {lateProfile(L"Log File"), placeOf(window, L"Ok")});
    type(KEY_F7);
    // Neither the fourfold speed nor the state from before may carry over to the newly chosen
    // file.
    EXPECT_EQ(sensors.getPlaybackRate(), 1);
    sensors.setPlaybackState(SensorManager::AT_START);
    EXPECT_EQ(sensors.getSensorInterface(1).getName(), "LogFile: " + context.getPath("Logs/______1.dat"));
    EXPECT_EQ(getHeading(), 10);
    EXPECT_EQ(Compass::getHeading(sensors).trust, Trust::Doubtful)
        << "it is shown although it counts as wrong";
    tapText(L"Ok");  // that this isn't the actual situation

    tapText(L"Playback");
    // The slider ends just to the left of this caption, so half the caption's height further left
    // is still on it.
    const core::recti loop = findText(L"Loop")->getAbsolutePosition();
    tap({loop.UpperLeftCorner.X - loop.getHeight() / 2, loop.getCenter().Y});  // the slider's end
    EXPECT_EQ(sensors.getPrimarySeekableSensor()->getPlayPosition(), 1);
    EXPECT_EQ(getHeading(), 30);
    // Stop also goes back to the start, where the heading is 10.
    tapText(L"Stop");
    EXPECT_EQ(getHeading(), 10);
    // The first tap raises the speed from 1 to 2. The second one switches the loop off, as
    // otherwise the playback would start again instead of staying at its end.
    for (const wchar_t* caption : {L"+", L"Loop", L"Play"}) tapText(caption);
    EXPECT_EQ(sensors.getPlaybackSpeed(), 2);
    EXPECT_FALSE(sensors.getPlaybackLoop());
    // The manager has to be updated in each round, since nothing else moves the playback on.
    EXPECT_TRUE(waitUntil(
        [this] { return sensors.Update(), sensors.getPrimarySeekableSensor()->getPlayPosition() == 1; }));

    // Without its source the playback has nothing to control, so its buttons have to go too.
    sensors.unload();
    frame();
    type(KEY_ESCAPE);
    EXPECT_FALSE(findText(L"Play"));
}

TEST_F(UsingSources, NoRecordingIsLostToTheNextOne) {
    const std::string first = context.getPath("Logs/Logfile.dat");
    const auto record = [this](std::vector<Place> places) {
        tapPlacesInDialog(window, std::move(places));
        tapText(L"Add LogFile");
    };
    const std::wstring question = L"Logfile.dat holds another recording. Replace it?";
    // Waits for the message before it taps. The frontmost button is needed because the dialog
    // behind the message can have one with the same caption.
    const auto answer = [this](const std::wstring& text, const std::wstring& caption) -> Place {
        return [this, text, caption] {
            return findText(text) ? frontmostPlaceOf(window, caption)() : std::nullopt;
        };
    };
    openForwarding();
    // Takes the name that the dialog suggests, which makes the first recording.
    record({button(L"Ok")});
    // The next suggestion avoids the name in use. Typing that name nevertheless is refused, and no
    // second forwarder may come of it.
    record({enter(L"Logfile-2", L"Logfile", button(L"Ok")),
            answer(L"Logfile.dat is being recorded.\nPlease enter another name.", L"OK"), button(L"Cancel")});
    EXPECT_EQ(sensors.getSensorForwarderCount(), 1U);
    record({button(L"Ok")});
    EXPECT_EQ(sensors.getSensorForwarder(1).getName(),
              "LogFileForwarder: " + context.getPath("Logs/Logfile-2.dat"));

    while (sensors.getSensorForwarderCount() > 0) sensors.deleteSensorForwarder(0);
    // The recordings have to be finished before the test writes its own bytes to the file, or a
    // late write could change them.
    LogFileForwarderFactory::finishRecordings(sensors);
    writeBytes(first, "a flight");
    // Cancel in the question returns to the dialog, which needs a Cancel of its own, and the file
    // stays as it was.
    record({enter(L"Logfile-3", L"Logfile", button(L"Ok")), answer(question, L"Cancel"), button(L"Cancel")});
    EXPECT_EQ(readBytes(first), "a flight");
    record({enter(L"Logfile-3", L"Logfile", button(L"Ok")), answer(question, L"Replace")});
    // The file changes only when the new recorder writes to it, which can take a moment.
    EXPECT_TRUE(waitUntil([&first] { return readBytes(first) != "a flight"; }));
}

TEST_F(UsingSources, TheForwardingListTellsWhatHasStopped) {
    // Without the folder the file can't be made, so the forwarder is bound to fail.
    std::filesystem::remove_all(context.getPath("Logs/"));
    openForwarding();
    tapPlacesInDialog(window, {button(L"Ok")});
    tapText(L"Add LogFile");
    // The failure doesn't show at once, so the test waits for it.
    EXPECT_TRUE(waitUntil([this] { return sensors.getSensorForwarder(0).fail(); }));
    // Resuming doesn't revive a forwarder that has failed, and the list has to go on saying so.
    tapText(L"Resume all");
    const auto* const list = findVisible<gui::IGUIListBox>(*window.gui.getRootGUIElement()).at(0);
    EXPECT_TRUE(std::wstring(list->getListItem(0)).ends_with(L"Logfile.dat (stopped)"));
}

TEST_F(UsingSources, ForwardingOverUDPIsStoredAndReachesASensor) {
    std::string port;
    // Port 0 lets the system choose a free one. The socket is closed at the end of this statement,
    // which frees the port for the receiver below.
    if (IPv4UDPSocket socket; socket.bind(0, false)) port = std::to_string(getPort(socket));
    Flight flight(sensors);
    openForwarding();
    // What the box holds when somebody types an address behind the broadcast address without
    // deleting it.
    const std::wstring typedBehind = L"255.255.255.255127.0.0.1";
    // Both mistakes have to bring a message and leave the dialog open, since each following step
    // corrects the value that was refused.
    tapPlacesInDialog(
        window,
        {enter(L"1991", L"70000", button(L"Ok")),
         after([this] { EXPECT_TRUE(findText(L"There is no UDP port 70000. The highest one is 65535.")); },
               button(L"OK")),
         enter(L"70000", convertUtf8ToWString(port), button(L"Use broadcast address")),
         enter(L"255.255.255.255", typedBehind, button(L"Ok")),
         after(
             [&, this] {
                 EXPECT_TRUE(
                     findText(L"\"" + typedBehind + L"\" is no IPv4 address. One looks like 192.168.1.20."));
             },
             button(L"OK")),
         enter(typedBehind, L"127.0.0.1", button(L"Ok"))});
    tapText(L"Add UDP");
    // The settings are read from the disk while the program still runs, so they must have been
    // stored at once.
    const IniFile stored(home.path("data/config.ini"));
    EXPECT_EQ(stored.getSection("F0"), (IniFile::Section{{"ForwarderFactory", "1"},
                                                         {"ForwarderFactoryName", "UDP"},
                                                         {"Ipv6", "0"},
                                                         {"Broadcast", "0"},
                                                         {"TargetAddress", "127.0.0.1"},
                                                         {"TargetPort", port}}));

    // The place that the first test gives to \"UDP (forwarded data)\".
    ISensorFactory& receivers = *sensors.getSensorFactories()[2];
    IniFile settings;
    tapPlacesInDialog(window, {enter(L"1991", convertUtf8ToWString(port), button(L"Ok"))});
    ASSERT_TRUE(receivers.setup(settings, "S1"));
    RecordingHost otherHost;
    // A second manager with its own factory plays the other device. It knows nothing but the
    // settings that the dialog has written.
    SensorManager otherSensors(otherHost, *context.unitConverter);
    addSensorDataFactories(otherSensors);
    UDPSensorFactory otherDisplay(otherHost, otherSensors);
    otherDisplay.loadSetupFromIni(settings, "S1");
    const std::unique_ptr<ISensor> receiver = otherDisplay.Create();
    flight.sensor->onUpdate = [] { return true; };
    // UDP may lose a datagram, so every round measures anew until the receiver has got something.
    ASSERT_TRUE(waitUntil([&] { return flight.measure(Heading_Data(123, 0)), receiver->Update(); }));
    EXPECT_EQ(dynamic_cast<Heading_Data&>(*receiver->getData(HEADING)).heading, 123);
}

TEST_F(UsingSources, AFlightIsPlannedFromAChosenPlace) {
    tapInDialog({L"Flight Planning Mode\n(Position Simulation)"});
    type(KEY_F7);
    tapText(L"Location");
    // There is no chart package yet, so the dialog would have no place to offer.
    EXPECT_TRUE(
        findText(L"Error: No chart data installed.\nYou need to install chart data to use a location."));
    tapText(L"OK");

    installWaypoint();
    const auto turn = [this] { window.resize({480, 800}); };
    // Gives the button only once the program has noticed that the window is upright, so the dialog
    // has to survive the turn.
    const Place startUpright = [this] { return context.isPortrait() ? button(L"Start")() : std::nullopt; };
    // The first Start brings a message, as no location is chosen. Then \"nor\" has to find NORTH,
    // and the heading and the altitude in feet are replaced before the second Start.
    tapPlacesInDialog(window, {after(turn, startUpright), button(L"OK"),  // there is no location yet
                               enter(L"Location identifier/name", L"nor",
                                     enter(L"0", L"-90", enter(L"3000", L"1000", button(L"Start"))))});
    // -90 is brought into the range of the compass: 360 - 90.
    EXPECT_EQ(getHeading(), 270);
    EXPECT_EQ(sensors.getDefaultData<Position_Data>(POSITION)->latitude, 51);
    // 1000 ft are 304.8 m, rounded to whole metres.
    EXPECT_EQ(sensors.getDefaultData<Altitude_Data>(ALTITUDE)->altitude, 305);
    EXPECT_EQ(sensors.getDefaultData<GroundSpeed_Data>(GROUND_SPEED)->groundSpeed,
              context.aircraftManager->getAircraft(context.aircraftManager->getCurrentAircraftIndex())->Vno);
    EXPECT_EQ(Compass::getHeading(sensors).trust, Trust::Doubtful);
    EXPECT_EQ(GMeter::getNeedle(sensors).g, 1);
    // There is a record, but it must not pretend to know the temperature.
    EXPECT_FALSE(sensors.getDefaultData<Temperature_Data>(OUTSIDE_TEMPERATURE)->hasTemperature());

    // The dialog shows the heading as it was typed, -90 and not 270. After Cancel the 45 must not
    // count.
    tapPlacesInDialog(window, {enter(L"-90", L"45", button(L"Cancel"))});
    tapText(L"Location");
    EXPECT_EQ(getHeading(), 270);

    IniFile metres;
    // With metres as the unit the dialog has to show the altitude as 305, and the 500 has to be
    // taken without conversion.
    metres.set("", "ALTITUDE", "m");
    context.unitConverter->readDefaultUnitsFromIni(metres, "");
    tapPlacesInDialog(window, {button(L"Altitude [m]:"), enter(L"305", L"500", button(L"Start"))});
    tapText(L"Location");
    EXPECT_EQ(sensors.getDefaultData<Altitude_Data>(ALTITUDE)->altitude, 500);
}

TEST_F(UsingSources, TheAutopilotIsSteeredBackToTheLeg) {
    AutopilotRoute route(context);
    ProcedureManager& plan = *context.procedureManager;
    installWaypoint();
    Flight flight(sensors);
    // 609.6 m are 2000 ft. The direct flight begins at this height, which becomes the target
    // altitude.
    flight.measure(Altitude_Data(609.6, 0));
    flight.measure(Heading_Data(0, 0));
    flight.measure(GroundSpeed_Data(100, 0));
    EXPECT_FALSE(route.update(*flight.sensor).active);
    flyDirectTo(plan, context.chart, 0);
    EXPECT_FALSE(route.update(*flight.sensor).active) << "without guidance";
    // Only with a position, and an update of the plan after it, can there be guidance.
    flight.measure(Position_Data(-10, 50, 0));
    plan.Update(false);

    // 2100 ft, so the sentences have to tell a deviation of 100 ft from the 2000.
    flight.measure(Altitude_Data(640.08, 0));
    // The leg runs north along 10° west. At 50.5° north 0.02 degrees of longitude are 0.02 × 60 ×
    // cos 50.5° = 0.76 nautical miles, and half a degree of latitude leaves 30 to go. West of the
    // leg the way back is to the right, east of it to the left.
    for (const auto& [longitude, side] : {std::pair(-10.02, "R"), {-9.98, "L"}}) {
        flight.measure(Position_Data(longitude, 50.5, 0));
        plan.Update(false);
        const std::string sentences = route.update(*flight.sensor).createSentences();
        EXPECT_TRUE(sentences.starts_with(std::string("$GPRMB,A,0.76,") + side +
                                          ",---,NORTH,5100.0000,N,01000.0000,W,030.0,"))
            << sentences;
        EXPECT_TRUE(sentences.ends_with("$ALT,2000,100\n")) << sentences;
    }
    plan.edit(&FlightPlan::deleteAllProcedures);
    EXPECT_FALSE(route.update(*flight.sensor).active);

    auto& factory = dynamic_cast<FlyBoxSensorFactory&>(*sensors.getSensorFactories()[3]);
    // Never gives a place to tap. It presses Escape while the question is open, which has to count
    // as no answer.
    const Place escape = [this]() -> std::optional<core::position2di> {
        SEvent press = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        press.KeyInput.Key = KEY_ESCAPE;
        press.KeyInput.PressedDown = true;
        if (findText(L"Disable")) window.device.postEventFromUser(press);
        return {};
    };
    // One answer for each of the three questions below, in this order.
    tapPlacesInDialog(window, {placeOf(window, L"Disable"), placeOf(window, L"Enable"), escape});
    EXPECT_EQ(factory.askForAutopilot(), false);
    EXPECT_EQ(factory.askForAutopilot(), true);
    EXPECT_EQ(factory.askForAutopilot(), std::nullopt);
    EXPECT_TRUE(window.device.run()) << "the question has closed by itself";
}

TEST_F(UsingSources, TheAutopilotIsToldWhatItsOwnAltimeterReads) {
    AutopilotRoute route(context);
    constexpr double qnh = 1003;
    ProcedureManager& plan = *context.procedureManager;
    installWaypoint();
    Flight flight(sensors);
    flight.measure(Position_Data(-10, 50, 0));
    flight.measure(Heading_Data(0, 0));
    flight.measure(GroundSpeed_Data(100, 0));
    flight.measure(Altitude_Data(5000 * metresPerFoot, 0));
    flyDirectTo(plan, context.chart, 0);
    sensors.setFallbackSeaLevelPressure(qnh);
    // Delivers one round of measurements: the satellites' height, and the pressure at which an
    // altimeter set to qnh reads altimeterFeet. Without the latter the pressure is missing. Only
    // the altitude sentence is returned, with the target and the deviation from it.
    const auto tell = [&](double feet, std::optional<double> altimeterFeet) {
        const double pressure = altimeterFeet ? calcPressureFromAltitude(*altimeterFeet * metresPerFoot, qnh)
                                              : Pressure_Data::missing;
        flight.measure(Pressure_Data(pressure, false, 0));
        flight.measure(Heading_Data(0, 0));
        flight.measure(Position_Data(-10, 50, 0));
        flight.measure(Altitude_Data(feet * metresPerFoot, 0));
        plan.Update(false);
        const std::string sentences = route.update(*flight.sensor).createSentences();
        return sentences.substr(sentences.find("$ALT"));
    };
    // Without a pressure the target stays in the satellites' heights.
    EXPECT_EQ(tell(5000, {}), "$ALT,5000,0\n");
    // The altimeter reads 300 ft less than the satellites, so the target is lowered by as much and
    // no deviation is left.
    EXPECT_EQ(tell(5000, 4700), "$ALT,4700,0\n") << "a hot day";
    // Both heights are 35 ft lower. The difference between them is the same, so the target stays
    // and only the deviation changes.
    EXPECT_EQ(tell(4965, 4665), "$ALT,4700,-35\n");
    // After a minute the old difference of -300 ft must no longer weigh on the new one of 400.
    flight.pass(60);
    EXPECT_EQ(tell(5000, 5400), "$ALT,5400,0\n") << "frost";
    for (int second = 0; second < 10; ++second) {
        flight.pass(1);
        EXPECT_EQ(tell(5000, 5400), "$ALT,5400,0\n");
    }
    // Only the satellites' height has jumped. If the difference were taken anew, the target would
    // fall to 5000 + 100 = 5100.
    EXPECT_EQ(tell(5300, 5400), "$ALT,5400,300\n") << "an error of the satellites";
    EXPECT_EQ(tell(5000, 5400), "$ALT,5400,0\n");

    // This pressure is newer than the last satellite height. Comparing the two would give a
    // difference of 300 ft and a target of 5300.
    flight.measure(Pressure_Data(calcPressureFromAltitude(5300 * metresPerFoot, qnh), false, 0));
    EXPECT_EQ(std::lround(route.update(*flight.sensor).targetAltitudeFt), 5400)
        << "the satellites measure once a second";
    sensors.setFallbackSeaLevelPressure(qnh + 10);
    // 10 hPa more in the setting let the altimeter read about 270 ft more, and the target has to
    // follow at once.
    EXPECT_NEAR(route.update(*flight.sensor).targetAltitudeFt, 5400 + 270, 10) << "as the box is set";
    // This source has measured no pressure, so it gets the target without a correction.
    TestSensor silentBox("box");
    EXPECT_EQ(std::lround(route.update(silentBox).targetAltitudeFt), 5000)
        << "another source's pressure isn't the box's";
}

TEST_F(UsingSources, TheAutopilotDoesNotClimbForEverBehindItsPlan) {
    AutopilotRoute route(context);
    ProcedureManager& plan = *context.procedureManager;
    installWaypoint();
    Flight flight(sensors);
    constexpr double thinAir = 0.93;  // what the altimeter reads of the height on a hot day
    double latitude = 50, feet = 5000;
    // Flies north at 100 knots in small steps. The aircraft climbs or sinks towards the height
    // from findAltitude, but by no more than steepestFt in a second.
    const auto fly = [&](double seconds, double steepestFt, auto findAltitude) {
        constexpr double frameSecs = 0.12;  // of three measurements
        for (int frame = 0; frame * frameSecs < seconds; ++frame) {
            // Heading and speed come only every 1.44 seconds, much more rarely than position,
            // pressure and altitude.
            if (frame % 12 == 0) {
                flight.measure(Heading_Data(0, 0));
                flight.measure(GroundSpeed_Data(100, 0));
            }
            flight.measure(Position_Data(-10, latitude, 0));
            const double pressure =
                calcPressureFromAltitude(thinAir * feet * metresPerFoot, standardPressure);
            flight.measure(Pressure_Data(pressure, false, 0));
            flight.measure(Altitude_Data(feet * metresPerFoot, 0));
            plan.Update(false);
            const double mostFt = steepestFt * frameSecs;
            feet += std::clamp(findAltitude() - feet, -mostFt, mostFt);
            // Knots times hours are nautical miles, and 60 of them make one degree of latitude.
            latitude += 100 * frameSecs / 3600 / 60;
        }
    };
    // The manager needs measurements before the direct flight can start from them.
    fly(1, 0, [] { return 5000.0; });
    flyDirectTo(plan, context.chart, 0);
    fly(10, 0, [] { return 5000.0; });
    // 140 seconds at 4 ft/s bring the aircraft to 5560 ft, still short of the 5600 that it is
    // after. The route is updated all the while, though its target isn't followed yet.
    fly(140, 4, [&] {
        route.update(*flight.sensor);
        return 5600.0;
    });
    // Now the autopilot follows the target, in whole feet as the sentence gives it. It holds what
    // its altimeter reads, so the true height is the target divided by thinAir.
    fly(300, 4, [&] { return std::round(route.update(*flight.sensor).targetAltitudeFt) / thinAir; });
    // The height at the end of the climb has to be kept. In 300 seconds a target that runs away
    // could pull the aircraft up by 1200 ft.
    EXPECT_NEAR(feet, 5560, 30);
}
