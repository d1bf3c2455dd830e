/*
 * Checks how sentences from a GPS receiver, arriving byte by byte, become a fix. The tests frame a
 * text, feed it to a parser and compare how many sentences were taken and what the fix then says.
 * The parser keeps the fix, the satellites counted so far and unfinished sentences between calls,
 * so the order of feeding matters. What it doesn't take goes to an additional parser, for which a
 * recorder stands here. The last test feeds damaged streams and checks that the position stays
 * within its limits.
 */
#include "sensors/nmea/NMEA_Parser.h"

#include <gmock/gmock.h>

#include <limits>

#include "foundation/clock.h"
#include "sensors/nmea/sentences.h"
#include "support/corruption.h"

namespace {

// Timeouts for the parser: with 0 a fix is old at once, with the largest number it stays fresh
// throughout a test.
constexpr int always = 0, never = std::numeric_limits<int>::max();  // stale

/// How many sentences were taken.
int feed(NMEA_Parser& parser, const std::string& bytes) {
    int taken = 0;
    for (const char c : bytes) taken += parser.doStep(c);
    return taken;
}

/// Keeps what it is given and takes what is valid.
struct Sentences : IAdditionalParser {
    // Writes "[" before a sentence with a valid checksum and "(" before others, then a "|" after
    // each field. FBX,1, becomes "[FBX|1||" as the last comma opens an empty field.
    bool parse(const std::vector<std::string_view>& fields, bool checksumValid) override {
        text += checksumValid ? "[" : "(";
        for (const std::string_view field : fields) text.append(field) += '|';
        return checksumValid;
    }
    std::string text;
};

// Has 12 fields, counting the address, and a complete fix to start from.
const std::string rmc = "$GPRMC,123519,A,4807.038,N,01131.000,E,022.4,084.4,230394,003.1,W*6A\r\n";

}  // namespace

TEST(NMEAChecksum, LeavesOutTheFrame) {
    // The $ and the * are left out of the sum, so both spellings have the same one.
    EXPECT_EQ(calculateNMEAChecksum("$GPRMB,V,,,---,,,,,,,,,V*"), 0x4B);
    EXPECT_EQ(calculateNMEAChecksum("GPRMB,V,,,---,,,,,,,,,V"), 0x4B);
    EXPECT_EQ(calculateNMEAChecksum(""), 0);
}

TEST(NMEA_Parser, ReadsAFix) {
    NMEA_Parser parser(NMEA_Parser::GP, never);
    // The receiver may be switched on in the middle of a sentence: such a tail isn't taken and
    // doesn't spoil the next.
    EXPECT_EQ(feed(parser, "4807.038*\r\n" + rmc), 1);
    // Refers to the parser's own data, so it shows what later sentences change as well.
    const GPS_Data& fix = parser.getGPSData();
    EXPECT_TRUE(fix.timeAvailable && fix.positionAvailable && fix.speedAvailable && fix.trackAvailable);
    // Milliseconds since midnight: (12 * 3600 + 35 * 60 + 19) * 1000.
    EXPECT_EQ(fix.timeStamp, 45319000U);
    EXPECT_EQ(fix.hours * 10000 + fix.minutes * 100 + fix.seconds, 123519);
    // The last two digits before the point are minutes already: 48 + 7.038 / 60 = 48.1173.
    EXPECT_NEAR(fix.latitude, 48.1173, 1e-9);
    EXPECT_NEAR(fix.longitude, 11.516667, 1e-6);
    EXPECT_EQ(fix.groundSpeed, 22.4);
    EXPECT_EQ(fix.groundTrack, 84.4);
    EXPECT_TRUE(fix.dateAvailable);
    // The date 230394 starts with the day, and the year keeps its two digits.
    EXPECT_EQ(fix.year * 10000 + fix.month * 100 + fix.day, 940323);
    EXPECT_EQ(fix.status, 1);
    // Stays unavailable although the sentence has 003.1,W.
    EXPECT_FALSE(fix.magneticVariationAvailable);

    // South and west make the numbers negative.
    EXPECT_EQ(feed(parser, frameSentence("GPGGA,123520.5,4807.038,S,01131.000,W,1,08,0.9,545.4,M,46.9,M,,")),
              1);
    EXPECT_EQ(fix.timeStamp, 45320500U);
    EXPECT_NEAR(fix.latitude, -48.1173, 1e-9);
    EXPECT_NEAR(fix.longitude, -11.516667, 1e-6);
    EXPECT_EQ(fix.fixQuality, 1);
    EXPECT_EQ(fix.hdop, 0.9);
    EXPECT_TRUE(fix.altitudeAvailable);
    EXPECT_EQ(fix.altitude, 545.4);
}

