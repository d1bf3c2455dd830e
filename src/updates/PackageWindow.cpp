/*
 * Shows the packages that are offered, installed or waiting, and passes the user's wishes to the
 * UpdateManager. The rows are rebuilt as a whole by refresh(), and list entries are matched to
 * them by position. A catalogue is loaded in the background, and update() polls for it, for the
 * state of the buttons and for the progress of map tiles. Mirrors, catalogue and info text outlive
 * the layout, so that build() can show them again.
 */
#include "updates/PackageWindow.h"

#include <algorithm>
#include <regex>

#include "foundation/files/files.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/dialogs/createItemSelectElement.h"
#include "net/web/serverSettings.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/input/ShortcutManager.h"
#include "shell/prompts.h"
#include "updates/UpdateManager.h"

using namespace irr;
using namespace gui;

void PackageWindow::open() {
    build();
    // With a damaged layout build() has closed the window again, and there is nothing to load for.
    if (isOpen())
        loadCatalogue(Mirror::parseList(getServerSetting(context_.getPath(serverSettingsFile), "mirrors")));
}

void PackageWindow::rebuild() {
    if (isOpen()) build();
}

void PackageWindow::build() {
    layout_.emplace(context_, "updates");
    IGUIButton& closeButton = layout_->get<IGUIButton>("bclose");
    closeButton.setID(looks::Cancellation);
    engine::fitListBox(layout_->get<IGUIListBox>("lpackages"), context_.getRecommendedButtonHeight() * 5 / 4);
    showInfo(info_);
    refresh();
    // Leaves before the menu is hidden and messages are held back.
    if (layout_->isDamaged()) return close();

    context_.screen->hideAllPanelGUI();
    context_.screen->setMenuHidden(this, true);
    context_.screen->setAcceptMessagesEnabled(false);
    context_.eventReceiver->setBackButton(&closeButton);
    context_.shortcutManager->addShortcut({KEY_ESCAPE}, closeButton);
}

// Withdraws an open question about a removal and drops a loader that isn't done, so that neither
// acts on a closed window. The rest undoes what build() has set on the screen.
void PackageWindow::close() {
    removal_.withdraw();
    layout_.reset();
    loader_.reset();
    context_.eventReceiver->setBackButton(nullptr);
    context_.screen->setMenuHidden(this, false);
    context_.screen->setAcceptMessagesEnabled(true);
}

// What it shows

void PackageWindow::loadCatalogue(std::vector<Mirror> mirrors) {
    // The old catalogue goes at once, since its packages may not exist at the new mirrors. Until
    // the new one arrives the list shows only installed and waiting packages.
    mirrors_ = std::move(mirrors);
    catalogue_.clear();
    loader_.reset();
    if (!mirrors_.empty()) loader_.emplace(mirrors_);
    showInfo(mirrors_.empty() ? L"Tap \"Folder...\" to choose where packages come from."
                              : L"Asking for the list of packages...");
    refresh();
}

void PackageWindow::update() {
    if (!isOpen()) return;
    enableButtons();  // installations begin and end by themselves
    if (followsTiles_) followTiles();
    if (!loader_ || !loader_->isDone()) return;
    const auto catalogue = loader_->take();
    loader_.reset();
    // No value means that the list couldn't be read, an empty one that it has no packages. Both
    // leave the catalogue empty and differ only in the message.
    catalogue_ = catalogue.value_or(std::vector<Package>());
    showInfo(!catalogue           ? L"The list of packages could not be read."
             : catalogue_.empty() ? L"There are no packages."
                                  : L"Choose a package, then tap Install.");
    refresh();
}

