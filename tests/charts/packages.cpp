/*
 * Runs the chart on package folders written to a temporary home, and checks how they are found,
 * cached, repaired and survived when damaged. A test installs packages, calls start(), and then
 * looks at elements by ID, name or leaf. An element's ID is its package's place times
 * secondPackage plus its index in the package. A start also computes static data into
 * AreaLeafesAcc.dat, with a mark in a .dirty file beside it; computed tells which packages the
 * last start did this for.
 */
#include "charts/ChartFolder.h"
#include "charts/elements/AirspaceElement.h"
#include "foundation/files/Logger.h"
#include "support/corruption.h"

using testing::ElementsAre;
using testing::HasSubstr;
namespace fs = std::filesystem;

// The package's place begins at bit 23, so the first package has the IDs from 0 and the second
// those from 8388608.
constexpr int secondPackage = 1 << 23;

class Packages : public ChartFolder {
protected:
    std::string path(const std::string& name) const { return home.path(".Aurilon/ChartData/" + name); }

    /// The packages "a", of A0 and A1, and "b", of B0.
    void installTwo() {
        const WaypointElement a0 = makeWaypoint("A0"), a1 = makeWaypoint("a1"), b0 = makeWaypoint("B0");
        installChartPackage(home, {a0, a1}, "a");
        installChartPackage(home, {b0}, "b");
    }

    /// What a start and a look at the first package's elements write to the log.
    std::string startAndReadLog() {
        {
            // The logger must exist before the start to catch its messages, and the block ends it
            // before the log is read.
            const Logger log(home.path(""));
            start();
            // Elements are read on demand, so a bad record may show up only when it is asked for.
            for (const int id : getIds()) chart->getChartElement(id);
            for (const int id : find("")) chart->getChartElement(id);
        }
        return readBytes(home.path("log.txt"));
    }
};

// The literals pin down the stored format in both directions: they are read as a package, and the
// elements read are written again and must give the same bytes. A change to the layout breaks this
// test and installed packages alike.
TEST_F(Packages, AreTheseBytes) {
    const std::map<std::string, std::string> files{
        // A mark, and a public waypoint, both at 89.75° N 0.25° E
        {"Elements.dat",
         fromHex("04000000 0000000000705640 000000000000d03f 01000000 4d 00000000"
                 "03000000 0000000000705640 000000000000d03f 01000000 77 00000000 0000000100")},
        {"ElementOffsets.dat", fromHex("02000000 02000000 00000000 1d000000")},
        {"Names.dat", fromHex("01000000 57 00000000 01000000 01000000 01000000 01000000 00000000")},
        {"AreaLeafes.dat", fromHex("01 07000000 02000000 00000000 01000000")}};
    const TemporaryFolder elsewhere;
    for (const auto& [name, bytes] : files) writeBytes(elsewhere.path(name), bytes);
    // An empty package takes the first place, so the IDs below also prove that the second
    // package's base is added.
    installChartPackage(home, {}, "a");
    // The description may lie apart from the data, which Location then points to.
    writeBytes(path("B.sci"), "Vendor = Test\nAreaName = Pole\nLocation = " + elsewhere.path("") + "\n");
    start();

    EXPECT_EQ(chart->getStaticElementCount(), 2);
    EXPECT_EQ(chart->getChartElement(secondPackage)->getPosition(), (ChartPosition{0.25, 89.75}));
    EXPECT_EQ(getName(secondPackage + 1), "w");
    EXPECT_THAT(find("W"), ElementsAre(secondPackage + 1));
    EXPECT_THAT(getIds(7), ElementsAre(secondPackage, secondPackage + 1));
    EXPECT_EQ(readBytes(elsewhere.path("AreaLeafesAcc.dat")),
              fromHex("02000000 07000000 02000000 040000 030800"));
    // These are an index in the empty package, one past the end of the second, a third package
    // that does not exist, and negative or reserved values.
    for (const int id : {0, secondPackage + 2, 2 * secondPackage, -1, noChartElement})
        EXPECT_FALSE(chart->getChartElement(id)) << id;

    ChartPackageWriter writer;
    // The order of adding becomes the order of the records, so the elements go in by ascending
    // index.
    for (const int id : getIds(7)) ASSERT_TRUE(writer.add(*chart->getChartElement(id)));
    ASSERT_TRUE(writer.writeFolder(path("copy")));
    for (const auto& [name, bytes] : files) EXPECT_EQ(readBytes(path("copy/" + name)), bytes) << name;
}

