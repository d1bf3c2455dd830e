#include <gmock/gmock.h>

#include "charts/IChartElementSource.h"
#include "charts/elements/WaypointElement.h"
#include "foundation/geo/units.h"
#include "procedures/TestPlan.h"
#include "procedures/holding/HoldingProcedure.h"
#include "procedures/places.h"
#include "procedures/plan/SavedFlightPlans.h"
#include "procedures/profile/sampleRoute.h"
#include "procedures/search/RecentList.h"
#include "support/TemporaryFolder.h"
#include "terrain/PointCall.h"

using testing::ElementsAre;

static std::unique_ptr<IProcedure> leg(char name, CourseList list = {}) {
    return std::make_unique<DrawnProcedure>(std::move(list), std::string(1, name));
}

/// A letter for each leg, the current one in upper case.
static std::string spell(const FlightPlan& plan) {
    std::string text;
    for (const auto& each : plan.getProcedures())
        text += static_cast<char>(each.get() == plan.getCurrentProcedure() ? std::toupper(each->getName()[0])
                                                                           : each->getName()[0]);
    return text;
}

static IProcedure* nth(const FlightPlan& plan, int index) {
    return std::next(plan.getProcedures().begin(), index)->get();
}

TEST(FlightPlan, IsEdited) {
    using Edit = std::function<void(FlightPlan&)>;
    const Edit add = [](auto& p) { p.addProcedure(leg('x')); };
    const Edit after = [](auto& p) { p.addProcedureAfterCurrent(leg('x')); };
    const Edit before = [](auto& p) { p.addProcedureBeforeCurrent(leg('x')); };
    const Edit replace = [](auto& p) { p.replaceCurrentProcedure(leg('x')); };
    const auto beforeLeg = [](int i) -> Edit {
        return [i](auto& p) { p.addProcedureBeforeOther(leg('x'), i < 0 ? nullptr : nth(p, i)); };
    };
    const auto remove = [](int i) -> Edit {
        return [i](auto& p) { p.deleteProcedure(i < 0 ? nullptr : nth(p, i)); };
    };
    const auto select = [](int i) -> Edit { return [i](auto& p) { p.setCurrentProcedure(i); }; };
    const Edit removeCurrent = &FlightPlan::deleteCurrentProcedure,
               removeAll = &FlightPlan::deleteAllProcedures;
    const Edit next = &FlightPlan::nextProcedure, previous = &FlightPlan::previousProcedure;
    const Edit up = &FlightPlan::moveCurrentProcedureBackwards,
               down = &FlightPlan::moveCurrentProcedureForwards;
    const struct {
        std::string plan;
        Edit edit;
        std::string result;
        int changes;
    } cases[] = {{"aBc", add, "abcX", 1},
                 {"aBc", after, "abXc", 1},
                 {"", after, "X", 1},
                 {"aBc", before, "aXbc", 1},
                 {"", before, "X", 1},
                 {"aBc", replace, "aXc", 1},
                 {"abC", replace, "abX", 1},
                 {"", replace, "X", 1},
                 {"aBc", beforeLeg(2), "aBxc", 1},
                 {"aBc", beforeLeg(1), "aXbc", 1},
                 {"aBc", beforeLeg(0), "Xabc", 1},
                 {"aBc", beforeLeg(-1), "aBcx", 1},
                 {"", beforeLeg(-1), "X", 1},
                 {"abC", removeCurrent, "aB", 1},
                 {"Abc", removeCurrent, "Bc", 1},
                 {"A", removeCurrent, "", 1},
                 {"", removeCurrent, "", 0},
                 {"aBc", remove(0), "Bc", 1},
                 {"aBc", remove(-1), "aBc", 0},
                 {"aBc", removeAll, "", 1},
                 {"", removeAll, "", 1},
                 {"aBc", next, "abC", 1},
                 {"abC", next, "abC", 0},
                 {"", next, "", 0},
                 {"aBc", previous, "Abc", 1},
                 {"Abc", previous, "Abc", 0},
                 {"aBc", select(2), "abC", 0},
                 {"aBc", select(-1), "Abc", 0},
                 {"aBc", select(3), "aBc", 0},
                 {"", select(-1), "", 0},
                 {"aBc", up, "Bac", 0},
                 {"Abc", up, "Abc", 0},
                 {"", up, "", 0},
                 {"aBc", down, "acB", 0},
                 {"abC", down, "abC", 0},
                 {"", down, "", 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        TestPlan plan;
        for (const char name : c.plan) {
            plan.append(leg(static_cast<char>(std::tolower(name))));
            if (std::isupper(name)) plan.setCurrentProcedure(plan.getProcedureCount() - 1);
        }
        c.edit(plan);
        EXPECT_EQ(spell(plan), c.result);
        EXPECT_EQ(plan.changes, c.changes);
        EXPECT_EQ(plan.getProcedureIterator() == plan.getProcedures().end(), c.result.empty());
        EXPECT_EQ(plan.getCurrentProcedure() == plan.getNullProcedure(), c.result.empty());
    }
}

struct Route : testing::Test {
    /// Northwards, in kilometres.
    void fill(std::initializer_list<double> stops) {
        plan.start = {origin, 1000, 0};
        for (const double km : stops) plan.append(factory.to(at(0, km * 1000)));
    }
    std::vector<long> getStops() const {
        std::vector<long> stops;
        for (const auto& each : plan.getProcedures())
            stops.push_back(std::lround(toFlat(origin, each->getLocationPosition()).Y / 1000));
        return stops;
    }

    PlainFactory factory;
    TestPlan plan;
};

TEST_F(Route, IsChainedFromTheCurrentLegOn) {
    fill({10, 20, 30});
    plan.setCurrentProcedure(1);
    nth(plan, 1)->setLocationAltitude(2000);
    plan.addProcedureBeforeOther(leg('x'), nth(plan, 2));  // has no course list
    ASSERT_TRUE(plan.chainCourseLists());
    EXPECT_TRUE(nth(plan, 0)->getCourseList().empty());
    EXPECT_EQ(nth(plan, 1)->getStartPosition(), origin);
    EXPECT_EQ(nth(plan, 3)->getStartPosition(), at(0, 20000));
    EXPECT_NEAR(nth(plan, 3)->getCourseList().back().altitude, 2000, 1e-6);
}

TEST_F(Route, TakesAStopWhereItStaysShortest) {
    fill({});
    for (const double km : {20, 40, 30, 10}) plan.insertShortest(factory.to(at(0, km * 1000)));
    EXPECT_THAT(getStops(), ElementsAre(10, 20, 30, 40));
    EXPECT_EQ(plan.getCurrentProcedure(), nth(plan, 0));
    EXPECT_EQ(plan.changes, 4);

    plan.setCurrentProcedure(2);
    plan.start->position = at(0, 21000);
    plan.insertShortest(factory.to(at(0, 15000)));  // never among the legs that are flown
    EXPECT_THAT(getStops(), ElementsAre(10, 20, 15, 30, 40));

    plan.start.reset();
    plan.insertShortest(factory.to(at(0, 90000)));
    plan.insertShortest(factory.to(at(0, 35000)));
    EXPECT_THAT(getStops(), ElementsAre(10, 20, 15, 30, 35, 40, 90));
    EXPECT_EQ(plan.getCurrentProcedure(), nth(plan, 2));
}

TEST_F(Route, TakesAStopBeforeTheOnlyDestinationWhileItHasNoStart) {
    for (const double km : {46, -46, 3}) {
        for (const bool isHolding : {false, true}) {
            SCOPED_TRACE(testing::Message() << km << isHolding);
            TestPlan hangar;
            const ChartPosition destination = at(0, km * 1000), stop = at(km * 200, km * 400);
            hangar.insertShortest(
                isHolding ? std::make_unique<HoldingProcedure>(destination, HoldingPattern(), &factory)
                          : factory.to(destination));
            hangar.insertShortest(factory.to(stop));
            EXPECT_EQ(hangar.getCurrentProcedure()->getLocationPosition(), stop);
            EXPECT_EQ(nth(hangar, 1)->getLocationPosition(), destination);

            EXPECT_FALSE(hangar.chainCourseLists());
            EXPECT_EQ(nth(hangar, 1)->getStartPosition(), stop);
            if (isHolding) continue;
            EXPECT_NEAR(nth(hangar, 1)->calcTotalLength() * metresPerNauticalMile,
                        calcDistance2(stop, destination), 5);
        }
    }
}

TEST_F(Route, LosesShortLegsButNotTheCurrentOrUnplannedOnes) {
    for (const auto& [name, metres] : {std::pair('a', 100), {'b', 700}, {'c', 930}})
        plan.append(leg(name, {{origin}, {at(0, metres)}}));
    plan.append(leg('d'));
    EXPECT_TRUE(plan.deleteShortProcedures(0.5));
    EXPECT_FALSE(plan.deleteShortProcedures(0.5));
    EXPECT_EQ(spell(plan), "Acd");
    EXPECT_EQ(plan.changes, 1);
}

TEST_F(Route, IsSampledEvenlyForItsProfile) {
    fill({25, 100});
    EXPECT_FALSE(sampleRoute(plan, 512, nullptr));
    nth(plan, 1)->setLocationAltitude(2500);
    plan.chainCourseLists();
    const std::unique_ptr<PointCall> call = sampleRoute(plan, 512, nullptr);
    EXPECT_NEAR(call->pathLength, 100000, 1);
    EXPECT_NEAR(call->squaredHalfSpacing, 0.0096, 0.0001);
    for (const int i : {0, 1, 300, 511}) EXPECT_TRUE(isAt(call->positions[i], 0, i * 100000.0 / 511));
    EXPECT_NEAR(call->altitudes[100], 1000, 0.1);
    EXPECT_NEAR(call->altitudes[511], 2500, 0.1);
    EXPECT_THAT(call->altitudeMarkers,
                ElementsAre(testing::FieldsAre(128, nth(plan, 0), IProcedure::autoAltitude),
                            testing::FieldsAre(511, nth(plan, 1), 2500)));
}

struct SavedPlans : Route {
    SavedPlans() { factories.push_back(std::make_unique<PlainFactory>()); }
    auto retrieve(const SavedFlightPlans& plans, const std::string& name) {
        return plans.retrieve(name, factories, nullptr);
    }

    TemporaryFolder folder;
    const std::string path = folder.path("fpl.ini");
    std::vector<std::unique_ptr<IProcedureFactory>> factories;
};

TEST_F(SavedPlans, ComeBackFromTheFile) {
    SavedFlightPlans plans(path);
    fill({1, 2, 3});
    plans.insert("A [trip]", plan, nullptr);
    plan.deleteAllProcedures();
    plan.append(factory.to({11.123456, -49.5}));
    plan.append(factory.to(origin, 914.4));
    nth(plan, 1)->checkCourse = false;
    plans.insert("A [trip]", plan, nullptr);
    ASSERT_TRUE(plans.save());

    SavedFlightPlans again(path);
    const IniFile::Section& keys = again.get().getSection("A [trip]");
    EXPECT_EQ(keys.size(), 1 + 2 * 13u);
    const IniFile::Section some{{"cnt", "2"},
                                {"proc[0].name", "Direct"},
                                {"proc[0].loctype", "1"},
                                {"proc[0].locpos.longitude", "11.1235"},
                                {"proc[0].targetAltitude", "auto"}};
    EXPECT_THAT(keys, testing::IsSupersetOf(some));
    const auto legs = retrieve(again, "A [trip]");
    ASSERT_EQ(legs.size(), 2u);
    EXPECT_EQ(legs[0]->getLocationPosition(), (ChartPosition{11.1235, -49.5}));
    EXPECT_EQ(legs[0]->getLocationAltitude(), IProcedure::autoAltitude);
    EXPECT_EQ(legs[1]->getLocationAltitude(), 914.4);
    EXPECT_EQ(legs[1]->targetTurnRate, 2.5);
    EXPECT_TRUE(legs[1]->checkAltitude && !legs[1]->checkCourse);
    EXPECT_EQ(legs[1]->getName(), "Direct: User Position");
    ASSERT_TRUE(again.save());
    EXPECT_FALSE(std::filesystem::exists(folder.path("fpl.old.ini")));
}

TEST_F(SavedPlans, CanBeFlownWhateverTheyHold) {
    SavedFlightPlans plans(path);
    for (const char* number : {"", "nan", "-1e308", "1e9", "1e-320"}) {
        plans.get().setSection("P", {{"cnt", "-1"}, {"proc[0].name", "Loop"}, {"proc[1].name", "Direct"}});
        for (const char* key : {"loctype", "locpos.longitude", "locpos.latitude", "targetTurnRate",
                                "targetGroundSpeed", "targetAltitude"})
            plans.get().set("P", std::string("proc[1].") + key, number);
        const auto legs = retrieve(plans, "P");
        ASSERT_EQ(legs.size(), 1u);
        legs[0]->calculateCourseList(origin, 100, 0);
        legs[0]->updatePosRelated(origin, 100, 0.1, 0);
        EXPECT_TRUE(isSound(legs[0]->getCourseList())) << number;
        EXPECT_TRUE(std::isfinite(legs[0]->bearing + legs[0]->length + legs[0]->crossTrackDistance +
                                  legs[0]->commandedAltitude));
    }
}

TEST_F(SavedPlans, LoseOnlyWhatIsDamagedAndKeepTheDamagedFile) {
    using namespace std::string_literals;
    const std::string text =
        "[A]\ncnt = 1\nno value\n[B]\ncnt = 2\n[C\ncnt = 3\n[D]\ncnt = 4\nx = \0\0\n[E]\ncnt = 5"s;
    writeBytes(path, text);
    SavedFlightPlans plans(path);
    EXPECT_EQ(plans.exportData(), "[A]\ncnt = 1\n\n[B]\ncnt = 2\n\n[D]\ncnt = 4\n\n[E]\ncnt = 5\n\n");
    ASSERT_TRUE(plans.save() && plans.save());
    EXPECT_EQ(readBytes(folder.path("fpl.old.ini")), text);
    EXPECT_EQ(readBytes(path), plans.exportData());
}

TEST_F(SavedPlans, AreImported) {
    SavedFlightPlans plans(path);
    ASSERT_TRUE(plans.importData("[Trip]\ncnt = 1\n", true));
    ASSERT_TRUE(plans.importData("[Trip]\ncnt = 2\nx = 1\n[Home]\ncnt = 3\n", true));
    EXPECT_EQ(readBytes(path), "[Home]\ncnt = 3\n\n[Trip]\ncnt = 1\n\n");
    ASSERT_TRUE(plans.importData("", false));
    EXPECT_EQ(readBytes(path), "");
    EXPECT_FALSE(SavedFlightPlans(folder.path("missing/fpl.ini")).save());
}

TEST(RecentList, KeepsTheLastFifteenChoices) {
    const TemporaryFolder folder;
    RecentList list(folder.path("recent"));
    for (const int id : {7, -9, 7}) list.add(id);
    EXPECT_EQ(readBytes(folder.path("recent")).substr(0, 12),
              std::string("\7\0\0\0\xF7\xFF\xFF\xFF\x81\x69\x67\xFF", 12));
    EXPECT_THAT(RecentList(folder.path("recent")).getIds(), ElementsAre(7, -9));
    for (int id = 100; id < 114; ++id) list.add(id);
    EXPECT_EQ(readBytes(folder.path("recent")).size(), 60u);
    EXPECT_EQ(list.getIds().front(), 113);
    EXPECT_EQ(list.getIds().back(), 7);
}

/// The charts of a disk, whose waypoints count from 0, and one waypoint of the user's own.
class ChartOfDisk : public IChartElementSource {
public:
    explicit ChartOfDisk(const std::vector<std::string>& names) {
        for (const std::string& name : names) elements_.emplace_back().identifier = name;
    }
    IChartElement* getChartElement(int id) override {
        return id == -1 ? &own_ : id >= 0 && id < std::ssize(elements_) ? &elements_[id] : nullptr;
    }
    const IArea* getArea(int) override { return nullptr; }

private:
    std::vector<WaypointElement> elements_;
    WaypointElement own_;
};

TEST(RecentList, HasOnlyWhatWasChosenWhateverDiskIsThere) {
    const TemporaryFolder folder;
    ChartOfDisk west({"A", "B", "C"}), east({"X", "B"}), none({});
    {
        RecentList list(folder.path("recent"));
        for (const int id : {-1, 0, 1, 2}) list.add(id, west.getChartElement(id));
    }
    for (int start = 0; start < 2; ++start) {
        RecentList list(folder.path("recent"));
        for (ChartOfDisk* const disk : {&east, &none, &west}) list.identify(*disk);
        EXPECT_THAT(list.findIn(east), ElementsAre(1, -1));
        EXPECT_THAT(list.findIn(none), ElementsAre(-1));
        EXPECT_THAT(list.findIn(west), ElementsAre(2, 1, 0, -1));
        if (start == 0) list.OnCustomElementDeleted(-2, -2);  // writes it anew
    }

    std::filesystem::remove(folder.path("recent.ini"));  // as an earlier version leaves it
    RecentList list(folder.path("recent"));
    list.identify(west);
    EXPECT_THAT(list.findIn(west), ElementsAre(2, 1, 0, -1));
    EXPECT_THAT(RecentList(folder.path("recent")).findIn(east), ElementsAre(1, -1));
}