// Merges three sources into one row per package. With A and B in the catalogue, B and C installed
// and D waiting, the rows are A, B, C, D: B is offered and installed, C and D aren't offered. The
// selected id is copied first, because the selected row itself is about to be cleared, and selects
// its row again at its new place.
void PackageWindow::refresh() {
    if (!isOpen()) return;
    const std::string selected = getSelectedRow() ? getSelectedRow()->package.id : "";
    rows_.clear();
    for (const Package& package : catalogue_) rows_.push_back({package, true, std::nullopt});
    // Finds the row of a package or appends one that isn't offered. Packages installed by hand are
    // matched by name. The reference holds only until the next call, as appending may move the
    // rows.
    const auto findRow = [this](const Package& package) -> Row& {
        const auto row = std::ranges::find_if(rows_, [&](const Row& each) {
            return package.isByHand() ? each.package.name == package.name : each.package.id == package.id;
        });
        return row != rows_.end() ? *row : rows_.emplace_back(Row{package, false, std::nullopt});
    };
    for (const PackageStore::Installed& package : manager_.getInstalled())
        findRow(package).installed = package;
    // Called only for the row it adds when there is none yet.
    for (const Package& package : manager_.getWaiting()) findRow(package);

    IGUIListBox& list = layout_->get<IGUIListBox>("lpackages");
    list.clear();
    // Entries are added in the order of the rows, without gaps: getSelectedRow() takes the index
    // of an entry for that of its row.
    for (const Row& row : rows_) {
        const u32 index = list.addItem(describe(row).c_str());
        if (row.package.id == selected) list.setSelected(static_cast<s32>(index));
    }
    enableButtons();
    showWayToPackages();
}

/// A new pilot has neither a folder nor a server, and wonders at an empty list.
void PackageWindow::showWayToPackages() const {
    const bool hasSource = !mirrors_.empty();
    IGUIElement& way = layout_->get("tempty");
    way.setVisible(!hasSource && rows_.empty());  // or it would take the list's taps
    way.setText(
        L"Charts and terrain come in packages, from a folder or from a server.\n\n"
        L"Folder: plug in the disk with your packages, tap \"Folder...\" and open the file catalogue.json "
        L"there.\n\n"
        L"Server: write \"mirrors = \" and its address into the file data/server.ini.");
    // Without a mirror the folder button is marked as the next step, even when installed packages
    // fill the list.
    layout_->get("bfolder").setID(hasSource ? -1 : looks::Confirmation);
}

static const char* compareWithInstalled(const std::string& offered, const std::string& installed) {
    const int order = compareVersions(offered, installed);
    return order == 0 ? " - installed" : order > 0 ? " - new version" : " - newer one installed";
}

// The first state that fits wins: loading hides the rest, and an incomplete installation is
// missing whatever its version. A row that isn't offered holds the installed package itself, so
// its version is compared with itself and it reads as installed. A package of 30,000 bytes shows
// as 0.1 MB.
std::wstring PackageWindow::describe(const Row& row) const {
    const double megabytes = std::max(row.package.bytes / 1e6, 0.1);  // "0.0" would look empty
    const char* const state = manager_.isFetching(row.package.id) ? " - loading"
                              : !row.installed                    ? ""
                              : !row.installed->isWhole
                                  ? " - missing"
                                  : compareWithInstalled(row.package.version, row.installed->version);
    return convertUtf8ToWString(row.package.name + " (" + roundToString(megabytes, 1) + " MB)" + state);
}

// Null without a selection. The pointer leads into the rows and is void after the next refresh().
const PackageWindow::Row* PackageWindow::getSelectedRow() const {
    const s32 selected = layout_->get<IGUIListBox>("lpackages").getSelected();
    return selected >= 0 && selected < std::ssize(rows_) ? &rows_[selected] : nullptr;
}

void PackageWindow::enableButtons() const {
    const Row* const row = getSelectedRow();
    const bool isFetching = row && manager_.isFetching(row->package.id);
    const bool canChange = row && !manager_.isInstalling();
    // Installing stays possible for an installed package, for a new version or a repair. While the
    // selected package is being fetched, the second button cancels instead and no longer depends
    // on whether an installation is running.
    layout_->get("binstall").setEnabled(canChange && row->isOffered && !isFetching);
    layout_->get("bremove").setEnabled(isFetching ? manager_.canCancel(row->package.id)
                                                  : canChange && row->installed);
    layout_->get("bremove").setText(isFetching ? L"Cancel" : L"Remove");
}

void PackageWindow::showInfo(const std::wstring& text) {
    info_ = text;
    layout_->get("tinfo").setText(info_.c_str());
}

void PackageWindow::followTiles() {
    const OSMTileUpdater& tiles = manager_.getTileUpdater();
    // The running state is read before the figures. If the thread ends in between, the next
    // update() comes here once more and shows the final ones; the other way round, old figures
    // could stay for good.
    followsTiles_ = tiles.isRunning();
    // A tile that ends the run isn't counted as tried, so fewer tried than total means an early
    // end, by the user or by a failure.
    const auto [tried, saved, total] = tiles.getProgress();
    const wchar_t* const state = followsTiles_   ? L" Tap Map tiles to stop."
                                 : tried < total ? L" Stopped before the end."
                                                 : L" Some may show only after a restart.";
    const std::wstring text =
        L"Map tiles: " + std::to_wstring(saved) + L" of " + std::to_wstring(total) + L"." + state;
    if (text != info_) showInfo(text);
}

