/*
 * Checks that moving terrain to another disk loses nothing, whenever the move is cut off or a disk
 * is pulled out. A move goes through beginMove, which names a folder for the copy, the copying
 * itself, completeMove, which switches the place, and finishMoves, which puts the copy into its
 * final folder and later removes the originals. Pending moves are kept in data.ini, so start() can
 * take them up again from there. Renaming "new" or "old" to "away" plays the part of pulling out
 * that disk, and renaming it back that of plugging it in.
 */
#include "shell/system/dataMoves.h"

#include <functional>

#include "foundation/text/IniFile.h"
#include "shell/system/DataLocations.h"
#include "support/TemporaryFolder.h"

namespace fs = std::filesystem;

namespace {

/// Terrain that has been copied from one place to another and counts there from the next start on.
class DataMoves : public testing::Test {
protected:
    // Starts with all data at "old", while "new" already has a terrain folder with another file,
    // which a finished move has to replace.
    DataMoves() {
        for (const char* folder : {"data", "old/.Aurilon/Terrain", "new/.Aurilon/Terrain"})
            fs::create_directories(folder_.path(folder));
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"})
            places.set("", key, folder_.path("old/"));
        EXPECT_TRUE(places.save(folder_.path("data/data.ini")));
        writeBytes(old + "1.terr", "mine");
        writeBytes(next + "2.terr", "replaced");
    }

    // Goes only as far as the copy: the place in use is still the old one, and the copy lies in a
    // folder of its own on the new disk.
    std::string copy(DataLocations& locations) const {
        const std::string copy = beginMove(locations, "Terrain/", folder_.path("new/.Aurilon/"));
        fs::copy(old, copy + "Terrain", fs::copy_options::recursive);
        return copy;
    }
    void switchTo(DataLocations& locations, const std::string& copy, bool removesOriginals = true) const {
        ASSERT_TRUE(
            completeMove(locations, "Terrain/", folder_.path("new/.Aurilon/"), copy, removesOriginals));
    }
    // Reads the places afresh, as a new run of the program does. Calling finishMoves on the
    // DataLocations that made the switch is different: that run may still have the originals open,
    // so they stay.
    DataLocations start() const {
        DataLocations locations(folder_.path("/"));
        locations.loadPaths();
        finishMoves(locations);
        return locations;
    }
    // The unnamed section with the places is always there; each further section is a pending move.
    std::size_t countMoves() const { return IniFile(folder_.path("data/data.ini")).getSections().size() - 1; }

    const TemporaryFolder folder_;
    const std::string old = folder_.path("old/.Aurilon/Terrain/"),
                      next = folder_.path("new/.Aurilon/Terrain/");
};

}  // namespace

TEST_F(DataMoves, ThatWereCutOffLeaveNothing) {
    DataLocations locations = start();
    const std::string copied = copy(locations);
    fs::rename(folder_.path("new"), folder_.path("away"));
    // The leftover copy can't be reached now, so the move has to stay noted until its disk is
    // back.
    start();
    EXPECT_EQ(countMoves(), 1u) << "it waits for its disk";
    fs::rename(folder_.path("away"), folder_.path("new"));
    EXPECT_EQ(start().getAbsolutePath("Terrain/"), old);
    EXPECT_FALSE(fs::exists(copied));
    EXPECT_EQ(readBytes(next + "2.terr"), "replaced");
    EXPECT_EQ(countMoves(), 0u);
}

TEST_F(DataMoves, WaitForTheirDiskWhileAnotherLiesThere) {
    DataLocations locations = start();
    switchTo(locations, copy(locations));  // and the disk is pulled out before the copy gets its place
    fs::rename(folder_.path("new"), folder_.path("away"));
    start();
    // An empty folder at the same path looks like the new disk but lacks the copy. The move must
    // neither count as finished nor cost the originals, which are the only terrain within reach.
    fs::create_directories(next);
    start();
    EXPECT_EQ(readBytes(old + "1.terr"), "mine");
    fs::remove_all(folder_.path("new"));
    fs::rename(folder_.path("away"), folder_.path("new"));
    // Now the right disk is back, and one start both puts the copy in place and removes the
    // originals.
    start();
    EXPECT_EQ(readBytes(next + "1.terr"), "mine");
    EXPECT_FALSE(fs::exists(old));
    EXPECT_EQ(countMoves(), 0u);
}

TEST_F(DataMoves, ThatWereTakenBackLeaveNoTrace) {
    DataLocations locations = start();
    switchTo(locations, copy(locations));
    finishMoves(locations);
    fs::rename(folder_.path("new"), folder_.path("away"));
    DataLocations without = start();
    // Goes back to the old place without a copy, hence the empty string, while the new disk is
    // away.
    ASSERT_TRUE(completeMove(without, "Terrain/", folder_.path("old/.Aurilon/"), "", false));
    fs::rename(folder_.path("away"), folder_.path("new"));
    EXPECT_EQ(start().getAbsolutePath("Terrain/"), old);
    EXPECT_EQ(countMoves(), 0u);
    // One entry is the terrain file alone; anything the moves had put beside it to recognise the
    // disk would make it two.
    for (const std::string& folder : {old, next})
        EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1) << folder;
}

