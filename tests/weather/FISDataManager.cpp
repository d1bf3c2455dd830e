/*
 * Feeds textual weather reports to the manager and checks what it keeps, replaces, announces and
 * forgets. Texts come in directly, or packed into uplinks that a sensor or a recording delivers;
 * they are split, assigned to an airport and compared by their time of issue with the report
 * already held. That comparison also needs the present time, which the manager learns from the
 * sensors it is registered with, and it has to cope without one. Airport 1 is XAAA, 2 is XBBB and
 * 3 is XCCC, whereas XZZZ is unknown. The last test is about weather layers and shares nothing
 * with the others.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "devices/logs/LogFileForwarder.h"
#include "devices/logs/LogFileSensor.h"
#include "foundation/text/UnitConverter.h"
#include "panels/instruments/Flight.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/SensorDataFactory.h"
#include "support/TemporaryFolder.h"
#include "support/corruption.h"
#include "tools/receiver/textUplink.h"
#include "weather/Forecaster.h"
#include "weather/reports/Metar.h"
#include "weather/sources/textProducts.h"

using testing::ElementsAre;
using testing::StartsWith;

TEST(FISDataManager, TakesMetarsAndTafsOfKnownAirports) {
    // The closing = is dropped, runs of white space shrink to one space, and FM begins a new line
    // in a forecast. An empty expectation means that nothing was stored: for lower case, an
    // unknown airport, another product, or a keyword that isn't at the start.
    const struct {
        const char *product, *metar, *taf;
    } cases[] = {
        {"METAR  XAAA 121750Z 27015KT=", "METAR XAAA 121750Z 27015KT", ""},
        {"METAR XAAA 121750Z -RA\n     Q1013=\n", "METAR XAAA 121750Z -RA Q1013", ""},
        {"TAF XAAA 121130Z CAVOK FM121800 BR", "", "TAF XAAA 121130Z CAVOK\nFM121800 BR"},
        {"TAF AMD XAAA 121130Z", "", "TAF AMD XAAA 121130Z"},
        {"TAF.AMD XAAA 121130Z", "", "TAF AMD XAAA 121130Z"},
        {"METAR COR XAAA 121750Z", "METAR COR XAAA 121750Z", ""},
        {"SPECI XAAA 121759Z FG=", "SPECI XAAA 121759Z FG", ""},
        {"METAR xaaa 121750Z", "", ""},
        {"METAR XZZZ 121750Z", "", ""},
        {"PIREP XAAA 121750Z", "", ""},
        {"TEMPO METAR XAAA", "", ""},
        {"METAR", "", ""},
        {"TAF   ", "", ""},
        {"", "", ""},
    };
    for (const auto& [product, metar, taf] : cases) {
        // A new one for each case, since a report left from an earlier case could pass for the
        // result of this one.
        Forecaster weather;
        weather.manager.addTextFISData(product);
        EXPECT_EQ(weather.getMetar(1), metar) << product;
        EXPECT_EQ(weather.getTaf(1), taf) << product;
    }
}

TEST(FISDataManager, KeepsTheLatestReportWhicheverComesLast) {
    // 010020Z follows 312350Z, as the days start again with the month. At equal times a correction
    // beats the plain report even if it comes first, and CCB beats CCA. AMD makes an amendment
    // only in the heading: in AMD NOT SKED at the end it is a remark.
    const struct {
        const char *first, *second;
        bool isSecondKept;
    } cases[] = {
        {"SPECI XAAA 121809Z FG", "METAR XAAA 121800Z CLR", false},
        {"METAR XAAA 121800Z CLR", "SPECI XAAA 121809Z FG", true},
        {"METAR XAAA 312350Z", "METAR XAAA 010020Z", true},
        {"METAR XAAA 010020Z", "METAR XAAA 302350Z", false},
        {"METAR XAAA 121800Z", "METAR COR XAAA 121800Z", true},
        {"METAR XAAA 121800Z AUTO COR 27005KT", "METAR XAAA 121800Z AUTO 27005KT", false},
        {"METAR XAAA 121800Z CCB 27005KT", "METAR XAAA 121800Z CCA 27005KT", false},
        {"TAF.AMD XAAA 121740Z 1218/1318", "TAF XAAA 121740Z 1218/1318", false},
        {"TAF XAAA 121740Z 1218/1318 AMD NOT SKED", "TAF XAAA 121740Z 1218/1318", true},
        {"TAF AMD XAAA 1218/1318", "TAF XAAA 1215/1315", false},
        // The first one's date can't be right. Without a time, nobody knows.
        {"METAR XAAA 131800Z", "METAR XAAA 121900Z", true},
        {"METAR XAAA 121800Z", "METAR XAAA 27005KT", true},
        {"METAR XAAA 27005KT", "METAR XAAA 121800Z", true},
    };
    for (const auto& [first, second, isSecondKept] : cases) {
        Forecaster kept, expected;
        kept.manager.addTextFISData(first);
        kept.manager.addTextFISData(second);
        // Gets only the report that should survive. Joining observation and forecast lets one
        // comparison serve both kinds.
        expected.manager.addTextFISData(isSecondKept ? second : first);
        EXPECT_EQ(kept.getMetar(1) + kept.getTaf(1), expected.getMetar(1) + expected.getTaf(1)) << first;
    }
}

TEST(ReportIssue, KeepsNoRightTimeAwayWithOneToCome) {
    const ReportIssue now{{{12, 18, 0}}}, mistaken{{{12, 23, 0}}}, early{{{12, 19, 0}}};
    // 18:05, so 23:00 is almost 5 hours ahead and can't be right, while 19:00 is only 55 minutes
    // ahead and is accepted. Otherwise one wrong time would lock out the right reports until it is
    // reached.
    constexpr int utcMinute = 18 * 60 + 5;
    EXPECT_TRUE(now.isOlderThan(mistaken, {})) << "nobody has told the time";
    EXPECT_FALSE(now.isOlderThan(mistaken, utcMinute));
    EXPECT_TRUE(now.isOlderThan(early, utcMinute));
}

TEST(ReportIssue, IsOutdatedWhenTwoHourlyReportsAreMissing) {
    constexpr int utcMinute = 30;  // after midnight
    // Seen from 00:30, 22:30 is exactly 120 minutes ago and still holds, 22:20 is 130 minutes ago
    // and doesn't. 01:00 counts as half an hour ahead, not as 23 and a half hours old.
    const std::pair<ReportIssue::Time, bool> cases[] = {{{12, 0, 20}, false},
                                                        {{12, 1, 0}, false},
                                                        {{11, 22, 30}, false},
                                                        {{11, 22, 20}, true},
                                                        {{11, 9, 0}, true}};
    for (const auto& [time, isOutdated] : cases) {
        EXPECT_EQ(ReportIssue{time}.isOutdated(utcMinute), isOutdated) << time.hour;
        EXPECT_FALSE(ReportIssue{time}.isOutdated({})) << "nobody has told the time";
    }
}

TEST(ReportIssue, TellsYesterdayFromTodayByTheDate) {
    using namespace std::chrono_literals;
    // The time of day alone would mislead: at 10:00 on the 13th, 9:50 looks 10 minutes old, but
    // with the 12th as its day it is a day older. Hour 24 of the 30th is the midnight that begins
    // the 1st, hour 0 of the 30th the one a day before. In 2028 February has 29 days, so the 28th
    // is no longer the day before March.
    const struct {
        std::chrono::year_month_day today;
        int hour, minute;
        ReportIssue::Time report;
        bool isOutdated;
    } cases[] = {
        {2026y / 5 / 13, 10, 0, {13, 9, 50}, false},
        {2026y / 5 / 13, 10, 0, {12, 9, 50}, true},
        {2026y / 5 / 13, 10, 0, {9, 10, 20}, true},
        {2026y / 5 / 13, 10, 0, {14, 9, 50}, false},  // in doubt: this can't be
        // Around midnight and the end of a month.
        {2026y / 5 / 1, 0, 10, {30, 23, 50}, false},
        {2026y / 5 / 1, 0, 10, {30, 24, 0}, false},
        {2026y / 5 / 1, 0, 10, {29, 23, 50}, true},
        {2026y / 5 / 1, 0, 10, {30, 0, 0}, true},
        {2028y / 3 / 1, 0, 10, {29, 23, 50}, false},
        {2028y / 3 / 1, 0, 10, {28, 23, 50}, true},
        {2026y / 12 / 31, 23, 30, {1, 0, 0}, false},
        {2026y / 12 / 31, 23, 30, {31, 0, 0}, true},
        {2026y / 12 / 30, 0, 0, {30, 23, 50}, false},  // the receiver tells the new date in its next sentence
    };
    for (const auto& c : cases)
        EXPECT_EQ(ReportIssue{c.report}.isOutdated(c.hour * 60 + c.minute, c.today), c.isOutdated)
            << "case " << &c - cases;

    // At 6:00 on the 13th the amendment is 12 hours and 20 minutes old. Its age must not make it
    // lose to the still older original.
    const ReportIssue amended{{{12, 17, 40}}}, original{{{12, 11, 30}}};
    EXPECT_TRUE(original.isOlderThan(amended, 6 * 60, 2026y / 5 / 13)) << "forecasts hold into the next day";
}

TEST(FISDataManager, TakesNoWeatherOfYesterdayForThatOfNow) {
    // It is 10:30 when the receiver reports. A time without a day, or a receiver without a date,
    // leaves only the time of day to judge by. The date runs on while the receiver is silent: from
    // the 12th, three days later, it is the 15th, and the report of that day is current.
    const struct {
        const char* report;
        int day;  // as the receiver tells it; 0: it doesn't
        double silentSecs;
        bool isReceiver, isCurrent;
    } cases[] = {
        {"METAR XAAA 121000Z", 12, 0, true, true},
        {"METAR XAAA 121000Z", 13, 0, true, false},
        {"METAR XAAA 1000Z", 13, 0, true, true},
        {"METAR XAAA 121000Z", 0, 0, true, true},
        {"METAR XAAA 121000Z", 13, 0, false, true},
        {"METAR XAAA 121000Z", 12, 24 * 3600, true, false},
        {"METAR XAAA 151000Z", 12, 3 * 24 * 3600, true, true},
    };
    const units::UnitConverter unitConverter(true);
    for (const auto& c : cases) {
        Flight flight(unitConverter);
        Forecaster weather;
        // Through this the manager gets to know the time; without it, no report could be found
        // outdated.
        flight.sensors.registerSensorDataReceiver(weather.manager);
        // The time of a sensor that isn't real is not taken, so the old report stays current in
        // that case.
        flight.sensor->isReal = c.isReceiver;
        GPS_Data fix;
        fix.setTimeOfDay(10.5 * 3600);
        fix.dateAvailable = c.day != 0;
        std::tie(fix.day, fix.month, fix.year) = std::tuple(c.day, 5, 26);
        flight.measure(fix);
        // Passes after the fix and before the report, so the manager has to carry the last known
        // time forward by itself.
        flight.pass(c.silentSecs);
        weather.manager.addTextFISData(c.report);
        EXPECT_EQ(weather.manager.findCurrentMetar(1) != nullptr, c.isCurrent) << "case " << &c - cases;
    }
}

TEST(FISDataManager, AnnouncesReportsAtMostEveryTenSeconds) {
    Forecaster weather;
    weather.manager.update(1);
    weather.manager.addTextFISData("METAR XAAA 121750Z");
    weather.manager.update(2);
    EXPECT_THAT(weather.notices, ElementsAre(true));

    weather.manager.addTextFISData("TAF XAAA 121130Z");
    weather.manager.addTextFISData("METAR XAAA 121820Z");
    // Exactly 10 seconds after the last notice is still too early. The two new reports wait and
    // share the notice at 12.1, and the update at 30 has nothing left to announce.
    weather.manager.update(12);
    EXPECT_THAT(weather.notices, ElementsAre(true));
    weather.manager.update(12.1);
    weather.manager.update(30);
    EXPECT_THAT(weather.notices, ElementsAre(true, true)) << "the forecast was new, though not the last";
    EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121820Z");
    weather.manager.addTextFISData("METAR XAAA 121850Z");
    weather.manager.update(50);
    // The flag is false here, as this report merely replaces an observation the airport already
    // had. Before, the airport's first forecast was among the reports.
    EXPECT_THAT(weather.notices, ElementsAre(true, true, false));
    EXPECT_EQ(weather.getTaf(1), "TAF XAAA 121130Z");
}

TEST(FISDataManager, ForgetsTheAirportUnusedForLongestAndAllWithTheChart) {
    Forecaster weather;
    const Metar report(splitReport("XAAA 121750Z"));
    // All get the same time, so only the order of use can decide which one has to go.
    for (int id = 0; id < 1000; ++id) weather.manager.addReport(id, report, 0);
    // This lookup is itself a use: it makes airport 1 the one unused for longest, and thus the one
    // that the next report drives out.
    EXPECT_TRUE(weather.manager.getCachedFISData(0));
    weather.manager.addReport(1000, report, 0);
    EXPECT_TRUE(weather.manager.getCachedFISData(0));
    EXPECT_FALSE(weather.manager.getCachedFISData(1));

    weather.manager.OnChartChanged();
    EXPECT_FALSE(weather.manager.getCachedFISData(0));
}

TEST(FISDataManager, ForgetsTheWeatherOfARecordingWithIt) {
    const TemporaryFolder folder;
    RecordingHost host;
    const units::UnitConverter unitConverter(true);
    SensorManager sensors(host, unitConverter);
    addSensorDataFactories(sensors);
    double nowSecs = 100;
    const SensorClock clock{[&nowSecs] { return nowSecs; }};
    const std::string path = folder.path("flight.dat");
    TestSensor past("receiver");
    past.add(UATUplink_Data()).packages = {makeTextUplink({"METAR XAAA 121750Z"})};
    {
        // Lives in a block of its own, so that the recording is finished before it is played.
        LogFileForwarder recorder(host, path, {{ISensorData::UAT_UPLINK, &past}}, clock);
        ++nowSecs;
        recorder.forward(past);
        for (const char* later : {"METAR XAAA 121850Z", "METAR XBBB 121850Z"}) {
            // Each step of the clock gives the reports their own place in the recording: 1, 2 and
            // 3 seconds after its start.
            ++nowSecs;
            past.add(UATUplink_Data()).packages = {makeTextUplink({later})};
            recorder.forward(past);
        }
    }

    struct Factory : TestSensorFactory {
        std::unique_ptr<ISensor> Create() override { return create(); }
        // Can be exchanged, so that the same settings create a different sensor each time they are
        // loaded.
        std::function<std::unique_ptr<ISensor>()> create;
    };
    auto owned = std::make_unique<Factory>();
    // Ownership goes to the sensor manager below; the reference remains valid as long as that
    // manager keeps the factory.
    Factory& factory = *owned;
    sensors.addSensorFactory(std::move(owned));
    Forecaster weather;
    sensors.registerSensorDataReceiver(weather.manager);
    const auto use = [&](std::function<std::unique_ptr<ISensor>()> create) {
        factory.create = std::move(create);
        IniFile ini;
        ini.setFromString("SensorCount = 2\nD18 = 1\n[S1]\nFactoryIndex = 0\n");
        sensors.loadSensorSettingsFromIni(ini);
        // The clock has to move on before the update, since the first report is one second into
        // the recording.
        ++nowSecs;
        sensors.Update();
    };
    const auto makeReceiver = [](const char* report) {
        auto receiver = std::make_unique<TestSensor>("receiver");
        receiver->add(UATUplink_Data()).packages = {makeTextUplink({report})};
        return receiver;
    };

    use([&] { return std::make_unique<LogFileSensor>(host, sensors, path, ISensor::GOOD, clock); });
    EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121750Z");
    // Now 3 seconds in: the last two reports have both become due since the previous update, and
    // neither may be lost.
    nowSecs += 2;
    sensors.Update();
    EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121850Z");
    EXPECT_EQ(weather.getMetar(2), "METAR XBBB 121850Z") << "both in one frame";
    nowSecs += 0.5;
    sensors.Update();
    // The older report would lose to that of 18:50 by its time, so the start of a new round has to
    // clear what the recording has brought.
    EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121750Z") << "in the second round";
    EXPECT_EQ(weather.getMetar(2), "") << "it is still to come";
    nowSecs += 2;
    sensors.Update();
    use([&] { return makeReceiver("METAR XBBB 131750Z"); });
    use([&] { return makeReceiver("METAR XCCC 131750Z"); });
    EXPECT_EQ(weather.getMetar(1), "");
    // Reports of a receiver outlast its replacement by the next one, unlike those of the
    // recording, of which airport 1 keeps nothing.
    EXPECT_EQ(weather.getMetar(2), "METAR XBBB 131750Z");
    EXPECT_EQ(weather.getMetar(3), "METAR XCCC 131750Z");
    weather.manager.update(1);
    EXPECT_THAT(weather.notices, ElementsAre(true));
}

TEST(CachedFISData, IsValidForFiveMinutes) {
    // Stored at 100, so it holds up to but not including 400. An unknown time, NaN, makes it
    // invalid.
    const CachedFISData entry(100);
    EXPECT_TRUE(entry.isValid(399.9));
    EXPECT_FALSE(entry.isValid(400));
    EXPECT_FALSE(entry.isValid(NAN));
}

TEST(CachedFISData, PutsTheWantedReportsOnThePage) {
    Forecaster weather;
    weather.manager.addTextFISData("TAF XAAA");
    weather.manager.addTextFISData("METAR XAAA");
    const CachedFISData* entry = weather.manager.getCachedFISData(1);
    // Here \\n is a backslash and an n for the page, whereas \n is a real line break inside the
    // quoted text. The forecast was added first, yet the observation leads, and a backslash joins
    // the two only if both are wanted.
    const std::string metar = "\\T\"METAR XAAA\n\"\\n", taf = "\\T\"TAF XAAA\n\"\\n";
    EXPECT_EQ(calcHTITranslation(entry, true, true, true), metar + '\\' + taf);
    EXPECT_EQ(calcHTITranslation(entry, true, false, true), metar);
    EXPECT_EQ(calcHTITranslation(entry, false, true, true), taf);
    EXPECT_EQ(calcHTITranslation(entry, false, false, true), "");
    EXPECT_EQ(calcHTITranslation(nullptr, true, true, true), "");
}

TEST(TextProducts, AreReadUpToTheEndOfAnUplink) {
    UATUplinkPackage uplink = makeTextUplink({"METAR XAAA 121750Z", "TAF XBBB 121130Z"});
    EXPECT_THAT(readTextProducts(uplink, true),
                ElementsAre(StartsWith("METAR XAAA 121750Z"), "TAF XBBB 121130Z"));
    // The full size of an uplink: what follows the last frame must not be read as another product.
    uplink.resize(432);
    // These four bits are the type of the frame; its length is left as it was, so the reader can
    // step over it to the second one.
    uplink[9] |= 15;  // the first frame is no FIS-B now
    EXPECT_THAT(readTextProducts(uplink, true), ElementsAre("TAF XBBB 121130Z"));
    testing::internal::CaptureStdout();
    EXPECT_THAT(readTextProducts(uplink, false), ElementsAre("TAF XBBB 121130Z"));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
    // Cut off within the first frame, within its head, right before it, and altogether empty.
    for (const std::size_t size : {12, 9, 8, 0}) {
        uplink.resize(size);
        EXPECT_THAT(readTextProducts(uplink, true), ElementsAre()) << size;
    }
}

TEST(TextProducts, OfDamagedUplinksDoNoHarm) {
    const UATUplinkPackage sound = makeTextUplink(
        {"METAR XAAA 121750Z 27015G25KT 1 1/2SM -RA BKN008 M05/M10 A2992=", "TAF XAAA 1212/1312 TEMPO FG"});
    // The fixed seed makes the damage the same in every run, so a failure can be repeated.
    std::mt19937 random(16);
    // Shared by all rounds, so damaged reports also meet those already stored.
    Forecaster weather;
    testing::internal::CaptureStdout();
    for (int i = 0; i < 1000; ++i) {
        // Made from the sound uplink each time, so the damage doesn't pile up until nothing is
        // readable.
        const std::string bytes = corrupt({sound.begin(), sound.end()}, random);
        for (const std::string& text : readTextProducts({bytes.begin(), bytes.end()}, true))
            weather.manager.addTextFISData(text);
        // The airport may have no entry yet; the translation of a null entry is empty.
        calcHTITranslation(weather.manager.getCachedFISData(1), true, true, false);
    }
    testing::internal::GetCapturedStdout();
    // At least one observation has to get through, or the loop would have tested little.
    EXPECT_THAT(weather.getMetar(1), StartsWith("METAR XAAA"));
}

namespace {

struct NumberedLayer : IWeatherLayer {
    explicit NumberedLayer(int type) : type(Type{type}) {}
    Type getType() const override { return type; }
    const Type type;
};

struct ListingLayerRenderer : IWeatherLayerRenderer {
    void render(Map2D*, IWeatherLayer& layer, const ChartPosition&, const ChartPosition&, double) override {
        drawn.push_back(&layer);
    }
    std::vector<IWeatherLayer*> drawn;
};

}  // namespace

TEST(WeatherLayers, DrawsTheVisibleOnesThatHaveARenderer) {
    WeatherLayers layers;
    // Three layers share type 1, for which there will be a renderer; type 2 gets none, so its
    // layer has to be skipped.
    for (const char* name : {"rain", "hidden", "ice"})
        layers.registerWeatherLayer(name, std::make_unique<NumberedLayer>(1));
    layers.registerWeatherLayer("odd", std::make_unique<NumberedLayer>(2));
    auto renderer = std::make_unique<ListingLayerRenderer>();
    // Taken before the renderer is handed over. The move leaves the object where it is, so the
    // list can still be read while the layers own it.
    const auto& drawn = renderer->drawn;
    layers.setWeatherLayerRenderer(IWeatherLayer::Type{1}, std::move(renderer));
    layers.setWeatherLayerVisible("hidden", false);
    layers.setWeatherLayerVisible("unknown", true);

    layers.renderWeatherLayers(nullptr, {}, {}, 1);
    // The order counts as well: ice comes before rain, although rain was registered first.
    EXPECT_THAT(drawn, ElementsAre(layers.getWeatherLayer("ice"), layers.getWeatherLayer("rain")));
    EXPECT_FALSE(layers.isWeatherLayerVisible("unknown"));
}
