#pragma once

#include <future>
#include <string>
#include <vector>

#include "gui/Question.h"
#include "updates/Account.h"
#include "updates/DiskWatch.h"
#include "updates/DownloadLine.h"
#include "updates/OSMTileUpdater.h"
#include "updates/PackageWindow.h"
#include "updates/packages/DownloadQueueFile.h"
#include "updates/packages/DownloadThread.h"
#include "updates/packages/PackageStore.h"

/// Fetches, installs, removes and moves charts, terrain and images. It is made before the panels and goes
/// after them. Main thread only.
class UpdateManager {
public:
    explicit UpdateManager(Context& context);

    // At the start

    /// Names a place whose disk is missing. Shows the packages when one has lost its files, or when there are
    /// no data at all.
    void checkInstalled();
    /// Goes on with what the last run has not finished; with `ask`, only if the user wants that.
    void continueUpgrades(bool ask);

    // Each frame of the main loop

    /// Installs what has been fetched, and warns of a disk that drops out: its mountains would become sea.
    void Update();
    void processEvent(const irr::SEvent& event) { window_.processEvent(event); }
    void Render() const { line_.render(); }
    /// The row above which other things may be drawn: that of the progress line while something is fetched,
    /// else the end of the screen.
    int getDownloadIndicationY() const { return line_.getTop(); }

    void OnScreenChanged() { window_.rebuild(); }
    /// Returns at once.
    void showPackages() { window_.open(); }

    // What the window does. The user is told how it went.

    std::vector<PackageStore::Installed> getInstalled() const { return store_.getInstalled(); }
    std::vector<Package> getWaiting() const;
    /// From install() until it is installed or given up.
    bool isFetching(const std::string& id) const { return downloads_.has(id); }
    bool canCancel(const std::string& id) const { return downloads_.canCancel(id); }
    /// Whether a package is being installed, for which install() and remove() would wait.
    bool isInstalling() const { return conclusion_.valid(); }

    void install(const Package& package, const std::vector<Mirror>& mirrors);
    void cancel(const std::string& id) { downloads_.cancel(id); }
    void remove(const Package& package);
    /// Waits for the user.
    void moveData();
    /// Tells the user when data have been moved, since chart and terrain still use the old folders.
    bool mustRestartFirst();

    Account& getAccount() { return account_; }
    OSMTileUpdater& getTileUpdater() { return tiles_; }

private:
    /// What has become of a download that has ended.
    struct Conclusion {
        std::wstring news{};  // for the user; empty when he has cancelled it
        bool isFailure = true, needsRestart = false;
        DownloadQueueFile queue;  // from now on
    };
    /// Installs it. That is for a thread of its own, since a slow card takes seconds until all is on it.
    static Conclusion conclude(const Download& download, const PackageStore& store, DownloadQueueFile queue);
    /// Waits for the thread. Until then nobody else may change packages or queue.
    void takeConclusion();
    void takeNews();
    void forgetInstalled();
    /// Only in the window, since in flight a slip of the finger would end the program.
    void offerRestart();
    void tell(const std::wstring& text, bool isFailure);

    Context& context_;
    Account account_;
    PackageStore store_;
    DownloadQueueFile queue_;
    DownloadThread downloads_;
    std::future<Conclusion> conclusion_;  // of the first download that has ended
    OSMTileUpdater tiles_;
    DownloadLine line_;
    PackageWindow window_;

    DiskWatch disks_;
    bool needsRestart_ = false;  // and the user hasn't been offered it yet
    Question restart_;
};
