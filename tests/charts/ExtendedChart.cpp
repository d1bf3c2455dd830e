/*
 * Runs the chart inside a whole program and checks what its user gets from it: the choice of a
 * vendor, pictures loaded in the background, coarser raster levels, and own elements. The tests
 * write packages, pictures or settings into the home folder, have the chart load them, and then
 * work either on the chart or through the menu. A texture is asked for once to start its loading,
 * and again after runLoader() to get it. Own elements have negative ids that can change when one
 * is deleted, so plan, recent list and chart are checked together.
 */
#include "charts/ExtendedChart.h"

#include <thread>

#include "app/LogbookHost.h"
#include "charts/ChartFolder.h"
#include "charts/backgrounds/bgFile.h"
#include "charts/elements/AirportElement.h"
#include "charts/pictures.h"
#include "panels/instruments/Flight.h"
#include "procedures/ProcedureManager.h"
#include "procedures/direct/DirectProcedure.h"
#include "procedures/flyDirectTo.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Position_Data.h"
#include "shell/system/fileTree.h"
#include "support/RunningProgram.h"
#include "support/ownMounts.h"
#include "support/terrain.h"

using namespace irr;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

class Chart : public RunningProgram {
protected:
    using RunningProgram::RunningProgram;

    /// Pictures of that size for the areas.
    void installBackgrounds(const std::string& vendor, const std::vector<int>& areas, u32 size) {
        // Vendor "A" with area 7 gives the picture A_Backgrounds/vfr_7.png and the index A.bg
        // beside that folder. A chart that exists already must load them before it can show them.
        const std::string stem = home.path(".Aurilon/Images/" + vendor);
        for (const int area : areas)
            writePicture(window.driver, stem + "_Backgrounds/vfr_" + std::to_string(area) + ".png",
                         0xFFFF0000, size);
        ASSERT_TRUE(writeBgFile(stem + ".bg", vendor, IArea::VFR, false, areas));
    }

    /// Until all that has been asked for is there, and for at least two frames.
    void runLoader() {
        // Puts a request of its own behind the earlier ones; when its callback comes, those have
        // been dealt with. The callback writes to a local variable, so the loop must not be left
        // before it has run.
        bool done = false;
        context.imageLoader->loadImage("", [&done](video::IImage*) { done = true; });
        for (int frame = 0; !done || frame < 2; ++frame, std::this_thread::yield())
            context.imageLoader->update();
    }

    // Zero stands for a missing texture. As vendors get pictures of different sizes here, the
    // width also tells whose picture it is.
    static u32 getSize(const video::ITexture* texture) {
        return texture ? texture->getOriginalSize().Width : 0;
    }

    IChart& chart = *context.chart;
};

// Vendors are numbered from 0, here Alpha, Beta and then Raster, which has pictures but no
// package. With nothing installed the number is -1.
TEST_F(Chart, ChangesItsVendorFromTheMenu) {
    EXPECT_EQ(chart.getCurrentVendor(), -1);
    EXPECT_EQ(chart.getCurrentVendorName(), "n/A");
    AirportElement near, far;
    near.identifier = "XNEA";
    near.name = "Nearby";
    near.position = homePosition;
    far.position = {homePosition.longitude - 0.1, homePosition.latitude};
    // At 0.001° these two lie nearer to the place than Nearby at 0.002°, so a search by distance
    // alone would return one of them.
    AirportElement closed, pad, hospital;  // no aeroplane lands there
    closed.position = pad.position = {homePosition.longitude + 0.001, homePosition.latitude};
    // A heliport too, but one that has to be found from its own position, where Nearby is 0.05° or
    // 3 NM away.
    hospital.name = "Hospital";
    hospital.heliport = true;
    hospital.position = {homePosition.longitude, homePosition.latitude + 0.05};
    near.position.longitude += 0.002;
    closed.closed = pad.heliport = true;
    const WaypointElement fix = makeWaypoint("FIX");
    installChartPackage(home, {fix}, "a", "Alpha");
    installChartPackage(home, {far, near, closed, pad, hospital}, "b", "Beta");
    installBackgrounds("Raster", {7}, 4);
    chart.reloadPackages();
    chart.loadBackgrounds(chart.getCurrentVendorName());
    // Known contents, so that the comparison after the change shows that the list has been
    // written.
    writeBytes(home.path("data/recent"), std::string(60, '\0'));
    const LogbookHost logbook(context);
    // Alpha is in use after the reload and has nothing but a waypoint, so there is no airport to
    // find.
    EXPECT_FALSE(logbook.findClosestAirport(homePosition, 6));

    type(KEY_F9);
    tapText(L"Chart vendor");
    EXPECT_TRUE(findText(L"Alpha (in use)") && findText(L"Raster"));
    tapText(L"Beta");
    EXPECT_EQ(chart.getCurrentVendor(), 1);
    EXPECT_NE(readBytes(home.path("data/recent")), std::string(60, '\0'));
    EXPECT_EQ(logbook.findClosestAirport(homePosition, 6).value().name, "Nearby");
    EXPECT_EQ(logbook.findClosestAirport(hospital.position, 6).value().name, "Hospital");
    // A chart made afresh begins with the vendor chosen last, so the choice must have been stored
    // outside the first chart.
    EXPECT_EQ(ExtendedChart(context, false, nullptr, 10, 10, [] {}).getCurrentVendorName(), "Beta");

    type(KEY_F9);
    tapText(L"Chart vendor");
    tapText(L"Raster");
    ExtendedChart restarted(context, false, nullptr, 10, 10, [] {});
    EXPECT_EQ(restarted.getCurrentVendor(), 2);
    // A vendor of pictures alone leaves the areas without elements.
    EXPECT_THAT(restarted.getLeaf(homeLeaf)->getElements(), ElementsAre());

    // The file is cut down to four bytes, with which the package can't be loaded. The reload has
    // to tell the user by one more window.
    writeBytes(home.path(".Aurilon/ChartData/a/ElementOffsets.dat"), fromHex("01000000"));
    const auto boxes = window.gui.getRootGUIElement()->getChildren().size();
    chart.reloadPackages();
    EXPECT_EQ(window.gui.getRootGUIElement()->getChildren().size(), boxes + 1);
}

