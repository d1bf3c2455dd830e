// The program is killed at each step of an installation, a removal or a move, and at those of the starts
// after it, until one comes through.

#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "charts/backgrounds/bgFile.h"
#include "foundation/Counted.h"
#include "foundation/irrlicht.h"
#include "shell/system/DataLocations.h"
#include "shell/system/dataMoves.h"
#include "updates/TestMirror.h"
#include "updates/dataFolderMove.h"
#include "updates/packages/PackageStore.h"

namespace {

// Steps that still succeed before the fatal one. killAt sets it in the child process, so the
// parent's copy stays negative and its own file changes are never interrupted.
int stepsToLive = -1;  // for ever

void takeStep() {
    // With 2, two calls pass and lower the counter to 0, and the third dies before making its
    // change. A negative value is neither lowered nor fatal.
    if (stepsToLive >= 0 && stepsToLive-- == 0) raise(SIGKILL);
}

}  // namespace

// Every change to the installed files is one of these.

extern "C" int rename(const char* from, const char* to) noexcept {
    // These definitions take the place of the C library's functions in this program. Calling
    // renameat instead of rename keeps the call from landing here again.
    takeStep();
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

extern "C" int remove(const char* path) noexcept {
    takeStep();
    // A folder is removed when unlink fails on it. Both attempts together count as one step.
    return unlink(path) == 0 ? 0 : rmdir(path);
}

extern "C" int unlinkat(int folder, const char* name, int flags) noexcept {  // of whole folders
    takeStep();
    // The raw system call avoids recursion into this function.
    return static_cast<int>(syscall(SYS_unlinkat, folder, name, flags));
}

namespace {

/// False when the work has fewer steps.
bool killAt(int step, const std::function<void()>& work) {
    // The child works on a copy of the memory, so what it did to the disk is all that the parent
    // can see afterwards.
    const pid_t process = fork();
    if (process == 0) {
        stepsToLive = step;
        work();
        // Leaves without running destructors, so the child does not destroy its copy of the
        // Installation that the parent still uses. The exit status carries failed expectations
        // over, since the child's test records are lost.
        _exit(testing::Test::HasFailure());
    }
    int status = 0;
    waitpid(process, &status, 0);
    // A crash by another signal or a failed expectation in the child is an error; dying at the
    // chosen step is not.
    EXPECT_TRUE(status == 0 || (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL));
    return WIFSIGNALED(status);
}

// Version 1 consists of dropped and kept, version 2 of kept and added. An upgrade thus has to
// delete, replace and create a file: for terrain, 1.terr goes, 2.terr changes and 3.terr arrives.
struct KindOfPackage {
    friend void PrintTo(const KindOfPackage& of, std::ostream* out) { *out << of.kind; }

    const char* kind;
    std::string dropped, kept, added;  // the files from the first version to the second
};

// A data folder in a temporary place, with a mirror offering packages for it. Tests change it in
// child processes and inspect the disk from the parent.
class Installation {
public:
    Installation() {
        for (const char* folder : {"data", ".Aurilon/Images", ".Aurilon/Terrain", ".Aurilon/ChartData"})
            std::filesystem::create_directories(home_.path(folder));
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"})
            places.set("", key, home_.path("/"));
        EXPECT_TRUE(places.save(home_.path("data/data.ini")));
        locations_.loadPaths();
    }

    /// Each file holds the version.
    void install(const KindOfPackage& of, int version) {
        const std::string text = std::to_string(version);
        const Package package = mirror_.offer(
            "land", of.kind, {{of.kept, text}, {version == 1 ? of.dropped : of.added, text}}, version);
        PackageStore store(locations_);
        // The store names the folder that the fetch fills, and install follows only after a
        // complete fetch.
        Download download{package, {}, store.getIncomingFolder(package)};
        const std::atomic<bool> abort = false;
        ASSERT_EQ(PackageFetch(
                      download, Mirror(mirror_.path("/")), [](auto...) {}, abort)
                      .run(),
                  Download::Outcome::Complete);
        ASSERT_EQ(store.install(download), PackageStore::Result::Done);
    }
    void remove() const {
        const PackageStore store(locations_);
        for (const Package& package : store.getInstalled())
            ASSERT_EQ(store.remove(package), PackageStore::Result::Done);
    }

    // Repeats the startup work with fresh DataLocations, as a new process would. Moves are
    // finished before the store recovers, so that it does not work on folders that are halfway
    // through a move.
    DataLocations start() const {
        DataLocations locations(home_.path("/"));
        locations.loadPaths();
        finishMoves(locations);
        PackageStore(locations).recover();
        return locations;
    }
    std::string getFolder(const std::string& kind) const { return locations_.getAbsolutePath(kind); }

    /// Returns the version that is installed, 0 for none.
    int restart() const {
        // Each round continues on the disk state left by the one before and is killed one step
        // later. The loop ends with the first start that comes through.
        for (int step = 0; killAt(step, [this] { start(); });) ++step;
        const auto installed = PackageStore(locations_).getInstalled();
        return installed.empty() ? 0 : std::stoi(installed.front().version);
    }

    /// The installed files of packages with what they hold, and "sci" for each chart that is announced.
    std::vector<std::string> listFiles() const {
        std::vector<std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(home_.path(".Aurilon"))) {
            const std::filesystem::path& path = entry.path();
            // Downloads in the incoming folder do not count as installed.
            if (path.string().find("incoming") != std::string::npos) continue;
            if (path.extension() == ".sci") files.push_back("sci");
            for (const char* extension : {".dat", ".terr", ".png"})
                if (path.extension() == extension)
                    files.push_back(path.filename().string() + readBytes(path));
        }
        return files;
    }
    std::size_t countIndexedRasterCharts() const {
        return parseBgFile(locations_.getAbsolutePath("Images/Aurilon_vfr.bg")).areas.size();
    }

private:
    // Declared before locations_, whose initializer needs its path.
    const TemporaryFolder home_;
    DataLocations locations_{home_.path("/")};
    TestMirror mirror_;
};

class KilledMidway : public testing::TestWithParam<KindOfPackage> {
protected:
    /// Kills the work at each of its steps. Afterwards one of the two versions is there, whole and alone.
    void expectEither(int before, int after, const std::function<void(Installation&)>& work,
                      bool isBeforeInUse = true) {
        // Each round prepares a fresh Installation and kills the work one step later than the
        // last. The round in which the work survives is the final one.
        for (int step = 0;; ++step) {
            SCOPED_TRACE(step);
            Installation installation;
            if (before > 0) installation.install(GetParam(), before);
            // Without this start, no recovery has run on the first version when the work begins.
            if (isBeforeInUse) installation.start();
            const bool isKilled = killAt(step, [&] { work(installation); });
            const int version = installation.restart();
            // A killed upgrade from 1 to 2 may end as either version, depending on the step. One
            // that ran through must give 2, as both choices are then the same.
            ASSERT_THAT(version, testing::AnyOf(isKilled ? before : after, after));
            expectFilesOf(version, installation);
            // If the work bypassed the replaced functions, it would survive step 0 and the test
            // would pass without a single kill.
            EXPECT_TRUE(isKilled || step > 0) << "the steps are not seen";
            if (!isKilled) return;

            // Doing the interrupted work again has to succeed from whichever version the restart
            // left.
            work(installation);
            EXPECT_EQ(installation.restart(), after);
            expectFilesOf(after, installation);
        }
    }

private:
    static void expectFilesOf(int version, const Installation& installation) {
        const KindOfPackage& of = GetParam();
        std::vector<std::string> files;
        const std::string text = std::to_string(version);
        // Names are joined with contents as in listFiles: version 2 of the image package gives
        // vfr_2.png2 and vfr_3.png2, so a file left from version 1 shows up.
        if (version > 0) files = {of.kept + text, (version == 1 ? of.dropped : of.added) + text};
        const std::string kind = of.kind;
        // Compared before "sci" is added, while files still counts just the package's own files.
        EXPECT_EQ(installation.countIndexedRasterCharts(), kind == "image" ? files.size() : 0);
        if (version > 0 && kind == "chart") files.push_back("sci");
        EXPECT_THAT(installation.listFiles(), testing::UnorderedElementsAreArray(files));
    }
};

}  // namespace

