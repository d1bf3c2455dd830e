// From the text of a report to its tokens, its plain language and its summary.

#include <gtest/gtest.h>

#include <random>

#include "gui/ToolkitWindow.h"
#include "gui/hypertext/Document.h"
#include "gui/hypertext/hti.h"
#include "weather/reports/Metar.h"
#include "weather/reports/Taf.h"
#include "weather/reports/plainLanguage.h"

namespace {

// Has one group of each kind that starts a line: FM, TEMPO and PROB.
constexpr char threeLineTaf[] =
    "TAF ABCD 121130Z 1212/1312 24010KT P6SM FEW020 FM121800 27015G25KT 5SM BR "
    "TEMPO 1220/1224 2SM PROB30 1222/1224 TSRA";

// Takes the text the whole way: cut into lines, decoded, put into words. Nothing is added between
// the lines, so the line breaks in the expected texts come from toPlainLanguage itself.
std::string inPlainLanguage(std::string_view report) {
    std::string text;
    for (const DecodedLine& line : decodeLines(splitReport(report))) text += toPlainLanguage(line);
    return text;
}

// Reads any text as a METAR, also one with trend groups. At longitude 0 the solar time equals UTC,
// so tests that don't care about the place can leave it out.
SkyCondition skyOf(std::string_view report, double longitude = 0) {
    return Metar(splitReport(report)).getSkyCondition(longitude);
}

TEST(WeatherReport, IsCutBeforeEachChangeGroup) {
    EXPECT_EQ(Taf(splitReport(threeLineTaf)).tokenToString(),
              "TAF ABCD 121130Z 1212/1312 24010KT P6SM FEW020\nFM121800 27015G25KT 5SM BR\n"
              "TEMPO 1220/1224 2SM\nPROB30 1222/1224 TSRA");
    // A TEMPO or INTER right after PROB belongs to the same line, so it must not be cut off. A
    // change word at the very end still gets a line of its own.
    EXPECT_EQ(splitReport("A PROB30 TEMPO b PROB40 INTER c TEMPO"),
              (AMetarTafBase::Lines{{"A"}, {"PROB30", "TEMPO", "b"}, {"PROB40", "INTER", "c"}, {"TEMPO"}}));
    // The second argument names the separators, so the line break and the tab part tokens here
    // without starting a line. FMX and BECMGX merely begin like change words and stay ordinary
    // tokens.
    EXPECT_EQ(splitReport("  FMX a\r\n\tBECMGX BECMG ", " \t\r\n"),
              (AMetarTafBase::Lines{{"FMX", "a", "BECMGX"}, {"BECMG"}}));
    EXPECT_TRUE(splitReport("  ").empty());
}

// Marks are cut from the ends of a token but not from its middle: _ABCD; becomes ABCD while A_B
// stays. The lone = becomes an empty token, which shows as two blanks in a row.
TEST(WeatherReport, TrimsItsTokensAndKeepsEmptyOnes) {
    const Metar metar(splitReport("_ABCD; A_B = 9999="));
    EXPECT_EQ(metar.tokenToString(), "ABCD A_B  9999");
    // Without its = the last token is a visibility of 9999, which is not reduced.
    EXPECT_FALSE(metar.getSkyCondition(0).reducedVisibility);
}

TEST(WeatherReport, FindsItsStation) {
    // Every text is read as a Taf. The identifier and the station can differ: METAR and SPECI are
    // passed over for the station but not for the identifier, and FMEE, which begins like an FM
    // group, is still found as a station.
    const struct {
        const char *text, *identifier, *station;
    } cases[] = {{"TAF AMD ABCD 121720Z", "ABCD", "ABCD"},
                 {"METAR COR ABCD", "METAR", "ABCD"},
                 {"SPECI ABCD", "SPECI", "ABCD"},
                 {"TAF FMEE 121720Z", "", "FMEE"},
                 {"", "", ""}};
    for (const auto& [text, identifier, station] : cases) {
        EXPECT_EQ(Taf(splitReport(text)).getIdentifier(), identifier) << text;
        EXPECT_EQ(Taf(splitReport(text)).getStation(), station) << text;
    }
}

TEST(WeatherGroups, ArePutIntoPlainLanguage) {
    // Conversions start from the unrounded value: 8 m/s are 15.55kt, shown as 16kt, and 28.8km/h,
    // shown as 29, where 16kt would have given 30. A visibility in statute miles goes through
    // metres: 1 1/2SM is 2414m, hence 1.30NM and 2.4km. Groups that are malformed or out of range,
    // such as a day 52, give no text at all rather than a guess.
    const std::pair<const char*, const char*> cases[] = {
        {"27015G25KT", "Wind from 270° at 15kt (28km/h) gusts: 25kt (46km/h)\n"},
        {"270105G130KT", "Wind from 270° at 105kt (194km/h) gusts: 130kt (241km/h)\n"},
        {"VRB03KT", "Wind variable at 3kt (6km/h)\n"},
        {"24008G12MPS", "Wind from 240° at 16kt (29km/h) gusts: 23kt (43km/h)\n"},
        {"180V240", "Wind variable from 180° to 240°\n"},
        {"0800 BR 5000 HZ", "Visibility 0.43NM (0.8km)\nmist\nhaze\n"},
        {"1 1/2SM BR", "Visibility 1.30NM (2.4km)\nmist\n"},
        {"-RA +TSRA VCSH RERA", "light rain\nheavy thunderstorm rain\nin vicinity shower\nrecent rain\n"},
        {"RA+SN FZFG +FC", "rain heavy snow\nfreezing fog\nheavy funnel cloud tornado waterspout\n"},
        {"FEW020CB", "Cumulonimbus clouds few at 2000feet (610m) AGL\n"},
        {"BKN004TCU", "Clouds broken at 400feet (122m) AGL\n"},
        {"NCD CAVOK", "No significant clouds\nClouds and visibility ok\n"},
        {"TCU CB", "Towering cumulus clouds\nCumulonimbus clouds\n"},
        {"PROB30 TEMPO BECMG", "30% probability:\nTemporary weather changes:\nBecoming:\n"},
        {"2SM BR PROB30 1/2SM FG",
         "Visibility 1.74NM (3.2km)\nmist\n30% probability:\nVisibility 0.43NM (0.8km)\nfog\n"},
        {"TEMPO 3000 PROB40 INTER 0800",
         "Temporary weather changes:\nVisibility 1.62NM (3.0km)\n"
         "40% probability:\nIntermittent weather changes:\nVisibility 0.43NM (0.8km)\n"},
        {"FM0030 27015KT INTER FM2400",
         "Valid from 0:30 UTC\nWind from 270° at 15kt (28km/h)\n"
         "Intermittent weather changes:\nValid from 24:00 UTC\n"},
        {"M05/M10", "Temperature: -5 °C (23 °F) Dewpoint: -10 °C (14 °F)\n"},
        {"A2992", "QNH/Altimeter Setting: 1013mBar 29.92Hg\n"},
        {"120905Z", "Issue time: 09:05 UTC of day 12 of this month\n"},
        {"FM120905", "Valid from 9:05 UTC of day 12 of this month\n"},
        {"1212/1318", "Valid from 12 UTC of day 12 to 18 UTC of day 13 of this month\n"},
        {"121218 X", "Valid from 12 to 18 UTC at day 12 of this month\n"},
        // Neither the station nor the remarks are weather.
        {"WSSS 121750Z", "Issue time: 17:50 UTC of day 12 of this month\n"},
        {"RA RMK PK WND 31029/1639 FM121800 SN", "rain\n"},
        // No groups, or none that is decoded
        {"2701KT ABC05KT 27015GXKT 180V24 4000NE 1/0SM R RAX R-A NSW OVC/// SCT20 VV002 X", ""},
        {"12/ M/05 12/M 31/222 AMD FM12180 PROBABLE 0800", ""},
        {"FEW///TCU ///////// TX33/2308 520002 620304 121225 -1-1-1 FM521800", ""},
    };
    for (const auto& [report, text] : cases) EXPECT_EQ(inPlainLanguage(report), text) << report;
}

TEST(WeatherGroups, GiveVisibilityInMetres) {
    const struct {
        const char *token, *following;
        int metres;
    } cases[] = {{"9999", "", 9999}, {"9999", "FEW020", 9999}, {"10SM", "", 16093},
                 {"P6SM", "", 9656}, {"M1/4SM", "", 402},      {"2400NDV", "FG", 2400},
                 {"1/2SM", "", 805}, {"1", "1/2SM", 2414},     {"5000", "1000", 5000},
                 {"3NM", "", 5556},  {"0/0SM", "", -1},        {"99999999999", "", -1}};
    for (const auto& [token, following, expected] : cases) {
        // No visibility is negative, so -1 marks the refused cases in the table and also shows
        // that a refusal leaves the output untouched.
        int metres = -1;
        EXPECT_EQ(parseVisibility(metres, token, following), expected >= 0) << token;
        EXPECT_EQ(metres, expected) << token;
    }
}

// With true the page has the raw line alone; with false the meaning of each line follows it. The
// pressure is converted from the unit reported, so Q1013 gives 29.91Hg where A2992 above gives
// 29.92.
TEST(WeatherPage, ShowsEachLineWithItsMeaning) {
    const std::string line = "METAR ABCD 121750Z 27015KT 9999 FEW020 12/08 Q1013 NOSIG";
    const Metar metar(splitReport(line));
    EXPECT_EQ(metar.calcHTITranslation(true), "\\T\"" + line + "\n\"\\n");
    EXPECT_EQ(metar.calcHTITranslation(false),
              "\\T\"" + line + R"("\n\ \S0\128\196\255\0\\T"Issue time: 17:50 UTC of day 12 of this month
Wind from 270° at 15kt (28km/h)
Visibility 5.40NM (10.0km)
Clouds few at 2000feet (610m) AGL
Temperature: 12 °C (54 °F) Dewpoint: 8 °C (46 °F)
QNH/Altimeter Setting: 1013mBar 29.91Hg
No significant changes expected in the following 2 hours.
"\n\n)");

    // A quote or a backslash in the report would end the quoted text or start a command of the
    // page, so they become an apostrophe and a slash. A line without any decoded group keeps an
    // empty meaning.
    EXPECT_EQ(Taf(splitReport("A\"\\ BECMG")).calcHTITranslation(false),
              R"(\T"A'/"\n\ \S0\128\196\255\0\\T""\n\n\\T"BECMG"\n\ \S0\128\196\255\0\\T"Becoming:
"\n\n)");
    EXPECT_EQ(Taf(splitReport("")).calcHTITranslation(false), "");
}

using DamagedWeatherReport = ToolkitWindow;

// Changes sound reports at random and checks that the summary stays in range and that the page can
// still be parsed.
TEST_F(DamagedWeatherReport, StillGivesAPage) {
    const std::string sound[] = {
        threeLineTaf, "METAR ABCD 121750Z 24008G12MPS 180V240 1 1/2SM +TSRA VV002 M05/M10 A2992 X"};
    constexpr std::string_view likely = "0123456789/-+.MG =\"\\#\n";
    Document document(window.device);
    // The fixed seed gives the same texts in each run, so a failure can be repeated.
    std::mt19937 random(16);
    for (int round = 0; round < 2000; ++round) {
        std::string text = sound[round % 2];
        for (int change = 0; change < 6; ++change) {
            // Three of four characters come from those that matter to the decoder or the page; the
            // others are any byte but zero.
            const char character = random() % 4 ? likely[random() % likely.size()] : char(1 + random() % 255);
            // Removing none, one or two characters while putting in at least one means insertion,
            // replacement or shortening. The text therefore never gets empty, which the modulo by
            // its size relies on.
            const std::size_t place = random() % text.size(), removed = random() % 3;
            // One change in eight puts in 25 equal characters, enough digits to overflow any
            // integer type.
            text.replace(place, removed, random() % 8 ? 1 : 25, character);
        }
        const Metar metar(splitReport(text));
        EXPECT_LE(metar.getSkyCondition(0).cover, Ceiling::OVERCAST) << text;
        for (const bool raw : {true, false})
            EXPECT_TRUE(parseHTI("\\R" + metar.calcHTITranslation(raw) + "\\n", document)) << text;
    }
}

TEST(SkySummary, TakesTheLowestCeilingElseTheLowestLayer) {
    using enum Ceiling::Type;
    constexpr int none = SkyCondition::noLayer;
    // A broken or overcast layer below 20000 feet is a ceiling, and the lowest one wins, even from
    // a trend: BKN080 TEMPO OVC040 gives 4000. BKN199 still counts, BKN200 no longer does, so
    // FEW030 is taken there. A clear sky in a trend doesn't lift an observed ceiling, a ceiling of
    // unknown height doesn't replace a known one, and remarks are not read.
    const struct {
        const char* report;
        Ceiling::Type cover;
        int feet;
    } cases[] = {{"FEW030 SCT050 BKN080 OVC100", BROKEN, 8000},
                 {"BKN080 FEW005", BROKEN, 8000},
                 {"BKN080 TEMPO OVC040", OVERCAST, 4000},
                 {"BKN008 BECMG CAVOK", BROKEN, 800},
                 {"SCT020 FM0030 NSC", SCATTERED, 2000},
                 {"FEW030 BKN199", BROKEN, 19900},
                 {"BKN200 FEW030", FEW, 3000},
                 {"FEW030 SCT020", SCATTERED, 2000},
                 {"NCD FEW010", SKY_CLEAR, -1},
                 {"NCD BKN010", BROKEN, 1000},
                 {"CAVOK", SKY_CLEAR, none},
                 {"FG VV002", OVERCAST, 200},
                 {"FG VV///", OVERCAST, none},
                 {"BKN003 TEMPO VV///", BROKEN, 300},
                 {"FEW030 RMK BKN010", FEW, 3000}};
    // Slashes stand for values not observed, and CLR comes after RMK, so nothing here tells of the
    // sky.
    EXPECT_FALSE(skyOf("27015KT 9999 // ////// 12/08 RMK CLR").isSkyTold);
    for (const auto& [report, cover, feet] : cases) {
        EXPECT_TRUE(skyOf(report).isSkyTold) << report;
        EXPECT_EQ(skyOf(report).cover, cover) << report;
        EXPECT_EQ(skyOf(report).ceilingFeet, feet) << report;
    }
}

// The last observed wind with a direction is kept: 27015G25KT replaces 09005KT, and VRB02KT
// replaces neither. The 190° wind comes after a trend group and must not count. The speed is the
// mean 15, not the gust.
TEST(SkySummary, KeepsTheObservedWindWithADirection) {
    for (const std::string trend :
         {"BECMG 18020KT TEMPO", "FM0030", "FM120030", "INTER 0030/0230", "PROB30", "BECMG FM1800"}) {
        // FMEE begins like an FM group but is the station; taken for a trend, it would hide all
        // the winds.
        const SkyCondition sky = skyOf("FMEE 112355Z 09005KT 27015G25KT VRB02KT " + trend + " 19025KT");
        EXPECT_EQ(sky.windDirection, 270) << trend;
        EXPECT_EQ(sky.windSpeed, 15) << trend;
    }
}

TEST(SkySummary, FlagsTheWeather) {
    // Drizzle counts as rain and hail as snow. Mist counts as fog below 5000 metres, so 4999 BR is
    // flagged and 5000 BR is not, nor is 4000 without any weather. The letters of a station such
    // as SAVC and recent weather such as RETSRA set no flag.
    const std::pair<const char*, const char*> cases[] = {
        {"-SHRA", "heavy rain "},  {"+RA -SN", "rain snow "}, {"FZDZ", "freezing rain "},
        {"TSGR", "snow thunder "}, {"BR HZ UP SS", ""},       {"FG", "fog "},
        {"4999 BR", "fog "},       {"5000 BR", ""},           {"4000", ""},
        {"SAVC 121200Z", ""},      {"RETSRA -RA", "rain "}};
    for (const auto& [report, expected] : cases) {
        const SkyCondition sky = skyOf(report);
        // Joins the names of the set flags in a fixed order, each with a blank behind it, so the
        // expected texts must keep this order and the last blank.
        const auto word = [](bool flag, std::string name) { return flag ? name + ' ' : ""; };
        EXPECT_EQ(word(sky.reducedVisibility, "fog") + word(sky.heavy, "heavy") +
                      word(sky.freezing, "freezing") + word(sky.rain, "rain") + word(sky.snow, "snow") +
                      word(sky.thunderstorm, "thunder"),
                  expected)
            << report;
    }
}

// Day lasts from 8:00 to 20:00 solar time, both included. Each 15 degrees of longitude are an
// hour: 0:00 UTC at -120 is 16:00 of the day before, thus day.
TEST(SkySummary, TellsNightByTheSolarTimeOfTheFirstCaller) {
    EXPECT_FALSE(skyOf("120800Z").night);
    EXPECT_FALSE(skyOf("122000Z").night);
    EXPECT_TRUE(skyOf("122001Z").night);
    EXPECT_FALSE(skyOf("120000Z", -120).night);

    const Metar metar(splitReport("121200Z"));
    // 135 degrees add nine hours, so 12:00 UTC is 21:00 there. Longitude 0 alone would give noon,
    // but the first answer is kept, and the copy takes it along.
    EXPECT_TRUE(metar.getSkyCondition(135).night);
    const auto copy = metar.newCopy();
    ASSERT_EQ(copy->getType(), IChartElementReport::METAR);
    EXPECT_TRUE(static_cast<const Metar&>(*copy).getSkyCondition(0).night);
}

}  // namespace