TEST_F(Packages, BelongToVendors) {
    installTwo();
    const WaypointElement other = makeWaypoint("OTHER");
    installChartPackage(home, {other}, "z", "Other");
    installChartPackage(home, {other}, "ignored");
    // Neither this ending in capitals nor the hidden file below counts as a package. Otherwise
    // find("") would list more than the three elements of "a" and "b".
    fs::rename(path("ignored.sci"), path("ignored.SCI"));
    writeBytes(path("._a.sci"), "left by a Mac");

    start("Test");
    EXPECT_THAT(chart->getVendorNames(), ElementsAre("Other", "Test"));
    EXPECT_THAT(find(""), ElementsAre(0, 1, secondPackage));
    EXPECT_THAT(find("A1"), ElementsAre(1));
    EXPECT_EQ(getName(0), "A0");
    chart->selectVendor("Other");
    // IDs are counted within the chosen vendor, so 0 now means another element than two lines
    // before.
    EXPECT_EQ(getName(0), "OTHER");
    EXPECT_THAT(getIds(), ElementsAre(0));
    // A vendor without packages is not accepted, and "Other" is used.
    start("Gone");
    EXPECT_EQ(chart->getCurrentVendor(), "Other");
}

TEST_F(Packages, KeepTheElementsUsedLast) {
    installTwo();
    start("Test", 2);
    std::vector<std::size_t> misses;
    // With room for two, secondPackage pushes out 1, because 0 was used after it. So the second 0
    // and the third are hits, and the last 1 is the fourth miss.
    for (const int id : {0, 1, 0, secondPackage, 0, 1}) {
        EXPECT_TRUE(chart->getChartElement(id));
        misses.push_back(chart->getCache().getMissCount());
    }
    EXPECT_THAT(misses, ElementsAre(1, 2, 2, 3, 3, 4));
}

TEST_F(Packages, ComputeStaticDataOnlyWhenNeeded) {
    installTwo();
    start();
    EXPECT_THAT(computed, ElementsAre("a", "b"));
    const std::string file = path("a/AreaLeafesAcc.dat"), bytes = readBytes(file);
    const std::vector<ElementInfo> infos = chart->getLeaf(homeLeaf)->getElementInfos();
    ASSERT_EQ(infos.size(), 3u);

    const struct {
        std::string file, content;
        std::set<std::string> computed;
    } cases[] = {{file, bytes, {}},
                 {file + ".dirty", "dirty = 1\n", {"a"}},
                 {file, "\1" + bytes.substr(1), {"a"}},
                 {file, bytes.substr(0, bytes.size() - 1), {"a", "b"}},
                 {file, bytes + fromHex("07000000 01000000 040000"), {"a", "b"}}};
    for (const auto& change : cases) {
        writeBytes(change.file, change.content);
        start();
        EXPECT_EQ(computed, change.computed);
        EXPECT_EQ(chart->getLeaf(homeLeaf)->getElementInfos(), infos);
        EXPECT_EQ(readBytes(file), bytes);
        EXPECT_EQ(IniFile(file + ".dirty").get("", "dirty"), "0");
    }
}

TEST_F(Packages, ListTheirAirspacesAlsoWhereOnlyTheInsideLies) {
    AirspaceElement airspace;  // through the leaves around that one
    airspace.vertices = {{8.25, 49.75}, {9.25, 49.75}, {9.25, 50.75}, {8.25, 50.75}};
    const WaypointElement fix = makeWaypoint("FIX");
    installChartPackage(home, {airspace, fix});
    // The first start computes the lists and the second reads them from the file; both must give
    // the same elements in the same order.
    for (int i = 0; i < 2; ++i) {
        start();
        EXPECT_THAT(getIds(), ElementsAre(1, 0));
        EXPECT_EQ(computed.size(), i == 0 ? 1u : 0u);
    }
}

TEST_F(Packages, StayMarkedWhenStaticDataCannotBeWritten) {
    installTwo();
    // A folder of that name cannot be opened as a file to write. The mark must then stay at 1, so
    // that a later start tries again, while this one works with what it has computed.
    fs::create_directory(path("a/AreaLeafesAcc.dat"));
    start();
    EXPECT_EQ(IniFile(path("a/AreaLeafesAcc.dat.dirty")).get("", "dirty"), "1");
    EXPECT_EQ(getElementType(chart->getLeaf(homeLeaf)->getElementInfos().at(0)), IChartElement::WAYPOINT);
}