TEST_P(KilledMidway, AFirstInstallationLeavesAllOrNothing) {
    expectEither(0, 1, [](Installation& installation) { installation.install(GetParam(), 1); });
}

TEST_P(KilledMidway, AnUpgradeLeavesOneOfTheVersions) {
    expectEither(1, 2, [](Installation& installation) { installation.install(GetParam(), 2); });
}

TEST_P(KilledMidway, AnUpgradeOfOneThatWaitsLeavesOneOfTheVersions) {
    const auto upgrade = [](Installation& installation) { installation.install(GetParam(), 2); };
    expectEither(1, 2, upgrade, false);
}

TEST_P(KilledMidway, ARemovalLeavesAllOrNothing) {
    expectEither(1, 0, [](Installation& installation) { installation.remove(); });
}

TEST(KilledMove, LeavesOneWholeSetOfTheFiles) {
    const Counted<irr::IrrlichtDevice> device{irr::createDevice(irr::video::EDT_NULL)};
    for (const std::string kind : {"Logs/", "Terrain/"}) {
        bool isKilled = true;
        int step = 0;
        for (; isKilled; ++step) {
            SCOPED_TRACE(kind + std::to_string(step));
            const Installation installation;
            const TemporaryFolder disk;
            const std::string old = installation.getFolder(kind), next = disk.path(".Aurilon/") + kind;
            for (const std::string& folder : {old, next})
                std::filesystem::create_directories(folder + "2024");
            for (const char* name : {"a.dat", "2024/b.dat"}) writeBytes(old + name, name);
            // This clashes with a file to be moved, which shows whether the move keeps the
            // destination's file or replaces it.
            writeBytes(next + "a.dat", "other");
            isKilled = killAt(step, [&] {
                DataLocations locations = installation.start();
                EXPECT_TRUE(moveDataFolder(*device, locations, kind, disk.path("/")));
            });

            // The starts after the move are killed step by step too, before the folder in use is
            // looked up.
            installation.restart();
            const std::string used = installation.start().getAbsolutePath(kind);
            const bool isMoved = used == next, isMixed = kind == "Logs/";
            EXPECT_TRUE(isKilled || isMoved);
            // After a move, logs keep both files, the arriving one as a-2.dat beside "other".
            // Terrain replaces the destination's file, so a.dat holds its own name there. Without
            // a move, the old folder still has a.dat.
            EXPECT_EQ(readBytes(used + (isMoved && isMixed ? "a-2.dat" : "a.dat")), "a.dat");
            EXPECT_EQ(readBytes(used + "2024/b.dat"), "2024/b.dat");
            EXPECT_EQ(readBytes(next + "a.dat"), isMoved && !isMixed ? "a.dat" : "other");
            // The folder not in use must not keep a second copy.
            EXPECT_EQ(std::filesystem::exists((isMoved ? old : next) + "2024/b.dat"), false);
            // Nothing but folders may remain on the new disk outside the destination, so leftovers
            // of an interrupted copy are noticed.
            for (const auto& entry : std::filesystem::recursive_directory_iterator(disk.path(".Aurilon")))
                EXPECT_TRUE(entry.is_directory() || entry.path().string().starts_with(next)) << entry.path();
        }
        // step is raised after the surviving round as well, so 4 means that three rounds were
        // killed.
        EXPECT_GT(step, 3) << "the steps are not seen";
    }
}

// The extensions have to be among those that listFiles collects. PrintTo supplies the kind as the
// test name's suffix.
INSTANTIATE_TEST_SUITE_P(Kinds, KilledMidway,
                         testing::Values(KindOfPackage{"chart", "Names.dat", "Elements.dat",
                                                       "AreaLeafes.dat"},
                                         KindOfPackage{"terrain", "1.terr", "2.terr", "3.terr"},
                                         KindOfPackage{"image", "vfr_1.png", "vfr_2.png", "vfr_3.png"}),
                         testing::PrintToStringParamName());
