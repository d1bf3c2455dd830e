#include "updates/UpdateManager.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "charts/IChart.h"
#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "gui/ModalLayers.h"
#include "shell/Context.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "terrain/tiles/tileFiles.h"
#include "updates/dataFolderMove.h"

using namespace irr;

static const std::wstring restartNotice = L"The change counts from the next start of Aurilon.";

static const wchar_t* explain(Download::Outcome failure) {
    using enum Download::Outcome;
    switch (failure) {
        case Unreachable:
            return L"The connection failed. Install it again to go on where it stopped.";
        case NoRoom:
            return L"There is no room for it, or its folder can't be written.";
        case Empty:
            return L"The package has no files.";
        case BadFileList:
            return L"Its list of files is not valid.";
        default:
            return L"A file of it is damaged.";
    }
}

static const wchar_t* explain(PackageStore::Result failure) {
    if (failure == PackageStore::Result::TooManyCharts)
        return L"There are too many packages. Remove one first.";
    if (failure == PackageStore::Result::SecondChartKind)
        return L"Raster charts of another kind are installed. Remove those first.";
    return L"The disk is full or can't be written.";
}

/// Names the data that `path` leads to when they are missing, or with an empty path all such data.
static std::wstring describeMissingData(const DataLocations& locations, const std::string& path) {
    std::string list;
    for (const auto& [name, place, folder] : locations.getMissingData())
        if (path.empty() || path.starts_with(folder)) list += name + ": " + place + "\n";
    if (list.empty()) return {};
    return L"These data are missing:\n" + convertUtf8ToWString(list) +
           L"Plug their disk in and start Aurilon again, or choose another place: Data, Packages, Move data.";
}

/// Takes it off the queue, with all that has been fetched of it. While the disk of that is away, it waits.
static void forget(const Package& package, const PackageStore& store, DownloadQueueFile& queue) {
    if (store.removeIncoming(package))
        queue.remove(package.id);
    else
        queue.giveUp(package.id);
}

UpdateManager::UpdateManager(Context& context)
    : context_(context),
      account_(context),
      store_(*context.systemManager),
      queue_(context.getPath("data/Packages/queue.ini")),
      line_(context),
      window_(context, *this),
      disks_(context) {
    for (const Package& package : queue_.readGivenUp())
        if (store_.hasIncoming(package)) forget(package, store_, queue_);
}

void UpdateManager::checkInstalled() {
    const std::wstring missing = describeMissingData(*context_.systemManager, "");
    if (!missing.empty()) return showMessageBox(*context_.device, missing);
    const std::vector<PackageStore::Installed> installed = store_.getInstalled();
    for (const PackageStore::Installed& package : installed)
        if (package.isWaiting)  // though the start would have completed it
            tell(convertUtf8ToWString(package.name) + L" was not installed.\n" +
                     explain(PackageStore::Result::WriteError),
                 true);
    const bool hasData = !installed.empty() || (context_.chart && context_.chart->getVendorCount() > 0) ||
                         !listTiles(context_.getPath("Terrain/")).empty();
    if (!hasData || std::ranges::count(installed, false, &PackageStore::Installed::isWhole) > 0)
        showPackages();
}

void UpdateManager::continueUpgrades(bool ask) {
    forgetInstalled();
    const std::vector<Download> waiting = queue_.read();
    if (waiting.empty()) return;
    constexpr int giveUp = 1;
    const auto choice = ask ? startChooseFromListDialog(context_, L"Some downloads are not finished.",
                                                        {L"Go on with them", L"Give them up"})
                            : 0;
    if (!choice) return;
    for (const Download& download : waiting) {
        if (choice == giveUp)
            forget(download.package, store_, queue_);
        else
            install(download.package, download.mirrors);
    }
}

/// The last run may have ended before it could take them off the queue.
void UpdateManager::forgetInstalled() {
    const std::vector<Download> waiting = queue_.read();
    if (waiting.empty()) return;
    const std::vector<PackageStore::Installed> installed = store_.getInstalled();
    for (const Download& download : waiting) {
        const auto isSame = [&](const PackageStore::Installed& package) {
            return package.isWhole && package.id == download.package.id &&
                   package.version == download.package.version;
        };
        if (std::ranges::any_of(installed, isSame) && !store_.hasIncoming(download.package))
            queue_.remove(download.package.id);
    }
}

std::vector<Package> UpdateManager::getWaiting() const {
    std::vector<Package> packages;
    for (const Download& download : queue_.read())
        if (isFetching(download.package.id)) packages.push_back(download.package);
    return packages;
}

