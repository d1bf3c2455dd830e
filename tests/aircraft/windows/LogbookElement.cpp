/*
 * Operates the logbook window by taps, drags and typed answers, and checks both what is on the
 * screen and what is in the file. Each test imports its flights with `open()`, which also opens
 * the window, and then works on the cells by their visible text. The toolkit's clock is replaced
 * by `now`, so a long tap takes no real time. Rows are numbered from #1 in the window but from 0
 * in `getFlight()`.
 */
#include "aircraft/LogbookManager.h"
#include "aircraft/durations.h"
#include "foundation/clock.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/toolkitSecs.h"
#include "support/Pilot.h"

using namespace irr;
using namespace gui;
using enum LogbookManager::Column;

class LogbookWindow : public Pilot {
protected:
    LogbookWindow() {
        // The toolkit's clock is global, so the destructor has to put the real one back for other
        // tests.
        toolkitSecs = [] { return now; };
        IniFile settings(home.path("data/config.ini"));
        // Without panels there are no other texts or buttons that a search could find by mistake.
        settings.set("", "PanelCount", "0");
        panels.OnScreenChanged(settings);
    }
    ~LogbookWindow() override { toolkitSecs = getSecs; }

    void open(const std::string& flights) {
        // Comes before the window is opened, which therefore shows these flights from its first
        // frame.
        ASSERT_TRUE(logbook.importCSV("Date,,,,,,,,,,Remarks\n" + flights, false));
        openData(L"Logbook");
        frame();
    }

    /// Taps a button and answers the box that it must open.
    void expectBox(const std::wstring& button, const std::wstring& message,
                   const std::wstring& answer = L"OK") {
        tapText(button);
        EXPECT_TRUE(isSaid(message)) << std::string(message.begin(), message.end());
        tapText(answer);
    }

    /// Scrolls the table by a slow finger.
    void drag(core::position2di way) {
        const core::position2di start(700, 100);
        press(start);
        move(start + way);
        lift(start + way);
        frame();
    }

    void edit(const std::wstring& cell, const std::wstring& question, const std::wstring& text) {
        frame();
        ASSERT_TRUE(findText(cell));
        // The centre of the visible part, as a cell may be partly scrolled out of the table.
        const core::position2di place = findText(cell)->getAbsoluteClippingRect().getCenter();
        press(place);
        // The finger rests for a second, and the frame lets the window notice it before the finger
        // is lifted. Without either, this would be a short tap.
        now += 1;
        frame();
        lift(place);
        // Yields the place to tap only if the expected question has been asked.
        const auto ok = entering(question, text)();
        ASSERT_TRUE(ok);
        tap(*ok);
        frame();
    }

    const LogbookManager::Entry& getFlight(int row) {
        // Rows follow the keys, so editing a departure time can change a flight's row. `row` must
        // be less than the number of flights.
        return std::next(logbook.getEntries().begin(), row)->second;
    }
    bool isSaved() { return readBytes(home.path("data/logbook.csv")) == logbook.exportCSV(); }

    // Static, because the clock function captures nothing. It only moves forward and isn't reset
    // between tests.
    static inline double now = 100;
    LogbookManager& logbook = *context.logbookManager;
    // The first two flights can be merged; the third has another aircraft. Together they make
    // 01:36:00, 1.6 hours and 10 landings.
    const std::string threeFlights =
        "2021-05-04,Cub,D-EABC,A,10:00:00,B,10:30:00,00:30:00,0.5,1,\n"
        "2021-05-04,Cub,D-EABC,B,11:00:00,C,12:00:00,01:00:00,1.0,2,\"two\nlines\"\n"
        "2021-05-04,Glider,D-1234,C,13:00:00,D,13:06:00,00:06:00,0.1,7,\n";
};