TEST(NMEA_Parser, KnowsTheSentencesOfItsReceiver) {
    // Builds a text with the given number of fields, the address being the first. Field 2 says A
    // and field 6 says 1, where RMC and GGA tell that there is a fix.
    const auto sentence = [](const char* address, int fields) {
        std::string text = address;
        for (int i = 1; i < fields; ++i) text += i == 2 ? ",A" : i == 6 ? ",1" : ",3";
        return text;
    };
    using enum NMEA_Parser::NMEA_VERSION;
    // Each address is tried with 1 to 40 fields, and those from fewest to most have to be taken.
    // 41 as the fewest means none of them.
    struct {
        NMEA_Parser::NMEA_VERSION version;
        const char* address;
        int fewest, most;
    } cases[] = {
        {GP, "GPGGA", 15, 15},          {GP, "GPGSA", 18, 18},          {GP, "GPRMC", 12, 13},
        {GN, "GNGGA", 15, 15},          {GN, "GNGSA", 18, 18},          {GN, "GNRMC", 12, 13},
        {GN_EXTENDED, "GNGGA", 15, 15}, {GN_EXTENDED, "GNGSA", 19, 19}, {GN_EXTENDED, "GNRMC", 12, 14},
        {ANY_TALKER, "XYZGGA", 15, 40}, {ANY_TALKER, "GSA", 18, 40},    {ANY_TALKER, "GLRMC", 12, 40},
        {GP, "GNRMC", 41, 40},          {GN, "GPRMC", 41, 40},          {GN, "XGNRMC", 41, 40},
    };
    for (const auto& c : cases) {
        for (int fields = 1; fields <= 40; ++fields) {
            // A new parser each time, so that no fix from an earlier sentence has a say.
            NMEA_Parser parser(c.version, always);
            EXPECT_EQ(feed(parser, frameSentence(sentence(c.address, fields))),
                      fields >= c.fewest && fields <= c.most)
                << c.address << " with " << fields << " fields";
        }
    }
}

TEST(NMEA_Parser, KeepsAFixUntilItIsOld) {
    // Three ways to say that there is no fix. They are refused while a fix is fresh, as another
    // sentence may know better.
    const std::string lost[] = {frameSentence("GPRMC,123520,V,,,,,,,230394,,"),
                                frameSentence("GPGGA,123520,,,,,0,,,,,,,,"),
                                frameSentence("GPGSA,A,1,,,,,,,,,,,,,,,")};
    for (const std::string& sentence : lost) {
        for (const int timeout : {never, always}) {
            NMEA_Parser parser(NMEA_Parser::ANY_TALKER, timeout);
            feed(parser, rmc);
            EXPECT_EQ(feed(parser, sentence), timeout == always) << sentence;
            // The numbers of the last position stay in either case, so a reader has to look at the
            // flags too.
            EXPECT_NEAR(parser.getGPSData().latitude, 48.1173, 1e-9);
        }
    }
    NMEA_Parser parser(NMEA_Parser::GP, always);
    feed(parser, rmc + lost[0]);
    const GPS_Data& fix = parser.getGPSData();
    EXPECT_FALSE(fix.speedAvailable || fix.trackAvailable || fix.status);

    constexpr int timeoutMs = 100;
    NMEA_Parser patient(NMEA_Parser::GP, timeoutMs);
    // Only rmc is taken. This has to be fed within the 100 ms, or the losses would count as well.
    EXPECT_EQ(feed(patient, rmc + lost[0] + lost[1]), 1);
    delay(timeoutMs);
    EXPECT_EQ(feed(patient, lost[0] + lost[1] + lost[2] + lost[0]), 4) << "nobody knows better any more";
}

