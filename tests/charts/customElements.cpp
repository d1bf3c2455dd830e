/*
 * Checks the elements that a user adds to a chart, which are kept one to a file, e-1.ini, e-2.ini
 * and so on. An id is the negated number of its file, so custom ids run down from -1 without a
 * gap, while packaged elements start at 0. Calling start() loads the chart from the folder again,
 * and the tests use it to compare what is in memory with what was saved. The later ones damage
 * files, remove them or interrupt the writing, and then expect chart and folder to agree.
 */
#include <sys/resource.h>

#include <csignal>

#include "charts/ChartFolder.h"
#include "charts/elements/POIElement.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
namespace fs = std::filesystem;

class CustomElements : public ChartFolder {
protected:
    CustomElements() { start(); }

    static IniFile makeIni(const std::string& name, ChartPosition position = homePosition) {
        IniFile ini;
        makeWaypoint(name, position).writeToIni(ini);
        return ini;
    }
    bool add(const std::string& name, ChartPosition position = homePosition) {
        // The next id is one below the last, and setting it appends. An id already in use replaces
        // its element instead.
        return chart->setCustomChartElementFromIni(makeIni(name, position), chart->getNextCustomId());
    }
    std::string path(const std::string& name) const { return home.path("customElements/" + name); }

    /// By id from -1 on.
    std::vector<std::string> getNames() {
        std::vector<std::string> names;
        for (int id = -1; id >= -chart->getCustomElementCount(); --id) names.push_back(getName(id));
        return names;
    }
    std::vector<std::string> getFiles() const {
        std::vector<std::string> names;
        // The directory is listed in no particular order, so results with several files are
        // compared unordered.
        for (const auto& entry : fs::directory_iterator(path(""))) names.push_back(entry.path().filename());
        return names;
    }
};

TEST_F(CustomElements, AreFoundByPlaceAndNameAfterEveryChange) {
    const WaypointElement packaged = makeWaypoint("PACKAGED");
    installChartPackage(home, {packaged});
    start();
    const ChartPosition pole{0.25, 89.75};  // leaf 7
    ASSERT_TRUE(add("one") && add("two") && add("three", pole));
    EXPECT_EQ(getName(-2), "two");
    EXPECT_TRUE(chart->setCustomChartElementFromIni(makeIni("second", pole), -2));
    // The last element moves into the freed id: "three" goes from -3 to -1, and "four" then
    // becomes -3.
    EXPECT_TRUE(chart->deleteCustomChartElement(-1));
    EXPECT_TRUE(add("four"));

    // The first pass looks at the chart as changed in memory, the second at the same chart loaded
    // from its files.
    for (int run = 0; run < 2; ++run) {
        EXPECT_THAT(getNames(), ElementsAre("three", "second", "four"));
        // The two at home come before the two at the pole, and at one place the lower id is first.
        EXPECT_THAT(find(""), ElementsAre(-3, 0, -2, -1));
        EXPECT_THAT(getIds(7), UnorderedElementsAre(-1, -2));
        EXPECT_THAT(getIds(), UnorderedElementsAre(-3, 0));
        start();
    }
    EXPECT_THAT(getIds(), ElementsAre(-3, 0));
    EXPECT_TRUE(chart->deleteCustomChartElement(-3));
    EXPECT_THAT(getFiles(), UnorderedElementsAre("e-1.ini", "e-2.ini"));
}

TEST_F(CustomElements, AreFoundInAnyLetterCase) {
    ASSERT_TRUE(add("Fürth") && add("Österåker") && add("MÜNCHEN") && add("Αθήνα"));
    // The beginning of a name is enough, and "UE" finds "ü".
    const std::pair<int, std::vector<const char*>> cases[] = {{-1, {"FÜRTH", "fürth", "Fü", "FUERTH"}},
                                                              {-2, {"ÖSTERÅKER", "österåker", "Österå"}},
                                                              {-3, {"MÜNCHEN", "münchen", "MüN"}},
                                                              {-4, {"ΑΘΉΝΑ", "αθή"}}};
    for (const auto& [id, texts] : cases)
        for (const char* text : texts) EXPECT_THAT(find(text), ElementsAre(id)) << text;
    // Letters with marks aren't all alike: ö doesn't match ü.
    EXPECT_THAT(find("FÖRTH"), IsEmpty());
}

TEST_F(CustomElements, RefuseOtherIds) {
    ASSERT_TRUE(add("one"));
    // With one element, -1 would replace and -2 append. An id of -3 would leave a gap, and from 0
    // on the ids aren't custom ones.
    for (const int id : {0, 1, -3}) EXPECT_FALSE(chart->setCustomChartElementFromIni(makeIni("x"), id));
    for (const int id : {0, -2}) EXPECT_FALSE(chart->deleteCustomChartElement(id));
    // 0 reports failure, as it can't be a custom id.
    EXPECT_EQ(chart->addCustomChartElement(nullptr), 0);
    EXPECT_THAT(getFiles(), ElementsAre("e-1.ini"));
}

TEST_F(CustomElements, MayBeMadeElsewhere) {
    EXPECT_EQ(chart->addCustomChartElement(std::make_unique<POIElement>()), -1);  // writes no "Type"
    EXPECT_EQ(chart->addCustomChartElement(std::make_unique<WaypointElement>(makeWaypoint("FIX"))), -2);
    EXPECT_THAT(getIds(), ElementsAre(-2));
    // An element handed over as an object is on the map at once, but its name is found only after
    // the next start.
    EXPECT_THAT(find("FIX"), IsEmpty());
    start();
    EXPECT_EQ(chart->getChartElement(-1)->getType(), IChartElement::POI);
    EXPECT_THAT(find("FIX"), ElementsAre(-2));
}

