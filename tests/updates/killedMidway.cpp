// The program is killed at each step of an installation or a removal, and starts again.

#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

#include "charts/backgrounds/bgFile.h"
#include "shell/system/DataLocations.h"
#include "updates/TestMirror.h"
#include "updates/packages/PackageStore.h"
#include "updates/packages/removalList.h"

namespace {

int stepsToLive = -1;  // for ever

void takeStep() {
    if (stepsToLive >= 0 && stepsToLive-- == 0) raise(SIGKILL);
}

}  // namespace

// Every change to the installed files is one of these two.

extern "C" int rename(const char* from, const char* to) noexcept {
    takeStep();
    return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

extern "C" int remove(const char* path) noexcept {
    takeStep();
    return unlink(path) == 0 ? 0 : rmdir(path);
}

namespace {

struct KindOfPackage {
    friend void PrintTo(const KindOfPackage& of, std::ostream* out) { *out << of.kind; }

    const char* kind;
    std::string dropped, kept, added;  // the files from the first version to the second
};

class Installation {
public:
    Installation() {
        for (const char* folder : {"data", ".Aurilon"}) std::filesystem::create_directory(home_.path(folder));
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
        Download download{package, {}, store.getIncomingFolder(package)};
        const std::atomic<bool> abort = false;
        ASSERT_EQ(PackageFetch(
                      download, Mirror(mirror_.path("/")), [](auto...) {}, abort)
                      .run(),
                  Download::Outcome::Complete);
        ASSERT_EQ(store.install(download), PackageStore::Result::Done);
    }
    void remove() const { ASSERT_EQ(PackageStore(locations_).remove("land"), PackageStore::Result::Done); }

    /// Returns the version that is installed, 0 for none.
    int restart() const {
        PackageStore store(locations_);
        store.recover();
        for (const std::string& path : findRemovals(locations_, "/")) std::remove(path.c_str());
        std::remove(home_.path("data/remList.txt").c_str());
        return store.getInstalled().empty() ? 0 : std::stoi(store.getInstalled().front().version);
    }

    /// The names of the installed files of packages, with "sci" for each chart that is announced.
    std::vector<std::string> listFiles() const {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(home_.path(".Aurilon"))) {
            const std::filesystem::path& path = entry.path();
            if (path.string().find("incoming") != std::string::npos) continue;
            if (path.extension() == ".sci") names.push_back("sci");
            for (const char* extension : {".dat", ".terr", ".png"})
                if (path.extension() == extension) names.push_back(path.filename());
        }
        return names;
    }
    std::size_t countIndexedRasterCharts() const {
        return parseBgFile(locations_.getAbsolutePath("Images/Aurilon_vfr.bg")).areas.size();
    }

private:
    const TemporaryFolder home_;
    DataLocations locations_{home_.path("/")};
    TestMirror mirror_;
};

class KilledMidway : public testing::TestWithParam<KindOfPackage> {
protected:
    /// False when the work has fewer steps.
    static bool killAt(int step, const std::function<void()>& work) {
        const pid_t process = fork();
        if (process == 0) {
            stepsToLive = step;
            work();
            _exit(HasFailure());
        }
        int status = 0;
        waitpid(process, &status, 0);
        EXPECT_TRUE(status == 0 || (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL));
        return WIFSIGNALED(status);
    }

    /// Kills the work at each of its steps. Afterwards one of the two versions is there, whole and alone.
    void expectEither(int before, int after, const std::function<void(Installation&)>& work) {
        for (int step = 0;; ++step) {
            SCOPED_TRACE(step);
            Installation installation;
            if (before > 0) installation.install(GetParam(), before);
            const bool isKilled = killAt(step, [&] { work(installation); });
            const int version = installation.restart();
            ASSERT_THAT(version, testing::AnyOf(isKilled ? before : after, after));
            expectFilesOf(version, installation);
            EXPECT_TRUE(isKilled || step > 2) << "the steps are not seen";
            if (!isKilled) return;

            work(installation);
            EXPECT_EQ(installation.restart(), after);
            expectFilesOf(after, installation);
        }
    }

private:
    static void expectFilesOf(int version, const Installation& installation) {
        const KindOfPackage& of = GetParam();
        std::vector<std::string> files;
        if (version > 0) files = {of.kept, version == 1 ? of.dropped : of.added};
        const std::string kind = of.kind;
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

TEST_P(KilledMidway, ARemovalLeavesAllOrNothing) {
    expectEither(1, 0, [](Installation& installation) { installation.remove(); });
}

INSTANTIATE_TEST_SUITE_P(Kinds, KilledMidway,
                         testing::Values(KindOfPackage{"chart", "Names.dat", "Elements.dat",
                                                       "AreaLeafes.dat"},
                                         KindOfPackage{"terrain", "1.terr", "2.terr", "3.terr"},
                                         KindOfPackage{"image", "vfr_1.png", "vfr_2.png", "vfr_3.png"}),
                         testing::PrintToStringParamName());