TEST_F(Packages, AreLookedAtAgainWhenAFileWasMissing) {
    installTwo();
    for (const std::string name : {"Elements.dat", "ElementOffsets.dat"}) {
        // Without its static data the package must be computed while a file is missing. What comes
        // of that must not pass for good once the file is back, so the second start computes again
        // and the third has nothing to do.
        fs::remove(path("a/AreaLeafesAcc.dat"));
        fs::rename(path("a/" + name), path("a/away"));
        start();
        fs::rename(path("a/away"), path("a/" + name));
        start();
        EXPECT_THAT(computed, ElementsAre("a")) << name;
        EXPECT_EQ(getElementType(chart->getLeaf(homeLeaf)->getElementInfos().at(0)), IChartElement::WAYPOINT);
        start();
        EXPECT_TRUE(computed.empty()) << name;
    }
}

TEST_F(Packages, HaveNoElementsWithABadTableOfOffsets) {
    installTwo();
    const struct {
        const char *table, *logged;
        bool needsUpdate;
    } cases[] = {{"01000000 01000000 00000000", "", true},
                 {"02000000 02000000 09000000 00000000", "Monotony in offsets broken! Bad data!\n", false},
                 {"02000000 ffffffff 00000000", "a/ElementOffsets.dat", false}};
    for (const auto& bad : cases) {
        writeBytes(path("a/ElementOffsets.dat"), fromHex(bad.table));
        EXPECT_THAT(startAndReadLog(), HasSubstr(bad.logged));
        EXPECT_EQ(chart->isFormatUpdateRequired(), bad.needsUpdate);
        EXPECT_EQ(chart->getStaticElementCount(), 1);
        // A package without usable offsets still keeps its place, so the IDs of "b" do not move.
        EXPECT_EQ(getName(secondPackage), "B0");
    }
}

TEST_F(Packages, GoOnAfterARecordThatCannotBeRead) {
    installTwo();
    const std::string file = path("a/Elements.dat"), bytes = readBytes(file);
    writeBytes(file, "\x0A" + bytes.substr(1));  // no such type
    start();
    EXPECT_FALSE(chart->getChartElement(0));
    // Records are found through the table of offsets, so a bad one does not hide the next. In the
    // leaf it keeps its place with 255 in each part of its info.
    EXPECT_EQ(getName(1), "a1");
    EXPECT_EQ(chart->getLeaf(homeLeaf)->getElementInfos().at(0), (ElementInfo{255, 255, 255}));

    writeBytes(file, bytes);
    start();
    // The last record loses its final byte after the start, so reading it fails while the first is
    // still complete.
    fs::resize_file(file, bytes.size() - 1);  // while it is open
    EXPECT_FALSE(chart->getChartElement(1));
    EXPECT_EQ(getName(0), "A0");
}

// The parameter is the name of the file to damage, without its ending.
class DamagedPackage : public Packages, public testing::WithParamInterface<const char*> {};

TEST_P(DamagedPackage, IsNamedAndLeavesTheOthersAlone) {
    installTwo();
    // AreaLeafesAcc.dat does not exist until a start has computed it, so this must come before the
    // file is read.
    start();
    const std::string file = path(std::string("a/") + GetParam() + ".dat"), bytes = readBytes(file);
    // The searches use Contains, because what can still be read of the damaged package may be
    // among the results.
    const auto expectOtherPackage = [this] {
        EXPECT_EQ(getName(secondPackage), "B0");
        EXPECT_THAT(find("B0"), testing::Contains(secondPackage));
        EXPECT_THAT(chart->findChartElementsInVicinity(homePosition, 1, false, true),
                    testing::Contains(secondPackage));
    };
    const std::string staticData = readBytes(path("a/AreaLeafesAcc.dat"));
    const auto startWith = [&](const std::string& damaged) {
        // The sound static data goes back first. When it is itself the file under test, the second
        // write must win, or the damage would be undone.
        writeBytes(path("a/AreaLeafesAcc.dat"), staticData);
        writeBytes(file, damaged);
        return startAndReadLog();
    };

    for (std::size_t size = 0; size < bytes.size(); ++size) {
        EXPECT_THAT(startWith(bytes.substr(0, size)), HasSubstr(file)) << size;
        expectOtherPackage();
    }
    // The fixed seed repeats the same damage in each run. The log is not checked here, since a
    // changed byte can still make a readable file.
    std::mt19937 random(4);
    for (int i = 0; i < 40; ++i) {
        startWith(corrupt(bytes, random));
        expectOtherPackage();
    }
}

INSTANTIATE_TEST_SUITE_P(Files, DamagedPackage,
                         testing::Values("Elements", "ElementOffsets", "Names", "AreaLeafes",
                                         "AreaLeafesAcc"),
                         [](const auto& info) { return info.param; });