TEST(NMEA_Parser, AddsUpTheSatellitesOfAllSystems) {
    const std::string five = frameSentence("GNGSA,A,3,01,02,03,04,05,,,,,,,,1.8,0.9,1.5");
    // Five fields are filled, but three satellites count, which makes 5 + 3 = 8 with the sentence
    // above.
    const std::string three = frameSentence("GNGSA,A,3,65,-,67,  ,A1,,,,,,,,1.8,0.9,");
    const std::string none = frameSentence("GNGSA,A,3,,,,,,,,,,,,,,,");
    const std::string gga = frameSentence("GNGGA,123519,4807.038,N,01131.000,E,1,08,0.9,0.0,M,46.9,M,,");

    NMEA_Parser parser(NMEA_Parser::ANY_TALKER, never);
    const GPS_Data& fix = parser.getGPSData();
    // The second round shows that the sum starts anew: 8 again and not 16.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(feed(parser, five), 1);
        EXPECT_TRUE(fix.dopAvailable);
        EXPECT_EQ(fix.pdop, 1.8);
        EXPECT_EQ(feed(parser, three + gga + none), 3);
        EXPECT_FALSE(fix.dopAvailable);
        // The sum of the GSA sentences appears when RMC follows. Until then the former one stays,
        // at first -1, and the 08 in GGA isn't used for it.
        EXPECT_EQ(fix.satellites, round ? 8 : -1) << "not counted yet";
        feed(parser, rmc);
        EXPECT_EQ(fix.satellites, 8);
        EXPECT_EQ(fix.timeStamp, 45319000U);
    }

    // Such a checksum also fits the nothing between two sentences.
    const std::string zeroSum = frameSentence("GNGSA,A,3,01,,,,,,,,,,,,1.0,1.2,10");
    // The test says something only if the characters really cancel out to 00.
    ASSERT_THAT(zeroSum, testing::HasSubstr("*00"));
    // That sentence has one satellite and must count once: 1 + 5 = 6.
    feed(parser, zeroSum + five + rmc);
    EXPECT_EQ(fix.satellites, 6);
}

TEST(NMEA_Parser, ConfirmsOnlyAPositionThatItKnows) {
    const std::string confirmed = frameSentence("GPGSA,A,3,01,02,03,04,,,,,,,,,1.8,0.9,1.5");
    NMEA_Parser parser(NMEA_Parser::GP, always);
    const GPS_Data& fix = parser.getGPSData();
    // No position has come yet, so a GSA that reports a fix has nothing to confirm.
    feed(parser, confirmed + frameSentence("GPGGA,123519,,,,,0,00,,0.0,M,,,,"));
    EXPECT_FALSE(fix.positionAvailable || fix.altitudeAvailable);

    // The second GGA lacks longitude and altitude and takes the altitude back. The values of the
    // first are still known, so the GSA after it makes them available again.
    feed(parser, frameSentence("GPGGA,123520,4807.038,N,01131.000,E,1,08,0.9,545.4,M,46.9,M,,") +
                     frameSentence("GPGGA,123521,4807.038,,,,1,08,0.9,,,,,,"));
    EXPECT_FALSE(fix.altitudeAvailable);
    feed(parser, confirmed);
    EXPECT_TRUE(fix.positionAvailable && fix.altitudeAvailable);
}

TEST(NMEA_Parser, ReadsFractionsOfASecond) {
    // Digits after the point are a fraction, so .5 means 500 ms, and those beyond the third are
    // cut off.
    struct {
        const char* time;
        int milliseconds;
    } cases[] = {{"123519.5", 500}, {"123519.25", 250}, {"123519.1234", 123}, {"123519", 0}, {"123519.", 0}};
    for (const auto& c : cases) {
        NMEA_Parser parser(NMEA_Parser::GP, never);
        feed(parser, frameSentence("GPRMC," + std::string(c.time) + ",A,,,,,,,,,"));
        EXPECT_EQ(parser.getGPSData().milliseconds, c.milliseconds) << c.time;
        EXPECT_EQ(parser.getGPSData().timeStamp, 45319000U + c.milliseconds);
    }
    NMEA_Parser parser(NMEA_Parser::GP, never);
    // A time of five digits is none. It takes back the time and the date that rmc had set.
    feed(parser, rmc + frameSentence("GPRMC,12351,A,,,,,,,,,"));
    EXPECT_FALSE(parser.getGPSData().timeAvailable || parser.getGPSData().dateAvailable);
}

TEST(NMEA_Parser, BelievesNoImpossiblePosition) {
    // Among them are 90 degrees 7 minutes north and 180 degrees 31 minutes west, just beyond what
    // exists, and minutes with an exponent.
    struct {
        const char* position;
        bool isAvailable;
    } cases[] = {
        {"4807.038,N,01131.000,E", true},  {"480,N,01131.000,E", false},
        {"4807.038,X,01131.000,E", false}, {"4807.038,N,011,E", false},
        {"4807.038,N,01131.000,N", false}, {"9007.038,N,01131.000,E", false},
        {"4807.038,N,18031.000,W", false}, {"4899.e300,N,01131.000,E", false},
        {"0000.000,N,01131.000,E", true},  // as it was
        {"4.038,N,01131.000,E", true},
    };
    for (const auto& c : cases) {
        NMEA_Parser parser(NMEA_Parser::GP, never);
        // The fix comes first, so a bad position has to withdraw one that was available.
        feed(parser, rmc + frameSentence("GPRMC,123519,A," + std::string(c.position) + ",,,,,"));
        const GPS_Data& fix = parser.getGPSData();
        EXPECT_EQ(fix.positionAvailable, c.isAvailable) << c.position;
        // Holds for refused positions as well, as the numbers can be read without the flag.
        EXPECT_LE(std::abs(fix.latitude), 90) << c.position;
        EXPECT_LE(std::abs(fix.longitude), 180) << c.position;
    }
}