TEST_F(CustomElements, BehindAGapAreNotLoadedButKept) {
    ASSERT_TRUE(add("one") && add("two") && add("three"));
    // Loading ends at this file, so "three" behind it isn't loaded either.
    writeBytes(path("e-2.ini"), "Type = mark\n");
    start();
    EXPECT_THAT(getNames(), ElementsAre("one"));
    ASSERT_TRUE(add("new") && add("newer"));
    EXPECT_THAT(getNames(), ElementsAre("one", "new", "newer"));
    // The new elements need the names e-2.ini and e-3.ini, so the files that were there are set
    // aside under another name.
    EXPECT_EQ(readBytes(path("e-2.old.ini")), "Type = mark\n");
    EXPECT_EQ(IniFile(path("e-3.old.ini")).get("", "Ident"), "three");
}

TEST_F(CustomElements, AreRefusedUnlessTheyAreOnEarth) {
    ASSERT_TRUE(add("one") && add("two") && add("three"));
    // A letter behind the number, a latitude beyond 90 and a missing latitude. Such a file keeps
    // its id with no element behind it, so that "three" remains -3.
    for (const char* const place : {"Long = 8.5E\nLat = 49", "Long = 8.5\nLat = 480993", "Long = 8.5"}) {
        writeBytes(path("e-2.ini"), std::string("Type = WAYPOINT\nIdent = two\n") + place);
        start();
        EXPECT_EQ(chart->getCustomElementCount(), 3) << "the others stay";
        EXPECT_FALSE(chart->getChartElement(-2)) << place;
        EXPECT_FALSE(chart->setCustomChartElementFromIni(IniFile(path("e-2.ini")), -4)) << place;
        EXPECT_EQ(getName(-3), "three");
    }
}

TEST_F(CustomElements, WhoseFileIsGoneCanBeDeleted) {
    ASSERT_TRUE(add("one") && add("two") && add("three"));
    fs::remove(path("e-1.ini"));
    // The file of the last element is renamed to e-1.ini, which works whether or not there was
    // one.
    EXPECT_TRUE(chart->deleteCustomChartElement(-1));
    EXPECT_THAT(getNames(), ElementsAre("three", "two"));

    fs::remove(path("e-2.ini"));
    EXPECT_FALSE(chart->deleteCustomChartElement(-1));  // nothing could take its place
    EXPECT_TRUE(chart->deleteCustomChartElement(-2));
    EXPECT_THAT(getNames(), ElementsAre("three"));
}

/// No file can grow beyond a few bytes. Who tries is killed, unless that signal is ignored.
static void fillDisk() {
    // The limit holds for the whole process and isn't lifted again, so this is called only in the
    // child process of a death test.
    const rlimit limit{10, RLIM_INFINITY};
    setrlimit(RLIMIT_FSIZE, &limit);
}

TEST_F(CustomElements, SurviveAFullDisk) {
    ASSERT_TRUE(add("one") && add("two"));
    writeBytes(path("e-3.ini"), "damaged");
    // Runs in a forked child: its memory is lost afterwards, but what it does to the folder stays
    // for the parent to load.
    const auto change = [this] {
        std::signal(SIGXFSZ, SIG_IGN);
        fillDisk();
        // With the signal ignored, writing fails with an error instead. All three ways to save
        // have to report that, since the first success would end the chain.
        const bool saved = add("three") || chart->setCustomChartElementFromIni(makeIni("first"), -1) ||
                           chart->addCustomChartElement(std::make_unique<POIElement>()) != 0;
        const bool unchanged = getNames() == std::vector<std::string>{"one", "two"} && find("").size() == 2;
        // Deleting the last element has to work on a full disk, as it moves no other. _Exit leaves
        // without running the destructors of the copied fixture.
        std::_Exit(!saved && unchanged && chart->deleteCustomChartElement(-2) ? 0 : 1);
    };
    GTEST_FLAG_SET(death_test_style, "fast");  // in this very folder
    EXPECT_EXIT(change(), testing::ExitedWithCode(0), "");
    start();
    EXPECT_THAT(getNames(), ElementsAre("one"));
    EXPECT_THAT(getFiles(), UnorderedElementsAre("e-1.ini", "e-3.ini"));
}

TEST_F(CustomElements, SurviveAKillWhileOneIsWritten) {
    ASSERT_TRUE(add("one") && add("two"));
    GTEST_FLAG_SET(death_test_style, "fast");
    // -1 replaces an element and -3 appends one. The old state has to survive in both cases, so a
    // half-written file must not count.
    for (const int id : {-1, -3}) {
        const auto save = [this, id] {
            // Turns the signal for the exceeded limit into a kill that can't be caught, in the
            // middle of the write.
            std::signal(SIGXFSZ, [](int) { std::raise(SIGKILL); });
            fillDisk();
            return chart->setCustomChartElementFromIni(makeIni("new"), id);
        };
        EXPECT_EXIT(save(), testing::KilledBySignal(SIGKILL), "");
        start();
        EXPECT_THAT(getNames(), ElementsAre("one", "two"));
    }
}