TEST_F(DataMoves, ThatWereTakenBackMidwayLeaveWhatTheyWereToReplace) {
    DataLocations locations = start();
    const std::string copied = copy(locations);
    switchTo(locations, copied);
    // Stops the exchange between its two steps: the former folder has been set aside, but the copy
    // hasn't taken its place. When the move is taken back, the folder set aside has to return to
    // where it was.
    fs::rename(next, copied + "replaced");  // and the disk is pulled out
    fs::rename(folder_.path("new"), folder_.path("away"));
    DataLocations without = start();
    ASSERT_TRUE(completeMove(without, "Terrain/", folder_.path("old/.Aurilon/"), "", false));
    fs::rename(folder_.path("away"), folder_.path("new"));
    start();
    EXPECT_EQ(readBytes(old + "1.terr"), "mine");
    EXPECT_EQ(readBytes(next + "2.terr"), "replaced");
    EXPECT_FALSE(fs::exists(copied));
}

TEST_F(DataMoves, LeaveNoTraceWhereTheOriginalsStay) {
    DataLocations locations = start();
    // With false the originals are meant to stay, so nothing is left to do at a later start and no
    // move remains noted.
    switchTo(locations, copy(locations), false);
    finishMoves(locations);
    EXPECT_EQ(countMoves(), 0u);
    for (const std::string& folder : {old, next})
        EXPECT_EQ(std::distance(fs::directory_iterator(folder), {}), 1) << folder;
}

TEST_F(DataMoves, LeaveTheOriginalsUntilTheirCopiesAreInUse) {
    // Each entry changes one thing between the switch and the start that would remove the
    // originals, and each must keep them. A copy of "m" in place of "mine", for instance, is one
    // byte long instead of four.
    const std::pair<const char*, std::function<void()>> reasonsToStay[] = {
        {"another disk at the former place",
         [this] {
             // Files without an extension are those by which the old disk is recognised; without
             // them it counts as a different one.
             for (const auto& entry : fs::directory_iterator(old))
                 if (entry.path().extension().empty()) fs::remove(entry);
         }},
        {"a copy that is lost", [this] { fs::remove(next + "1.terr"); }},
        {"a copy that is cut short", [this] { writeBytes(next + "1.terr", "m"); }},
        {"a file that has come since", [this] { writeBytes(old + "3.terr", "new"); }},
        {"yet another place",
         [this] {
             // Terrain is switched once more, so the copies at "new" aren't the ones in use and
             // don't justify removing the originals.
             DataLocations locations(folder_.path("/"));
             locations.loadPaths();
             fs::create_directories(folder_.path("third"));
             ASSERT_TRUE(completeMove(locations, "Terrain/", folder_.path("third/.Aurilon/"), "", false));
         }},
    };
    for (const auto& [what, happens] : reasonsToStay) {
        SCOPED_TRACE(what);
        // Earlier rounds leave their changes behind, so the originals and the places are set up
        // anew each time.
        fs::remove_all(old);
        fs::create_directory(old);
        writeBytes(old + "1.terr", "mine");
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"})
            places.set("", key, folder_.path("old/"));
        ASSERT_TRUE(places.save(folder_.path("data/data.ini")));

        DataLocations locations = start();
        switchTo(locations, copy(locations));
        EXPECT_TRUE(locations.hasMoved("Terrain/") && !locations.hasMoved("Logs/"));
        finishMoves(locations);
        EXPECT_EQ(readBytes(next + "1.terr"), "mine");
        EXPECT_FALSE(fs::exists(next + "2.terr"));
        EXPECT_TRUE(fs::exists(old + "1.terr")) << "it is open";
        // With the old disk away, this start can't remove the originals and the move stays
        // pending. Only the start after happens() could do it.
        fs::rename(folder_.path("old"), folder_.path("away"));
        start();
        fs::rename(folder_.path("away"), folder_.path("old"));
        happens();
        start();
        EXPECT_EQ(readBytes(old + "1.terr"), "mine");
    }
}

TEST_F(DataMoves, TakeTheOriginalsAtLast) {
    DataLocations locations = start();
    switchTo(locations, copy(locations));
    EXPECT_EQ(start().getAbsolutePath("Terrain/"), next);
    EXPECT_EQ(readBytes(next + "1.terr"), "mine");
    EXPECT_FALSE(fs::exists(old));
    EXPECT_EQ(countMoves(), 0u);
}

TEST_F(DataMoves, BringBackNoCopyThatIsOutOfDate) {
    DataLocations locations = start();
    // Leaves a first copy with "mine" on the disk that is pulled out.
    switchTo(locations, copy(locations));  // and the disk is pulled out before the copy gets its place
    fs::rename(folder_.path("new"), folder_.path("away"));
    DataLocations without = start();
    ASSERT_TRUE(completeMove(without, "Terrain/", folder_.path("old/.Aurilon/"), "", false));
    DataLocations again = start();
    fs::rename(folder_.path("away"), folder_.path("new"));
    writeBytes(old + "1.terr", "newer");
    // The original is "newer" by now, and the first copy is still on the disk beside the second.
    // Finishing must take the second, or old terrain would come back.
    switchTo(again, copy(again));
    finishMoves(again);
    start();
    EXPECT_EQ(readBytes(next + "1.terr"), "newer");
    EXPECT_EQ(countMoves(), 0u);
}