TEST_F(Chart, LoadsPicturesInTheBackgroundAndLeaksNone) {
    installBackgrounds("A", {7, 8, 10}, 4);
    installBackgrounds("B", {7}, 8);
    writePicture(window.driver, home.path(".Aurilon/Images/tiles/5/17/11.png"), 0xFF00FF00, 16);
    // Lets requests from the program's start finish first, since their textures would spoil the
    // count.
    runLoader();
    const u32 before = window.driver.getTextureCount();
    {
        ExtendedChart small(context, false, nullptr, 10, 4, [] {});  // two textures, and their images
        // The first request returns nothing and merely starts the loading.
        EXPECT_FALSE(small.getTexture(IArea::VFR, 7));
        small.setCurrentVendor(1);  // with A's picture on its way
        // Asked twice before it is there, the picture must still become a single texture. A's
        // picture, 4 wide and late, must not take the place of B's, which is 8 wide.
        EXPECT_FALSE(small.getTexture(IArea::VFR, 7));
        EXPECT_FALSE(small.getTexture(IArea::VFR, 7));
        runLoader();
        EXPECT_EQ(getSize(small.getTexture(IArea::VFR, 7)), 8u);
        EXPECT_EQ(window.driver.getTextureCount(), before + 1);

        // B has no picture but that of area 7, and area 8 comes from A, as its width of 4 shows.
        // Area 11 and the tile 17, 12 have none at all, so the four textures are areas 7, 8 and 10
        // and one tile.
        for (const int area : {8, 10, 11}) small.getTexture(IArea::VFR, area);
        for (const u32 y : {11, 12}) small.getTileTexture({17, y, 5});
        runLoader();
        EXPECT_EQ(window.driver.getTextureCount(), before + 4);  // one frame has asked for all of them
        EXPECT_EQ(getSize(small.getTexture(IArea::VFR, 8)), 4u);
        EXPECT_EQ(getSize(small.getTileTexture({17, 11, 5})), 16u);
        EXPECT_FALSE(small.getTileTexture({17, 12, 5}));
        EXPECT_EQ(window.driver.getTextureCount(), before + 3);  // area 7 had to go

        // Afterwards the room for areas is halved from two to one: 8 and 10 are loaded again, but
        // only one of them stays beside the tile.
        small.OnMustFreeMemory();
        EXPECT_EQ(window.driver.getTextureCount(), before + 1);  // the tile stays
        for (const int area : {8, 10}) small.getTexture(IArea::VFR, area);
        runLoader();
        small.getTexture(IArea::VFR, 8);
        EXPECT_EQ(window.driver.getTextureCount(), before + 2);  // there is room for one now
        // Leaves a request under way while the chart is destroyed. The loader runs once more
        // afterwards, and the count must be back where it began.
        small.getTexture(IArea::VFR, 7);
    }
    runLoader();
    EXPECT_EQ(window.driver.getTextureCount(), before);
}