TEST_F(LogbookWindow, MergesAndDeletesTheSelectedFlight) {
    open(threeFlights);
    // The sums of the columns, and a remark as its cell shows it, with a space around each line.
    for (const wchar_t* text : {L"01:36:00", L"1.6", L"10", L" two\n lines "}) EXPECT_TRUE(findText(text));
    for (const wchar_t* button : {L"Delete", L"Merge up", L"Merge down"})
        expectBox(button, L"No entry selected.");
    tapText(L" #1");
    expectBox(L"Merge up", L"No entry above the selected.");
    tapText(L" #3");
    expectBox(L"Merge down", L"No entry below the selected.");
    // The window asks before it tries, so the refusal comes only after Yes.
    expectBox(L"Merge up", L"Do you really want to merge entry #3 with entry #2?", L"Yes");
    EXPECT_TRUE(
        isSaid(L"Error while merging #2 with #3. The following fields must be equal for a successful "
               L"merge: Date, Aircraft Model and Registration"));
    tapText(L"OK");

    tapText(L" #1");
    expectBox(L"Merge down", L"Do you really want to merge entry #1 with entry #2?", L"Yes");
    // From 10:00 to 12:00, including the half hour on the ground.
    EXPECT_EQ(getFlight(0)[TOTAL_TIME], "02:00:00");
    EXPECT_TRUE(isSaved());
    // The rows are numbered anew after the merge, so #2 is now the glider.
    tapText(L" #2");
    expectBox(L"Delete", L"delete the selected entry #2?", L"No");
    EXPECT_EQ(logbook.getEntries().size(), 2U);
    expectBox(L"Delete", L"delete the selected entry #2?", L"Yes");
    ASSERT_EQ(logbook.getEntries().size(), 1U);
    EXPECT_EQ(getFlight(0)[AIRCRAFT_MODEL], "Cub");
    EXPECT_TRUE(isSaved());

    EXPECT_FALSE(findText(L"Start"));
    // The Start button exists only while logging is set to manual.
    choose(findAll<IGUIComboBox>().at(0), LogbookManager::MANUAL);
    tapText(L"Start");
    EXPECT_TRUE(logbook.isLogging() && findText(L"Stop"));
    tapText(L"Add");
    // One flight was left; Start and Add have each brought another.
    EXPECT_EQ(logbook.getEntries().size(), 3U);
    tapText(L"Start");
    // Deletes everything while a flight is being logged, which must end the log too: the button
    // says Start again and the sum is 0.0.
    expectBox(L"Delete all", L"Perhaps create a backup first?", L"Yes");
    EXPECT_TRUE(logbook.getEntries().empty() && isSaved());
    EXPECT_TRUE(findText(L"Start") && findText(L"0.0"));

    tapText(L"Delete all");
    // Turning the screen closes the window, and the open question must go with it.
    rotate();
    EXPECT_FALSE(findText(L"Close") || findText(L"Yes"));
}

TEST_F(LogbookWindow, ALongTapEditsAField) {
    open(threeFlights);
    // Brings the column of the departure times into sight.
    drag({-400, 0});
    const std::wstring question = L"Please enter the Departure Time (UTC) for logbook entry #3";
    // Each refused text leaves the cell as it was, which is why 13:00:00 is found again for the
    // next attempt. The first has the wrong form, the second belongs to flight #2.
    edit(L" 13:00:00 ", question, L"12:3:00");
    EXPECT_TRUE(isSaid(L"Error: Value does not match the required format: HH:MM:SS"));
    tapText(L"OK");
    edit(L" 13:00:00 ", question, L"11:00:00");
    EXPECT_TRUE(isSaid(L"There is another entry"));
    tapText(L"OK");
    edit(L" 13:00:00 ", question, L"09:00:00");
    // With its new key the glider is first. Its total follows: 09:00 to 13:06 is 04:06:00.
    EXPECT_EQ(getFlight(0)[AIRCRAFT_MODEL], "Glider");
    EXPECT_TRUE(findText(L" 04:06:00 "));

    // The landings and remarks are further to the right.
    for (int i = 0; i < 2; ++i) drag({-600, 0});
    edit(L" 7 ", L"#Landings for logbook entry #1", L"20");
    // 20 + 1 + 2 landings.
    EXPECT_TRUE(findText(L" 20 ") && findText(L"23")) << "the sum follows";
    // Quotes, a comma, a semicolon, letters beyond ASCII, a real line feed and a backslash with an
    // n, which must not be mistaken for one.
    const std::wstring remark = L"\"\u00fc\", \u2708;\n\\n";
    edit(L" two\n lines ", L"Remarks", remark);
    EXPECT_EQ(getFlight(2)[REMARKS], "\"\u00fc\", \u2708;\n\\n");
    EXPECT_TRUE(isSaved());

    // A copy, since the logbook is emptied before the comparison.
    const auto flights = logbook.getEntries();
    for (const bool exists : {false, true}) {
        tapText(L"Export");
        findAll<IGUIEditBox>().at(0)->setText(L"copy");
        tapText(L"Save");
        // In the second round the file exists already, so the window asks before replacing it.
        if (exists) tapText(L"Yes");
        EXPECT_TRUE(isSaid(L"Successfully saved to:"));
        tapText(L"OK");
    }
    expectBox(L"Delete all", L"whole logbook", L"Yes");
    tapText(L"Import");
    frame();
    tapText(L"copy.csv");
    tapText(L"Open");
    // The exported file must give back each field, including the difficult remark.
    EXPECT_EQ(logbook.getEntries(), flights);
    EXPECT_TRUE(isSaved());
}

TEST_F(LogbookWindow, HasCellsOnlyForTheFlightsInSight) {
    std::string flights;
    // Each flight departs a second later than the last, which gives 5000 separate keys, and lasts
    // an hour, which makes the sum easy to foresee.
    for (int i = 0; i < 5000; ++i)
        flights += "2021-05-04,Cub,,," + createTimeString(i) + ",,,01:00:00,1.0,1,\n";
    open(flights);
    EXPECT_TRUE(findText(L" #5000") && findText(L"5000:00:00"));
    // The window opens at the newest flight. Dragging down moves back to older ones, until the
    // last row has no cell any more.
    for (int i = 0; i < 10; ++i) drag({0, 300});
    EXPECT_FALSE(findText(L" #5000"));
    // Eleven columns for 5000 flights would need more than 50000 texts.
    EXPECT_LT(findAll<BeautifulGUIText>().size(), 200U);
}
