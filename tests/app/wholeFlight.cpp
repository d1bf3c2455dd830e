// One flight from switching on to the logbook, with nothing faked but the aircraft.

#include <gmock/gmock.h>

#include <set>

#include "Receiver.h"
#include "aircraft/LogbookManager.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "gui/hypertext/CHyperTextElement.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "panels/PanelManager.h"
#include "procedures/ProcedureManager.h"
#include "procedures/ownAircraft.h"
#include "routes.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "sensors/core/SensorManager.h"
#include "support/InstalledProgram.h"
#include "support/ports.h"

namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

/// From runway 10 of Sample Meadow to runway 06 of Sample Field, by a final of 5 NM.
const std::vector<RoutePoint> meadowToField = {
    at(-5998, -14937, 0, 5),  at(-4490, -13480, 800, 72), at(-12500, -5000, 2500, 110),
    at(-12500, 0, 2500, 100), at(-9260, 0, 2500, 80),     at(0, 0, 50, 65),
    at(350, 0, 0, 60),        at(780, 0, 0, 15),          at(960, 0, 0, 8),
};

// The leg of this name has to be the current one after planning and still on the final.
constexpr char approachName[] = "App: RWY 06 XSMP";

constexpr char twoAircraft[] = R"(aircraftCount = 2
currentAircraft = 0
[A0]
Name = Glider
callsign = D-1234
[A1]
Name = Tourer
callsign = D-ESMP
Vso = 45
Vs = 55
Vfe = 100
Vno = 120
Vne = 160
Vbg = 65
inverseGlideRatio = 9
ListCount = 2
L0.Name = Start
L0 = Brakes|Magnetos
L1.Name = Landing
L1 = Fuel\ pump|Flaps
)";

/// The sample receiver in an aircraft whose time passes only when the test says so. Whenever the program has
/// listened it sends again, so the link is never lost, however slow the computer is.
class SteppedFlight : public ISensorDataReceiver {
public:
    // The clock moves on after the last tick, so all ticks of a second carry the same time of day.
    void flyOneSecond() {
        for (int tick = 0; tick < Receiver::ticksPerSecond; ++tick) receiver_.fly();
        ++secondsOfDay_;
    }
    // Repeats a second's worth of reports without moving the aircraft or the clock.
    void OnSensorUpdate(SensorManager&) override {
        for (int tick = 0; tick < Receiver::ticksPerSecond; ++tick) receiver_.report();
    }
    const SampleAircraft& getAircraft() const { return receiver_.getAircraft(); }

    // Must stay declared before the receiver, which is built with it.
    const int port = findFreePort();

private:
    // Ten o'clock, as 36000 seconds. The receiver's lambda reads it through this object's address,
    // so the object must stay where it is.
    std::int64_t secondsOfDay_ = 10 * 3600;
    Receiver receiver_{port, meadowToField, [this] { return secondsOfDay_; }};
};

class WholeFlight : public InstalledProgram {
protected:
    using enum MenuButton;

    // Members of this class are destroyed before the base class is. A program that lived on until
    // then would still hold a reference to the dead flight.
    ~WholeFlight() override { switchOff(); }  // before the flight, which it calls

    // The aircraft file has to be there before the program starts, and the sensor manager can be
    // reached only after it has. The wait at the end doesn't fly, so it counts on the reports sent
    // from OnSensorUpdate.
    void board() {
        install(flight_.port);
        writeBytes(home.path("data/aircrafts.ini"), twoAircraft);
        switchOn();
        program->sensorManager->registerSensorDataReceiver(flight_);
        ASSERT_TRUE(runUntil([this] { return isAt(meadowToField.front(), 20); }));
    }

    // The tourer's lists and its callsign D-ESMP are what the checklist and the logbook are
    // compared with later.
    void chooseTheAircraft() {
        tap({menu(Data), text(L"Aircraft"), first<irr::gui::IGUIComboBox>(), row(L"Tourer"), text(L"OK")});
    }

    // The final of 5 NM is 5 * 1852 = 9260 m long and so begins at the route's point -9260, 0.
    void planTheApproach() {
        tap({menu(Procedure), typing(L"XSM", row(L"Sample Field")), row(L"RWY 06 Approach"), text(L"Next"),
             row(L"5NM Final"), text(L"Add Directly")});
        EXPECT_EQ(getLeg().getName(), approachName);
    }

