/*
 * Kills a process again and again while it logs flights and saves checklists, then opens the same
 * folder to see what survived. The child reports its number of flights through a pipe, and the
 * parent compares the last report with the files. At most the end of the current flight may be
 * missing, and the aircraft file must be entirely old or entirely new.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "aircraft/TestCockpit.h"
#include "foundation/clock.h"
#include "support/TemporaryFolder.h"

namespace {

constexpr int listCount = 20;

/// Flies and renames all checklists until it is killed. Reports how many flights have been logged: at first
/// and each time that one has ended.
[[noreturn]] void flyOn(const std::string& dataFolder, int report) {
    TestCockpit cockpit(dataFolder);
    Aircraft& aircraft = *cockpit.aircrafts.getAircraft(0);
    for (;;) {
        const std::size_t flights = cockpit.logbook->getEntries().size();
        if (write(report, &flights, sizeof flights) != sizeof flights) _exit(1);
        // Flight n departs at second 2n and arrives at 2n + 1, so keys never repeat and each
        // finished flight lasts one second.
        cockpit.fly(createTimeString(2 * flights), 100);
        // All lists get the same name, so a file mixed from two savings would show different ones.
        for (int i = 0; i < listCount; ++i) aircraft.getCheckList(i)->name = std::to_string(flights);
        EXPECT_TRUE(cockpit.aircrafts.saveAircrafts());
        cockpit.fly(createTimeString(2 * flights + 1), 0);
    }
}

/// Lets it run for a while. Returns the last report.
std::size_t flyUntilKilled(const std::string& dataFolder, std::uint32_t ms) {
    int report[2];
    EXPECT_EQ(pipe(report), 0);
    const pid_t process = fork();
    if (process == 0) flyOn(dataFolder, report[1]);
    // The parent must give up its writing end, or the last `read()` below would wait forever.
    close(report[1]);
    std::size_t flights = 0;
    // Waits until the child has opened its files and counted the flights, so the delay starts from
    // there.
    EXPECT_EQ(read(report[0], &flights, sizeof flights), sizeof flights);
    delay(ms);
    EXPECT_EQ(kill(process, SIGKILL), 0);
    EXPECT_EQ(waitpid(process, nullptr, 0), process);
    // The child is gone, so this empties the pipe and stops at its end with the last report in
    // `flights`.
    while (read(report[0], &flights, sizeof flights) == sizeof flights) {
    }
    close(report[0]);
    return flights;
}

}  // namespace

TEST(PowerCut, CostsAtMostTheArrival) {
    const TemporaryFolder folder;
    {
        // This cockpit is closed again before the first child opens the folder.
        TestCockpit cockpit(folder.path(""));
        auto aircraft = std::make_unique<Aircraft>();
        for (int i = 0; i < listCount; ++i) aircraft->createCheckList();
        cockpit.aircrafts.addAircraft(std::move(aircraft));
        EXPECT_TRUE(cockpit.aircrafts.saveAircrafts());
    }
    std::mt19937 random(1);
    std::size_t flights = 0;
    for (int i = 0; i < 100; ++i) {
        const std::size_t reported = flyUntilKilled(folder.path(""), random() % 60);
        const TestCockpit cockpit(folder.path(""));
        flights = cockpit.getFlights().size();
        ASSERT_GE(flights, reported);
        // One more than reported is possible, since a departure is saved before the next report.
        ASSERT_LE(flights, reported + 1);
        // A flight cut off before its landing has neither arrival nor total.
        for (const LogbookManager::Entry& flight : cockpit.getFlights())
            ASSERT_EQ(flight[LogbookManager::TOTAL_TIME],
                      flight[LogbookManager::ARRIVAL_TIME].empty() ? "" : "00:00:01");

        Aircraft* const aircraft = cockpit.aircrafts.getAircraft(0);
        ASSERT_TRUE(aircraft);
        ASSERT_EQ(aircraft->getCheckListCount(), listCount);
        for (int k = 1; k < listCount; ++k)
            ASSERT_EQ(aircraft->getCheckList(k)->name, aircraft->getCheckList(0)->name);
    }
    // Makes sure that the rounds have logged something at all.
    EXPECT_GT(flights, 0U);
}
