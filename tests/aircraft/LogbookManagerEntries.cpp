/*
 * Puts flights into a logbook as CSV text, then exports, merges, edits or deletes them and
 * compares what is left with entries written out by hand. The shared fixture runs a cockpit in a
 * temporary folder; `fill()` replaces the table through the importer, and `getFlights()` reads it
 * back in the order of its keys. A key is the date followed directly by the departure time, so
 * "2021-05-0410:00:00" finds `first`. Tests of the logbook's own file must write logbook.csv
 * before they call `openLogbook()`, because opening is what reads it.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cstring>

#include "aircraft/TestCockpit.h"
#include "foundation/files/keptFiles.h"
#include "foundation/text/strings.h"
#include "support/TemporaryFolder.h"
#include "support/corruption.h"

using Entry = LogbookManager::Entry;

namespace {

// The exact start of an export. Some labels contain a line feed inside their quotes, whereas the
// row itself ends with \r\n.
const std::string header =
    "\"Date\",\"Aircraft Model\",\"Registration\",\"Departure Place\",\"Departure Time\n(UTC)\","
    "\"Arrival Place\",\"Arrival Time\n(UTC)\",\"Total Time\",\"Total Time\n(decimal)\",\"#Landings\","
    "\"Remarks\"\r\n";

// `first` and `second` share date, model and registration, which is what `merge()` demands, and
// differ in departure time, so they have separate keys.
const Entry first = {"2021-05-04", "Glider",   "HB-123", "LSZH", "10:00:00", "LSZB",
                     "10:30:00",   "00:30:00", "0.5",    "2",    "Alpha"};
const Entry second = {"2021-05-04", "Glider",   "HB-123", "LSZB", "11:00:00", "LSGG",
                      "11:20:00",   "00:20:00", "0.3",    "3",    "Bravo"};
// Gathers what CSV can trip over: a field made of nothing but quotes, empty fields, a line feed
// inside a place, and a comma, quotes and a line break in the last field.
const Entry odd = {"2021-05-05", "\"\"", "", "LSZH\nZurich", "08:00:00", "-", "08:00:00",
                   "",           "",     "", "a,\"b\"\r\n"};

class Logbook : public testing::Test {
protected:
    /// Replaces all flights.
    void fill(const std::vector<Entry>& flights) { EXPECT_TRUE(logbook.importCSV(write(flights), false)); }

    // Makes a table with \n as its line end and numbers for labels. The importer takes it
    // nevertheless, so the tests don't depend on the wording of the labels.
    static std::string write(const std::vector<Entry>& flights) {
        std::string table = "0,1,2,3,4,5,6,7,8,9,10\n";
        for (const Entry& flight : flights) {
            // Each field is quoted and each quote in it doubled, so a,"b" becomes "a,""b""" in the
            // table.
            for (const std::string& text : flight) table += '"' + replaceString(text, "\"", "\"\"") + "\",";
            // The comma after the last field turns into the line end.
            table.back() = '\n';
        }
        return table;
    }

    // The order of these members matters: the cockpit gets its path from the folder and is
    // destroyed before it.
    const TemporaryFolder folder;
    TestCockpit cockpit{folder.path("")};
    // Refers to the object inside the cockpit's optional. `openLogbook()` destroys that object and
    // builds the next one in the same storage.
    LogbookManager& logbook = *cockpit.logbook;
};

}  // namespace

TEST_F(Logbook, IsATable) {
    EXPECT_EQ(logbook.exportCSV(), header);
    // Given in the wrong order on purpose: the table sorts by key, so `first` comes out ahead of
    // `odd`.
    fill({odd, first});
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, odd}));
    const std::string table = logbook.exportCSV();
    // The model of two quotes is exported as six: each is doubled, and one more pair encloses the
    // field. Line breaks inside a field keep their form, while rows end with \r\n.
    EXPECT_EQ(table, header +
                         "\"2021-05-04\",\"Glider\",\"HB-123\",\"LSZH\",\"10:00:00\",\"LSZB\",\"10:30:00\","
                         "\"00:30:00\",\"0.5\",\"2\",\"Alpha\"\r\n"
                         "\"2021-05-05\",\"\"\"\"\"\",\"\",\"LSZH\nZurich\",\"08:00:00\",\"-\",\"08:00:00\","
                         "\"\",\"\",\"\",\"a,\"\"b\"\"\r\n\"\r\n");
    EXPECT_TRUE(logbook.importCSV(table, false));
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, odd}));
    // Labels without flights are a valid, empty table. Without merging it replaces what was there,
    // so nothing remains.
    EXPECT_TRUE(logbook.importCSV(header, false));
    EXPECT_TRUE(cockpit.getFlights().empty());
}

TEST_F(Logbook, TakesOnlyNewFlightsWhenMerging) {
    Entry other = first;
    other[LogbookManager::REMARKS] = "other";
    // Both flights have the same key, as they differ only in their remarks. Within one import the
    // earlier line wins.
    fill({first, other});
    EXPECT_EQ(cockpit.getFlights(), std::vector{first});
    // With merging, a flight whose key is taken is skipped, so `first` keeps its remarks and only
    // `second` is added. Without merging, the old table is gone first and `other` gets in.
    EXPECT_TRUE(logbook.importCSV(write({other, second}), true));
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, second}));
    EXPECT_TRUE(logbook.importCSV(write({other}), false));
    EXPECT_EQ(cockpit.getFlights(), std::vector{other});
}

TEST_F(Logbook, TakesLinesOfAnyLength) {
    EXPECT_TRUE(logbook.importCSV(write({first}) + "2021-05-05,Jet,D-1,EDDF,12:00:00\n\n", true));
    const Entry shortLine = {"2021-05-05", "Jet", "D-1", "EDDF", "12:00:00"};
    // The blank line at the end of the import counts as a flight with empty fields. Its key is
    // empty too and therefore sorts before the dates.
    EXPECT_EQ(cockpit.getFlights(), std::vector({Entry(), first, shortLine}));
}

TEST_F(Logbook, TakesTheLastLineAlsoWithoutItsEnd) {
    // The two flights have no departure time, so their keys consist of the date alone and must
    // differ in it.
    const std::vector<Entry> flights = {{"2021-05-04", "2"}, {"2021-05-05", "4"}};
    for (const std::string lineEnd : {"\n", "\r\n"}) {
        const std::string table = "a,b" + lineEnd + "2021-05-04,2" + lineEnd + "2021-05-05,4";
        // Each kind of line end is tried with and without the last one; both tables must give the
        // same two flights.
        for (const std::string& end : {std::string(), lineEnd}) {
            EXPECT_TRUE(logbook.importCSV(table + end, false)) << table + end;
            EXPECT_EQ(cockpit.getFlights(), flights) << table + end;
        }
    }
    // Here the unfinished line is the only flight, so dropping it would leave an empty logbook.
    EXPECT_TRUE(logbook.importCSV("a,b\n2021-05-04,2", false));
    EXPECT_EQ(cockpit.getFlights().size(), 1U);
}

TEST_F(Logbook, TakesNothingOfACutOffFile) {
    fill({first});
    // Starts a flight, so that the failing imports below have a running log to disturb as well as
    // a stored flight.
    cockpit.fly("12:00:00", 100);
    const std::string path = folder.path("import.csv"), whole = write({second, odd});
    // Each text marks where the file breaks off: among the labels, after a date, after an empty
    // field, behind a line feed that is still inside quotes, in the middle of a place, and after a
    // doubled quote that doesn't close its field.
    for (const char* lastPart :
         {"0,1,2", "\"2021-05-05\"", "\"\"\"\",\"\",", "\"LSZH\n", "\"LSZH\nZur", "a,\"\""}) {
        // Keeps everything up to and including the first place where `lastPart` occurs.
        writeBytes(path, whole.substr(0, whole.find(lastPart) + std::strlen(lastPart)));
        for (const bool merge : {false, true})
            EXPECT_FALSE(logbook.importCSVFromFile(path, merge)) << lastPart;
    }
    EXPECT_FALSE(logbook.importCSV("", false));
    // The lines are sound CSV, but none of them holds a date, so the table is refused.
    EXPECT_FALSE(logbook.importCSV("Name,Telephone\nAmy,123\n", false)) << "no logbook at all";
    EXPECT_FALSE(logbook.importCSVFromFile(folder.path("none.csv"), false));
    EXPECT_TRUE(logbook.isLogging());
    // `first` and the flight under way. A failed import must change neither, not even when it was
    // meant to replace the table.
    EXPECT_EQ(cockpit.getFlights().size(), 2U);
}

TEST_F(Logbook, TakesNothingThatASpreadsheetHasWrittenItsOwnWay) {
    // The labels make eleven columns, with most names left empty.
    const std::string path = folder.path("import.csv"), labels = "Date,,,,Departure Time,,,,,,Remarks";
    // Three changes that are accepted: a byte order mark before the first label, two more empty
    // columns, and a line without a date next to one that has it.
    for (const std::string& whole : {"\xEF\xBB\xBF" + labels + "\r\n2021-05-04,,,,07:05:00,,,,,,\r\n",
                                     labels + ",,\n2021-05-04,,,,07:05:00,,,,,,,,\n",
                                     labels + "\n,Cub,,,,,,,,,\n2021-05-04,,,,07:05:00,,,,,,\n"}) {
        // Empties the logbook, so the key found below can only come from this import.
        fill({});
        writeBytes(path, whole);
        EXPECT_TRUE(logbook.importCSVFromFile(path, true)) << whole;
        EXPECT_TRUE(logbook.getEntries().contains("2021-05-0407:05:00")) << whole;
    }

    fill({first});
    // Three changes that are refused: another order of the date, an hour without its leading zero,
    // and semicolons between the fields. The message has to name the column and the text, or the
    // separator.
    const std::pair<const char*, std::wstring> changed[] = {
        {"5/4/2021,,,,07:05:00", L"Date: \"5/4/2021\" should be YYYY-MM-DD"},
        {"2021-05-04,,,,7:05:00", L"Departure Time (UTC): \"7:05:00\" should be HH:MM:SS"},
        {"2021-05-04;;;;07:05:00", L"should be separated by commas."}};
    for (const auto& [flight, message] : changed) {
        // A flawless flight stands before the faulty one. It must not be taken either, as the
        // check at the end finds `first` alone.
        writeBytes(path, labels + "\n2021-05-05,,,,10:00:00\n" + flight + "\n");
        std::wstring mistake;
        EXPECT_FALSE(logbook.importCSVFromFile(path, true, &mistake)) << flight;
        EXPECT_THAT(mistake, testing::HasSubstr(message));
    }
    EXPECT_EQ(cockpit.getFlights(), std::vector{first});
}

TEST_F(Logbook, KnowsItsOwnFileWhateverTheLabelsSay) {
    writeBytes(folder.path("logbook.csv"), write({first, second}));
    // The result is dropped on purpose, so that the check after opening is about this opening
    // only.
    takeFileNews();
    cockpit.openLogbook();
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, second}));
    EXPECT_TRUE(takeFileNews().empty());
}

TEST_F(Logbook, TakesWhatIsLeftOfItsOwnFile) {
    const std::string whole = write({first, second});
    // Cuts off just the final line feed. Both flights are complete, so opening gives them without
    // any news.
    writeBytes(folder.path("logbook.csv"), whole.substr(0, whole.size() - 1));
    takeFileNews();
    cockpit.openLogbook();
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, second}));
    EXPECT_TRUE(takeFileNews().empty()) << "only the last line end is missing";

    // Half a flight at the end: the two whole ones are still read, but this time the damage is
    // reported once.
    const std::string damaged = whole + "\"2021-05-05\",\"Gli";
    writeBytes(folder.path("logbook.csv"), damaged);
    takeFileNews();
    cockpit.openLogbook();
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, second}));
    EXPECT_EQ(takeFileNews().size(), 1U);

    cockpit.fly("12:00:00", 100);
    cockpit.fly("12:30:00", 0);
    // Logging a flight writes the file anew. The damaged bytes must be kept unchanged under
    // another name, since they may hold more than was read.
    EXPECT_EQ(readBytes(folder.path("logbook.old.csv")), damaged);
    takeFileNews();
    cockpit.openLogbook();
    // Two flights from the damaged file and the one just flown. The rewritten file is whole again,
    // so there is no news.
    EXPECT_EQ(cockpit.getFlights().size(), 3U);
    EXPECT_TRUE(takeFileNews().empty());
}

TEST_F(Logbook, KeepsItsFlightsWhateverIsImported) {
    const std::string whole = write({second, odd, {"2021-06-01", "Jet", "", "", "12:00:00"}});
    // The fixed seed makes each run corrupt the text in the same way, so a failure can be
    // repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 1500; ++round) {
        fill({first});
        // The result isn't checked, because either answer can be right for a corrupted text. What
        // counts is the state afterwards.
        logbook.importCSV(corrupt(whole, random), true);
        const std::vector<Entry> flights = cockpit.getFlights();
        ASSERT_EQ(std::ranges::count(flights, first), 1);
        // Whatever was taken must survive an export and a new import unchanged, including odd
        // texts that the corruption brought in.
        ASSERT_TRUE(logbook.importCSV(logbook.exportCSV(), false));
        ASSERT_EQ(cockpit.getFlights(), flights);
    }
}

TEST_F(Logbook, ReportsWhatItCannotWrite) {
    fill({first});
    const std::string path = folder.path("export.csv");
    EXPECT_TRUE(logbook.exportCSVToFile(path));
    EXPECT_EQ(readBytes(path), logbook.exportCSV());
    // The folder "none" doesn't exist, so the file can't be created and the export has to say so.
    EXPECT_FALSE(logbook.exportCSVToFile(folder.path("none/export.csv")));
}

TEST_F(Logbook, MakesOneFlightOfTwo) {
    fill({first, second, odd});
    EXPECT_TRUE(logbook.merge("2021-05-0410:00:00", "2021-05-0411:00:00"));
    // The total runs from the first departure to the last arrival: 10:00 to 11:20 is 01:20:00 or
    // 1.3 hours, not the sum of 30 and 20 minutes. Landings are added, 2 + 3 = 5, and the remarks
    // joined by a line feed. The key stays that of the first flight.
    const Entry joined = {"2021-05-04", "Glider",   "HB-123", "LSZH", "10:00:00",    "LSGG",
                          "11:20:00",   "01:20:00", "1.3",    "5",    "Alpha\nBravo"};
    EXPECT_EQ(cockpit.getFlights(), std::vector({joined, odd}));
    EXPECT_FALSE(logbook.merge("2021-05-0410:00:00", "2021-05-0508:00:00")) << "another day";
    EXPECT_FALSE(logbook.merge("2021-05-0410:00:00", "none"));
    // A flight can't be merged with itself.
    EXPECT_FALSE(logbook.merge("2021-05-0410:00:00", "2021-05-0410:00:00"));
    EXPECT_EQ(cockpit.getFlights(), std::vector({joined, odd}));

    Entry rented = second, silent = second;
    rented[LogbookManager::REGISTRATION] = "HB-124";
    fill({first, rented});
    EXPECT_FALSE(logbook.merge("2021-05-0410:00:00", "2021-05-0411:00:00"));
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, rented}));

    silent[LogbookManager::REMARKS] = "";
    // Landings that aren't a number add nothing, so 2 stays 2, and an empty remark adds no line
    // feed either.
    silent[LogbookManager::LANDINGS] = "none";
    fill({first, silent});
    EXPECT_TRUE(logbook.merge("2021-05-0410:00:00", "2021-05-0411:00:00"));
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::REMARKS], "Alpha");
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::LANDINGS], "2");

    Entry onTheWay = second;
    // Without the last arrival there is no span to measure, so the two totals are added instead:
    // 30 + 20 minutes give 00:50:00.
    onTheWay[LogbookManager::ARRIVAL_TIME] = "";
    fill({first, onTheWay});
    EXPECT_TRUE(logbook.merge("2021-05-0410:00:00", "2021-05-0411:00:00"));
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::TOTAL_TIME], "00:50:00");
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::TOTAL_HOURS], "0.8");
}

TEST_F(Logbook, FollowsUpOnChangedTexts) {
    fill({first, second});
    EXPECT_TRUE(logbook.setText("2021-05-0410:00:00", LogbookManager::TOTAL_TIME, "00:20:00"));
    EXPECT_TRUE(logbook.setText("2021-05-0410:00:00", LogbookManager::REMARKS, "no thermals"));
    // Half an hour stays although the total time is now 20 minutes: a total entered by hand
    // doesn't change the other one.
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::TOTAL_HOURS], "0.5");

    // `second` has this key already, and overwriting it would lose a flight.
    EXPECT_FALSE(logbook.setText("2021-05-0410:00:00", LogbookManager::DEPARTURE_TIME, "11:00:00"))
        << "in use";
    EXPECT_FALSE(logbook.setText("none", LogbookManager::REMARKS, ""));
    EXPECT_TRUE(logbook.setText("2021-05-0410:00:00", LogbookManager::DEPARTURE_TIME, "12:00:00"));
    // A new departure time recalculates both totals. As the arrival at 10:30 lies before 12:00, it
    // counts as the next day: 22:30:00 or 22.5 hours. The new key also moves the flight behind
    // `second`.
    const Entry moved = {"2021-05-04", "Glider",   "HB-123", "LSZH", "12:00:00",   "LSZB",
                         "10:30:00",   "22:30:00", "22.5",   "2",    "no thermals"};
    EXPECT_EQ(cockpit.getFlights(), std::vector({second, moved}));
}

TEST_F(Logbook, ChangesTheFlightBeingLogged) {
    const std::string key = "2021-05-0412:00:00";
    const auto depart = [&] {
        fill({first, second});
        cockpit.fly("12:00:00", 100);
        // Moves only the clock, without a frame, so the flight is still under way when the test
        // acts on it.
        cockpit.setTime("13:00:00");
    };
    depart();
    logbook.removeEntry(key);
    EXPECT_FALSE(logbook.isLogging());
    // The entry is gone, so stopping afterwards must not bring it back.
    logbook.stopLogging(true);
    EXPECT_EQ(cockpit.getFlights(), std::vector({first, second}));

    depart();
    logbook.removeEntry("2021-05-0411:00:00");
    EXPECT_TRUE(logbook.isLogging());
    logbook.removeAllEntries();
    EXPECT_FALSE(logbook.isLogging());
    EXPECT_TRUE(cockpit.getFlights().empty());

    depart();
    // The log has to follow its entry to the new key. Stopped at 13:00, the flight has lasted
    // 04:00:00 since 09:00, and it now sorts first.
    EXPECT_TRUE(logbook.setText(key, LogbookManager::DEPARTURE_TIME, "09:00:00"));
    logbook.stopLogging(true);
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::TOTAL_TIME], "04:00:00");

    depart();
    // The same model alone isn't enough. Only with the same registration does the merge succeed,
    // and the refusal before that leaves the log running.
    logbook.setText(key, LogbookManager::AIRCRAFT_MODEL, "Glider");
    EXPECT_FALSE(logbook.merge("2021-05-0411:00:00", key));
    EXPECT_TRUE(logbook.isLogging());
    logbook.setText(key, LogbookManager::REGISTRATION, "HB-123");
    EXPECT_TRUE(logbook.merge("2021-05-0411:00:00", key));
    EXPECT_FALSE(logbook.isLogging());
    // Merging ends the log at the present time, 13:00, so the joined flight lasts two hours from
    // 11:00.
    EXPECT_EQ(cockpit.getFlights()[1][LogbookManager::TOTAL_TIME], "02:00:00");
}

TEST(LogbookFormats, AreMatchedAsAWhole) {
    // Only the form counts, not the range: month 13 and 99:99:99 pass. Landings may have a sign
    // but no decimals, and hours need a digit after the point. The texts of a million characters
    // make sure that mere length breaks nothing, whether they are refused or accepted.
    const struct {
        LogbookManager::Column column;
        std::vector<std::string> good, bad;
    } cases[] = {
        {LogbookManager::DATE, {"2021-05-04", "2021-13-45"}, {"", "2021-5-4", "2021-05-041"}},
        {LogbookManager::ARRIVAL_TIME, {"12:30:00", "99:99:99"}, {"", "12:3:00", "12:30"}},
        {LogbookManager::LANDINGS, {"12", "-3", "+7"}, {"", "1.5", "-", std::string(1000000, '1')}},
        {LogbookManager::TOTAL_HOURS, {"1", ".5", "-2.75"}, {"", "1.", "1e3", "1.2.3"}},
        {LogbookManager::REMARKS, {"", "two\nlines", std::string(1000000, '1')}, {}},
    };
    for (const auto& expected : cases) {
        const LogbookManager::Format format = LogbookManager::types[expected.column];
        for (const std::string& text : expected.good) EXPECT_TRUE(LogbookManager::isWellFormed(text, format));
        for (const std::string& text : expected.bad)
            EXPECT_FALSE(LogbookManager::isWellFormed(text, format)) << text.substr(0, 20);
    }
}