    // Has to come before the take-off: the playback is expected to begin at the route's first
    // point.
    void startRecording() {
        tap({menu(Setup), text(L"Forwarding"), text(L"Add LogFile"), text(L"Ok"), text(L"Close")});
        EXPECT_EQ(program->sensorManager->getSensorForwarderCount(), 1u);
    }

    void takeOff() {
        EXPECT_FALSE(program->logbookManager->isLogging());
        // The height is in metres, so the 500 feet are 152.4.
        flyUntil([this] { return aircraft_.height > 500 * metresPerFoot; });
        EXPECT_TRUE(program->logbookManager->isLogging());
    }

    /// Each page stays for some seconds of the flight, and looks like no other.
    void turnPagesTo(int last) {
        // The page after the last is the first again: from 8 the button leads to (8 + 1) % 9 = 0,
        // which is how the test gets back to page 0.
        while (program->panelManager->getCurrentPage() != last) {
            const int page = program->panelManager->getCurrentPage();
            tap({menu(NextPage)});
            // Fatal, because a button that turns no page would keep this loop going for ever.
            ASSERT_EQ(program->panelManager->getCurrentPage(), (page + 1) % pageCount);
            for (int second = 0; second < 20; ++second) {
                flight_.flyOneSecond();
                runFrame(*program);
            }
            EXPECT_EQ(program->sensorManager->getDefaultSensorsWarningLevel(), ISensor::GOOD);
            // The set is kept over all calls, so a page is compared with those seen in earlier
            // calls too.
            EXPECT_TRUE(pictures_.insert(lookAtPanels()).second) << "after page " << page;
        }
    }

    void turnTheScreen() {
        const int page = program->panelManager->getCurrentPage();
        window.resize({480, 800});
        // The new shape is taken up while the program runs, not by the resizing itself, so the
        // page is compared after the wait.
        ASSERT_TRUE(runUntil([this] { return program->isPortrait(); }));
        EXPECT_EQ(program->panelManager->getCurrentPage(), page);
    }

    void readTheChecklist() {
        tap({row(L"Landing")});
        // Needs the checklist page on show. The items are read from the last list box found, not
        // from the one that was tapped.
        EXPECT_THAT(readRows(*findAll<irr::gui::IGUIListBox>().back()), ElementsAre(L"Fuel pump", L"Flaps"));
    }

    void readAboutTheDestination() {
        EXPECT_THAT(readPages(), AllOf(HasSubstr("2099"), HasSubstr("METAR XSMP")));
    }

    /// It has come by the uplink; there is no internet up here.
    void readTheWeather() {
        // The edit box is tapped before the typing so that the text goes into it.
        tap({menu(Weather), first<irr::gui::IGUIEditBox>(), typing(L"XSMP", text(L"Search"))});
        EXPECT_THAT(readPages(),
                    AllOf(HasSubstr("Sample Field"), HasSubstr("Wind from 250"), HasSubstr("TAF XSMP")));
        tap({text(L"Close")});
    }

    void flyTheFinal() {
        // Forward counts from the runway's beginning, so this is less than 1852 m before it and at
        // most 100 m to the left of its line.
        flyUntil([this] { return aircraft_.forward > -metresPerNauticalMile && aircraft_.right > -100; });
        // flyUntil updates nothing but the sensors, so a whole frame runs before the leg is read.
        runFrame(*program);
        EXPECT_EQ(getLeg().getName(), approachName);
        // The distance is in nautical miles and the tolerance in metres, hence the factor.
        EXPECT_LT(getLeg().crossTrackDistance * metresPerNauticalMile, getLeg().positionTolerance);
        EXPECT_NEAR(getLeg().altitudeDeviation, 0, 60);
    }

    void land() {
        // The route slows from 15 to 8 on its last stretch, so this ends there. After that the
        // flight's clock stands, and the logbook has to close the entry during further updates.
        flyUntil([this] { return aircraft_.speed < 10 * metresPerSecondPerKnot; });
        EXPECT_TRUE(runUntil([this] { return !program->logbookManager->isLogging(); }));
    }

    // The flight isn't registered with the new program. What the following steps read must
    // therefore have been stored by the old one.
    void endAndStartAgain() {
        tap({menu(Setup), text(L"Exit"), text(L"Exit")});
        EXPECT_TRUE(program->shallExit());
        switchOff();
        switchOn();
    }