// The marker's value 1 asks for the computing and is set to 0 when it is done. Only area 7 has a
// picture at first; area 0, which covers the whole world, gets one made from below, 512 wide
// although the source has 4.
TEST_F(Chart, ComputesTheCoarserLevelsOfMarkedRasterCharts) {
    installBackgrounds("A", {7}, 4);
    const std::string marker = home.path(".Aurilon/Images/A_Backgrounds/dirty.ini");
    writeBytes(marker, "dirty = 1\n");
    chart.loadBackgrounds("A");
    chart.dirtyCheckAndSync(false);  // the start has looked already
    EXPECT_EQ(IniFile(marker).get("", "dirty"), "1");

    chart.dirtyCheckAndSync(true);
    EXPECT_EQ(IniFile(marker).get("", "dirty"), "0");
    // Starts the loading; the texture is there at the second call.
    chart.getTexture(IArea::VFR, 0);
    runLoader();
    EXPECT_EQ(getSize(chart.getTexture(IArea::VFR, 0)), 512u);
    type(KEY_F9);
    EXPECT_TRUE(findText(L"Own elements"));
}

TEST(RasterChartsAtStart, LeaveANearlyFullDiskAlone) {
    const ProgramHome home;
    const std::string images = home.path(".Aurilon/Images/"), pictures = images + "A_Backgrounds/";
    // The 33820k are 32768k to stay free, 1024k for the picture and 28k for the rest. The file
    // system has to be mounted before anything is written to the folder, as the mount would hide
    // it.
    inOwnMounts([&] {
        // What stays free, the megabyte of one picture, and a few pages.
        ASSERT_EQ(mount("none", images.c_str(), "tmpfs", 0, "size=33820k"), 0);
        TestWindow window;
        writePicture(window.driver, pictures + "vfr_7.png", 0xFFFF0000);
        ASSERT_TRUE(writeBgFile(images + "a.bg", "A", IArea::VFR, false, {7}));
        writeBytes(pictures + "dirty.ini", "dirty = 1\n");
        Application context(&window.device, home.program.c_str(), true);
        std::error_code error;
        // No file but the two written above: the start has computed nothing and left no half-made
        // picture.
        EXPECT_THAT(listEntries(pictures, error),
                    UnorderedElementsAre(pictures + "dirty.ini", pictures + "vfr_7.png"));

        // Remounting changes the size and keeps the files. 35m are 35840k, just 2020k more than
        // before, and still not enough.
        ASSERT_EQ(mount(nullptr, images.c_str(), nullptr, MS_REMOUNT, "size=35m"), 0);
        context.chart->dirtyCheckAndSync(true);
        EXPECT_FALSE(context.chart->hasTexture(IArea::VFR, 0)) << "too little to try again";
        ASSERT_EQ(mount(nullptr, images.c_str(), nullptr, MS_REMOUNT, "size=40m"), 0);
        context.chart->dirtyCheckAndSync(true);
        EXPECT_TRUE(context.chart->hasTexture(IArea::VFR, 0));
    });
}

// The elements get the ids -1, -2 and -3. When P1 is deleted, the last one fills its place: P3
// turns from -3 into -1, and P2 keeps -2. Whatever stores such an id has to follow, or it would
// point to the wrong element or to none.
TEST_F(Chart, KeepsPlanAndRecentListRightWhenAnOwnElementIsDeleted) {
    ProcedureManager& plan = *context.procedureManager;
    for (const std::string number : {"1", "2", "3"}) {
        IniFile ini;
        ini.setFromString("Type = WAYPOINT\nIdent = P" + number + "\nLong = " + number + "\nLat = 50\n");
        const int id = chart.addCustomChartElementFromIni(ini);
        plan.edit([&](FlightPlan& legs) {
            legs.addProcedure(std::make_unique<DirectProcedure>(
                &chart, id, plan.findProcedureFactorybyType(IProcedure::TYPE_DIRECT)));
        });
        plan.getRecentList().add(id);
    }

    type(KEY_F9);
    // The taps are lined up before the dialog is opened, so this has to stay ahead of the tap on
    // "Own elements".
    tapPlacesInDialog(
        window, {placeOf(window, L"Delete"), placeOf(window, L"Yes, delete it"), placeOf(window, L"Close")});
    tapText(L"Own elements");

    ASSERT_EQ(chart.getChartElement(-1)->getPosition().longitude, 3);
    std::vector<int> targets;
    for (const auto& leg : plan.getProcedures()) targets.push_back(leg->getLocationChartIndex());
    // The leg to P1 has lost its element and now leads to the bare position at longitude 1.
    EXPECT_THAT(targets, ElementsAre(0, -2, -1));
    const IProcedure& orphan = *plan.getProcedures().front();
    EXPECT_EQ(orphan.getLocationType(), IProcedure::LOCATION_POSITION);
    EXPECT_EQ(orphan.getLocationPosition().longitude, 1);
    EXPECT_EQ(orphan.getName(), "Direct: User Position");
    // Reads the file anew, so the corrected ids must have been written. The newest entry comes
    // first: P3, now -1, and then P2.
    EXPECT_THAT(RecentList(context.getPath("data/recent")).getIds(), ElementsAre(-1, -2));
}