void UpdateManager::install(const Package& package, const std::vector<Mirror>& mirrors) {
    if (mustRestartFirst() || isFetching(package.id)) return;
    takeConclusion();
    const Download download{package, mirrors, store_.getIncomingFolder(package)};
    const std::wstring missing =
        describeMissingData(*context_.systemManager, context_.getPath(getKindFolder(package.kind)));
    if (!missing.empty())
        return tell(convertUtf8ToWString(package.name) + L" was not installed.\n" + missing, true);
    if (download.folder.empty())
        return tell(convertUtf8ToWString(package.name) + L" was not installed.\n" +
                        explain(PackageStore::Result::WriteError),
                    true);
    queue_.add(download);
    downloads_.add(download);
    window_.refresh();
}

void UpdateManager::Update() {
    disks_.update();
    // In the window news are boxes, and one of them must not come between a question and the finger.
    const bool isAsking =
        window_.isOpen() && isUnderModalScreen(*context_.device->getGUIEnvironment()->getRootGUIElement());
    if (!isAsking) takeNews();
    line_.update(downloads_, getSecs());
    window_.update();
}

void UpdateManager::takeNews() {
    if (conclusion_.valid()) {
        if (conclusion_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) takeConclusion();
    } else if (const auto download = downloads_.claimFinished()) {
        conclusion_ = std::async(std::launch::async, conclude, *download, store_, queue_);
    }
    if (needsRestart_ && downloads_.isIdle() && window_.isOpen()) offerRestart();
}

void UpdateManager::takeConclusion() {
    if (!conclusion_.valid()) return;
    Conclusion conclusion = conclusion_.get();
    downloads_.takeFinished();
    queue_ = std::move(conclusion.queue);
    needsRestart_ |= conclusion.needsRestart;
    if (!conclusion.news.empty()) tell(conclusion.news, conclusion.isFailure);
    window_.refresh();
}

/// What may work another time stays in the queue of the next start.
UpdateManager::Conclusion UpdateManager::conclude(const Download& download, const PackageStore& store,
                                                  DownloadQueueFile queue) {
    using enum Download::Outcome;
    const std::wstring name = convertUtf8ToWString(download.package.name),
                       failure = name + L" was not installed.\n";
    bool staysInQueue = download.outcome == Unreachable || download.outcome == NoRoom;
    Conclusion conclusion{.queue = std::move(queue)};
    if (download.outcome == Empty) writeLog("ERROR: No files in package.\n");
    if (download.outcome == Complete) {
        const auto result = store.install(download);
        conclusion.isFailure = result != PackageStore::Result::Done;
        conclusion.needsRestart = !conclusion.isFailure && download.package.countsFromNextStart();
        staysInQueue = result == PackageStore::Result::WriteError;
        const std::wstring success =
            name + L" is installed." + (conclusion.needsRestart ? L"\n" + restartNotice : L"");
        conclusion.news = conclusion.isFailure ? failure + explain(result) : success;
    } else if (download.outcome != Cancelled) {
        conclusion.news = failure + explain(download.outcome);
    }
    if (!staysInQueue) forget(download.package, store, conclusion.queue);
    return conclusion;
}

void UpdateManager::remove(const Package& package) {
    if (mustRestartFirst()) return;
    takeConclusion();
    const std::wstring failure = convertUtf8ToWString(package.name) + L" was not removed.\n",
                       missing = describeMissingData(*context_.systemManager,
                                                     context_.getPath(getKindFolder(package.kind)));
    if (!missing.empty()) return tell(failure + missing, true);
    const auto result = store_.remove(package);
    if (result == PackageStore::Result::Done) {
        forget(package, store_, queue_);  // a next version may have arrived in part
        needsRestart_ |= package.countsFromNextStart();
    } else {
        tell(failure + explain(result), true);
    }
    window_.refresh();
}

void UpdateManager::moveData() {
    if (!downloads_.isIdle() || tiles_.isRunning())
        return tell(L"Data can be moved once all downloads have ended.", true);
    const bool needsRestart = runDataFolderMove(context_);
    disks_.begin();
    if (needsRestart) offerRestart();
    window_.refresh();
}

bool UpdateManager::mustRestartFirst() {
    const bool hasMoved = context_.systemManager->hasMoved("");
    if (hasMoved) tell(L"Data have been moved. Please restart Aurilon first.", true);
    return hasMoved;
}

void UpdateManager::offerRestart() {
    needsRestart_ = false;
    restart_.ask(*context_.device, {restartNotice, L"Exit now", L"Later"},
                 [this] { context_.setShallExit(true); });
}

void UpdateManager::tell(const std::wstring& text, bool isFailure) {
    writeLog(convertWStringToUtf8String(text) + "\n");
    tellNews(context_, this, text, isFailure, window_.isOpen());
}