// What it does

void PackageWindow::processEvent(const SEvent& event) {
    static constexpr std::pair<const char*, void (PackageWindow::*)()> actions[] = {
        {"binstall", &PackageWindow::install},     {"bremove", &PackageWindow::removeOrCancel},
        {"bfolder", &PackageWindow::chooseFolder}, {"bmove", &PackageWindow::move},
        {"btiles", &PackageWindow::loadTiles},     {"baccount", &PackageWindow::openAccount},
        {"bclose", &PackageWindow::close}};
    if (!isOpen() || event.EventType != EET_GUI_EVENT) return;
    const auto [caller, other, type] = event.GUIEvent;
    if (type == EGET_LISTBOX_CHANGED) enableButtons();
    if (type != EGET_BUTTON_CLICKED) return;
    // An action may close the window and with it the layout, hence the second isOpen() and the
    // return without another look at the buttons.
    for (const auto& [id, action] : actions) {
        if (caller != &layout_->get(id)) continue;
        (this->*action)();
        if (isOpen()) context_.eventReceiver->setBackButton(&layout_->get("bclose"));  // dialogs take it
        return;
    }
}

void PackageWindow::install() {
    // The package is copied, since the row would be gone if the rows were rebuilt during the call.
    if (const Row* const row = getSelectedRow()) manager_.install(Package(row->package), mirrors_);
}

void PackageWindow::removeOrCancel() {
    const Row* const row = getSelectedRow();
    if (!row) return;
    if (manager_.isFetching(row->package.id)) return manager_.cancel(row->package.id);
    // What is on the disk counts for a removal, not the offered version. The question keeps its
    // own copy, as the rows may have changed by the time it is answered.
    const Package package = row->installed ? *row->installed : row->package;
    removal_.ask(*context_.device,
                 {L"Remove " + convertUtf8ToWString(package.name) + L"?", L"Yes, remove it", L"Cancel"},
                 [this, package] { manager_.remove(package); });
}

void PackageWindow::chooseFolder() {
    static const ConstantLanguagePhrases defaultPhrases{
        {L"PackageWindow::CHOOSE", L"Open the catalogue.json of your packages"}};
    const auto catalogue = askForFile(context_, {.title = translate(L"PackageWindow::CHOOSE", defaultPhrases),
                                                 .startPath = getUserHome() + "/",
                                                 .filter = std::regex("catalogue\\.json"),
                                                 .phrases = lmgr->getPhrases(),
                                                 .width = 0.98f,
                                                 .height = 0.98f});
    // The folder of the chosen file becomes the only mirror. This lasts until open() reads the
    // mirrors from the settings again; a cancelled dialog changes nothing.
    if (catalogue) loadCatalogue({Mirror(stripFile(*catalogue))});
}

void PackageWindow::move() { manager_.moveData(); }

void PackageWindow::loadTiles() {
    OSMTileUpdater& tiles = manager_.getTileUpdater();
    // The same button starts and stops. After a stop followsTiles_ is still set, so the next
    // update() shows how far it came.
    if (tiles.isRunning()) return tiles.stop();
    if (manager_.mustRestartFirst()) return;
    const std::string store = getServerSetting(context_.getPath(serverSettingsFile), "tiles");
    if (!isServerSet(store)) return tellAndWait(context_, convertUtf8ToWString(noServerMessage));
    const auto position = findOwnPosition(*context_.sensorManager);
    if (!position)
        return tellAndWait(context_, L"Map tiles are loaded around your position, but there is none.");
    tiles.start(OSMTileUpdater::findTilesAround(*position), store, context_.getPath("Images/tiles/"));
    followsTiles_ = true;
}

void PackageWindow::openAccount() {
    Account& account = manager_.getAccount();
    const std::string name = account.getName();
    const auto choice = startChooseFromListDialog(
        context_, name.empty() ? L"Account" : L"Account: " + convertUtf8ToWString(name),
        {L"Log in", L"Create an account"});
    // The numbers are the positions in the list above; any other answer does nothing.
    if (choice == 0) account.logIn();
    if (choice == 1) account.createAccount();
}