TEST(NMEA_Parser, HandsOnWhatItDoesNotTake) {
    // Declared before the parser, so it outlives the parser that writes to it.
    Sentences others;
    NMEA_Parser parser(NMEA_Parser::GN, never);
    EXPECT_EQ(feed(parser, rmc), 0) << "nobody wants it";
    parser.setAdditionalParser(&others);
    EXPECT_EQ(feed(parser, frameSentence("FBX,1,")), 1);
    // The "(|" is the nothing between two sentences, handed on as one empty field. After a
    // checksum of 00 it even counts as valid, hence the "[|" further down.
    EXPECT_EQ(others.text, "(|[FBX|1||");

    others.text.clear();
    EXPECT_EQ(feed(parser, "$FBX,2*00\n"), 0);
    // Fed on its own, as that valid nothing would be counted with the two sentences that follow.
    feed(parser, "$");
    EXPECT_EQ(feed(parser, "EVBTN,0,1*4A$EVBTN,0,1*4A$"), 2) << "no line ends";
    EXPECT_EQ(feed(parser, "EVBTN,0,1*4A\nEVBTN,0,1*4A\n"), 2) << "no beginnings";
    EXPECT_EQ(others.text, "(|(FBX|2|[|[EVBTN|0|1|[EVBTN|0|1|[EVBTN|0|1|[EVBTN|0|1|");

    others.text.clear();
    parser.setAdditionalParser(nullptr);
    EXPECT_EQ(feed(parser, frameSentence("FBX,1,")), 0);
    EXPECT_EQ(others.text, "");
}

TEST(NMEA_Parser, DropsWhatNeverEnds) {
    Sentences others;
    NMEA_Parser parser(NMEA_Parser::GP, never);
    parser.setAdditionalParser(&others);
    feed(parser, frameSentence(std::string(5000, ',')));
    feed(parser, "$*" + std::string(5000, '1') + "\n");
    // Had the 5000 commas been handed on, there would be a "|" for each of them.
    EXPECT_LT(others.text.size(), 10U);
    EXPECT_EQ(feed(parser, rmc), 1);
}

TEST(NMEA_Parser, SurvivesEveryDamage) {
    const std::string stream =
        rmc + frameSentence("GPGGA,123520.5,4807.038,S,01131.000,W,1,08,0.9,545.4,M,46.9,M,,") +
        frameSentence("GNGSA,A,3,01,02,03,04,05,,,,,,,,1.8,0.9,1.5") + frameSentence("EVBTN,0,1");
    // The seed is fixed, so that a failure can be repeated.
    std::mt19937 random(5);
    Sentences others;
    int taken = 0, damaged = 0;
    for (int round = 0; round < 300; ++round) {
        NMEA_Parser parser(static_cast<NMEA_Parser::NMEA_VERSION>(random() % 4),
                           random() % 2 ? always : never);
        parser.setAdditionalParser(&others);
        for (int i = 0; i < 100; ++i) {
            // Most damages would end at the checksum.
            std::string sentence = corrupt(stream, random);
            if (random() % 2) {
                // If the damage removed the $, npos + 1 is 0 and the text is taken from its start;
                // without a * it goes to its end. The new frame has a fitting checksum, so the
                // damaged fields themselves get read.
                const std::size_t begin = sentence.find('$') + 1;
                sentence = frameSentence(sentence.substr(begin, sentence.find('*', begin) - begin));
            }
            taken += feed(parser, sentence);
            const GPS_Data& fix = parser.getGPSData();
            ASSERT_LE(std::abs(fix.latitude), 90) << sentence;
            ASSERT_LE(std::abs(fix.longitude), 180) << sentence;
        }
        // Counts rounds, not sentences: at most one for each parser that handed on something
        // invalid.
        damaged += others.text.find('(') != others.text.npos;
        others.text.clear();
    }
    // Without these two limits the test would also pass if hardly anything got through the parser.
    EXPECT_GT(taken, 100);
    EXPECT_GT(damaged, 10);
}