TEST_F(Chart, LeadsLegsToWhereTheirElementsAreNow) {
    ProcedureManager& plan = *context.procedureManager;
    Flight flight{*context.sensorManager};
    const auto measure = [&flight](double latitude) {
        flight.measure(Position_Data(10, latitude, 0));
        flight.measure(Altitude_Data(1000, 0));
    };
    // Changing the element isn't all: the panels are told as well, as they would be after a change
    // by the user.
    const auto place = [this](const char* name, int id, double latitude) {
        IniFile ini;
        ini.setFromString("Type = WAYPOINT\nIdent = " + std::string(name) +
                          "\nLong = 10\nLat = " + std::to_string(latitude) + "\n");
        ASSERT_TRUE(chart.setCustomChartElementFromIni(ini, id));
        panels.OnChartChanged();
    };
    measure(50);
    place("HOME", -1, 51);
    ASSERT_TRUE(flyDirectTo(plan, &chart, -1));
    // This reference is used to the end, so the changes below have to alter the leg in place and
    // not replace it.
    const IProcedure& leg = *plan.getCurrentProcedure();

    // Away from the start at 50, so that a course begun anew would show by starting at 50.1.
    measure(50.1);
    ASSERT_TRUE(updateTerrainUntil(*context.terrainManager, [&] { return plan.getLastPointCall(); }));
    // Not the target of the leg, and yet a change of the chart that has to clear the last point
    // call.
    place("OTHER", -2, 52);
    EXPECT_FALSE(plan.getLastPointCall()) << "its airspaces are looked for anew";
    EXPECT_NEAR(leg.getStartPosition().latitude, 50, 1e-6) << "the course under way stays";
    EXPECT_NEAR(leg.getFinalPosition().latitude, 51, 1e-6);
    place("MOVED", -1, 51.5);
    EXPECT_NEAR(leg.getFinalPosition().latitude, 51.5, 1e-6);
    EXPECT_EQ(leg.getName(), "Direct: MOVED");
}

TEST_F(Chart, LetsTheUserKeepOwnElements) {
    IniFile precise;
    // More decimals than a dialog might show, so that rounding on the way through it would be
    // noticed. There is no "Rem" here; finding one later proves that the dialog has saved the
    // element.
    precise.setFromString("Type = WAYPOINT\nIdent = FAR\nLong = 151.1234567\nLat = -33.5\npub = 1\n");
    ASSERT_EQ(chart.addCustomChartElementFromIni(precise), -1);
    const auto at = [this](const wchar_t* text) { return placeOf(window, text); };
    const auto expectCount = [this](int count) {
        // Returns a check that runs when its turn among the taps comes, so the count is taken by
        // value.
        return [this, count] { EXPECT_EQ(chart.getCustomElementCount(), count); };
    };
    const auto expectPrecise = [this] {
        EXPECT_TRUE(chart.getCustomElementIni(-1).isAvailable("", "Rem"));
        EXPECT_EQ(chart.getChartElement(-1)->getPosition().longitude, 151.1234567);
    };
    const auto selectFirst = []() -> std::optional<core::position2di> { return {{200, 60}}; };

    type(KEY_F9);
    // Changes FAR without editing, cancels a new mark, adds one, cancels a deletion and then
    // deletes the first element. The count goes from 1 to 2 and back to 1, and the mark moves from
    // -2 to -1.
    tapPlacesInDialog(
        window, {at(L"Change"), at(L"Ok"), after(expectPrecise, at(L"New")),  //
                 at(L"Mark"), at(L"Cancel"), after(expectCount(1), at(L"New")), at(L"Mark"), at(L"Ok"),
                 after(expectCount(2), at(L"Delete")), at(L"Cancel"), after(expectCount(2), selectFirst),
                 at(L"Delete"), at(L"Yes, delete it"), at(L"Close")});
    tapText(L"Own elements");
    EXPECT_TRUE(window.device.run());
    ASSERT_EQ(chart.getCustomElementCount(), 1);
    EXPECT_EQ(chart.getChartElement(-1)->getType(), IChartElement::MARK);

    // A folder in the file's place makes the writing fail. The file has to go first, or the folder
    // couldn't be created.
    std::filesystem::remove(home.path("customElements/e-1.ini"));
    std::filesystem::create_directory(home.path("customElements/e-1.ini"));
    EXPECT_FALSE(chart.setCustomChartElementFromIni(precise, -1));
    EXPECT_TRUE(findText(L"OK"));
}