    void readTheLogbook() {
        tap({menu(Data), text(L"Logbook")});
        std::vector<std::wstring> cells;
        for (const BeautifulGUIText* cell : findAll<BeautifulGUIText>()) cells.push_back(cell->getText());
        // Other cells and the order don't matter, but the blanks and line breaks around the texts
        // have to match.
        EXPECT_THAT(cells, IsSupersetOf({L" #1", L" Tourer ", L" D-ESMP ", L" XGRS\n Sample Meadow ",
                                         L" XSMP\n Sample Field ", L" 0.2 "}));
        tap({text(L"Close")});
    }

    void playTheRecording() {
        tap({menu(Sensors), scrolledDownTo(L"Log File"), text(L"Ok")});
        tap({text(L"Ok"), menu(Calibration), text(L"Loop"), text(L"Stop")});  // first a warning
        EXPECT_TRUE(runUntil([this] { return isAt(meadowToField.front(), 20); }));

        const Place faster = text(L"+");
        tap({faster, faster, faster, faster, text(L"Play")});
        // The last point lies at 960, so 200 m around it begin at 760, shortly before the point at
        // 780.
        EXPECT_TRUE(runUntil([this] { return isAt(meadowToField.back(), 200); }));
        EXPECT_EQ(program->logbookManager->getEntries().size(), 1u) << "a recording is no flight";
    }

    static constexpr int pageCount = 9, checkListPage = 7, detailsPage = 8;

private:
    /// Sensors, guidance and logbook see every second; nothing is drawn.
    void flyUntil(const std::function<bool()>& isThere) {
        // Asks before it flies, so nothing moves if the place is already reached. After 1000
        // seconds the assertion leaves just this method, and the calling step goes on with its own
        // checks.
        for (int seconds = 0; !isThere(); ++seconds) {
            ASSERT_LT(seconds, 1000);
            flight_.flyOneSecond();
            program->updateSensors();
        }
    }

    bool isAt(const RoutePoint& point, double toleranceMetres) const {
        // Without a position the answer is no, which lets a wait begin before the first report is
        // in.
        const std::optional<ChartPosition> position = findOwnPosition(*program->sensorManager);
        return position && calcDistance2(*position, locate(point.forward, point.right)) < toleranceMetres;
    }
    // Takes a current procedure for granted, so it can be used only once the approach has been
    // added.
    const IProcedure& getLeg() const { return *program->procedureManager->getCurrentProcedure(); }

    // Joins the texts of all pages found, so a caller needn't know which of them holds the words.
    std::string readPages() {
        std::string pages;
        for (CHyperTextElement* page : findAll<CHyperTextElement>()) pages += page->toHTML("");
        return pages;
    }

    /// A coarse picture, which must not be blank.
    std::vector<irr::u32> lookAtPanels() {
        const irr::core::recti area = program->getPanelArea();
        std::vector<irr::u32> colours;
        // An area of 190 by 95 pixels gives 10 * 5 = 50 samples.
        for (int y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; y += 19)
            for (int x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; x += 19)
                colours.push_back(window.pixel(x, y).color);
        EXPECT_GT(std::set(colours.begin(), colours.end()).size(), 5u);
        return colours;
    }

    SteppedFlight flight_;
    // Refers into the flight and so has to be declared after it.
    const SampleAircraft& aircraft_ = flight_.getAircraft();
    std::set<std::vector<irr::u32>> pictures_;
};

}  // namespace

// An assertion that fails in board() leaves only board(), so it takes the macro to end the test
// there. The later steps build on one another: aircraft, plan and recording have to be ready
// before the take-off, and the logbook and the playback need the finished flight.
TEST_F(WholeFlight, IsPlannedFlownLoggedAndPlayedBack) {
    ASSERT_NO_FATAL_FAILURE(board());
    chooseTheAircraft();
    planTheApproach();
    startRecording();

    takeOff();
    turnPagesTo(4);
    turnTheScreen();
    readTheWeather();
    turnPagesTo(checkListPage);
    readTheChecklist();
    turnPagesTo(detailsPage);
    readAboutTheDestination();
    turnPagesTo(0);
    flyTheFinal();
    land();

    endAndStartAgain();
    readTheLogbook();
    playTheRecording();
}
