#include "shell/system/SystemManager.h"

#include <sys/sysinfo.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "foundation/files/assets.h"
#include "foundation/files/disk.h"
#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/ICommonAppContext.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "shell/EventReceiver.h"
#include "shell/system/appHome.h"
#include "shell/system/dataMoves.h"
#include "shell/system/defaultSettings.h"
#include "shell/system/deviceId.h"
#include "shell/system/firstData.h"
#include "shell/system/loadFont.h"
#include "shell/system/removalList.h"

using namespace irr;
namespace fs = std::filesystem;

namespace {

constexpr const char* networkCards = "/sys/class/net";

Counted<Skin> makeSkin(const DataLocations& locations, IrrlichtDevice& device, Drawer2D& drawer) {
    Counted<gui::IGUISkin> classic(device.getGUIEnvironment()->createSkin(gui::EGST_WINDOWS_CLASSIC));
    const Skin::Services services{
        [&locations](const std::string& path) { return locations.getAbsolutePath(path); },
        setAllBeautifulTextStandardColor};
    return Counted<Skin>(new Skin(std::move(classic), device, drawer, services, Skin::Dark));
}

const wchar_t* describeLoss(const LocationDialog::Choice& known) {
    const bool isAnyKnown = !(known.logs + known.terrain + known.images + known.charts).empty();
    return isAnyKnown
               ? L"Aurilon has lost the note of where your data are (data/data.ini). The places that hold "
                 L"some are chosen: if in doubt, tap OK."
               : L"Aurilon has lost the note of where your data are (data/data.ini), and finds none here. "
                 L"Plug their disk in and start again, or choose new places.";
}

/// The context is half made: nothing of it may be taken down.
[[noreturn]] void endAtOnce() {
    std::fflush(nullptr);
    std::_Exit(0);
}

}  // namespace

SystemManager::SystemManager(ICommonAppContext& context, FlexibleFontManager& fonts, const char* programPath)
    : DataLocations(cleanPath(getAppHomePathFromArgV0(programPath))),
      context_(context),
      fonts_(fonts),
      device_(fonts.getDevice()),
      skin_(makeSkin(*this, device_, *context.getDrawer())) {
    std::error_code error;
    std::printf("cdir: %s\n", fs::current_path(error).c_str());
    std::printf("apphome: %s\n", getAppHome().c_str());
    skin_->setGUITransparency(255);
    device_.getGUIEnvironment()->setSkin(skin_.get());
}

SystemManager::~SystemManager() {
    gui::IGUIEnvironment& gui = *device_.getGUIEnvironment();
    skin_->setFont(gui.getBuiltInFont());  // the program's own ends with the font manager
    gui.setSkin(&skin_->getParentSkin());
}

void SystemManager::start() {
    const std::uint64_t memory = getSystemMemory();
    std::printf("actualRam: %llu bytes\n", static_cast<unsigned long long>(memory));
    if (const std::wstring error = getMemoryError(memory); !error.empty()) abortInitWithError(error);

    const bool hasData = hasFirstData(getAppHome()) || createFirstData();
    if (!hasData || (!arePlacesStored() && !chooseLocations(true)))
        abortInitWithError(getSavingError(getAppHome()));
    loadPaths();
    finishMoves(*this);
    removeListedFiles(*this);

    std::puts("Redeterminating Device Id...");
    deviceId_ = computeDeviceId(networkCards);
    if (deviceId_.empty()) waitForNetworkHardware();
}

void SystemManager::waitForNetworkHardware() {
    const std::wstring message =
        L"Error: No network hardware found\n(or no access to sysfs available: /sys/class/net on Linux).";
    setFontFor(message, *this, fonts_);
    while (deviceId_.empty()) {
        if (!showState(device_, message)) endAtOnce();
        device_.sleep(100);
        deviceId_ = computeDeviceId(networkCards);
    }
    skin_->setFont(device_.getGUIEnvironment()->getBuiltInFont());
}

bool SystemManager::createFirstData() {
    std::puts("cpp: Create Data");
    return ::createFirstData(getAppHome(), getStandardConfig(), [this] { return chooseLocations(false); });
}

void SystemManager::setScreenModePreference(ScreenModePreference preference) const {
    if (preference == Automatic) return;
    showMessageBox(device_,
                   L"Manual screen orientation changes are not supported on desktop operating systems.");
}

bool SystemManager::writeStandardConfig() const {
    return getStandardConfig().save(getAppHome() + "data/config.ini");
}

bool SystemManager::chooseLocations(bool areLost) {
    FlexibleFont* font = LoadFFont(*this, fonts_, "Roboto");
    if (font) {
        const core::dimension2du button(context_.getRecommendedButtonWidth(),
                                        context_.getRecommendedButtonHeight());
        const f32 scale = font->calculateOptimalScale(L"OOOOOOOO", button);
        font->setDefaultScale({scale, scale});
        skin_->setFont(font);
    }
    const LocationDialog::Choice choice = askForLocations(areLost);
    if (areLost && !device_.run()) endAtOnce();  // as to plug a disk in first
    showPleaseWait(device_);
    skin_->setFont(device_.getGUIEnvironment()->getBuiltInFont());
    if (font) fonts_.removeFont(font);

    setImagePath(choice.images + "/.Aurilon/");
    setTerrainPath(choice.terrain + "/.Aurilon/");
    setDataPath(choice.charts + "/.Aurilon/");
    setLogPath(choice.logs + "/.Aurilon/");
    std::printf("Data saved at: %s\n", getAbsolutePath("data/data.ini").c_str());
    return savePaths();
}

/// A closed window leaves what was selected.
LocationDialog::Choice SystemManager::askForLocations(bool areLost) {
    IniFile layout;
    readIniWithAssetSupport(*device_.getFileSystem(), getAbsolutePath("media/GUI/location.gui"), layout);
    std::vector<MountPoint> places = getUsableDirs();
    // Without a disk the program's folder is the only way in. It may not keep the data, so it isn't
    // preselected.
    const bool hasNoDisk = places.empty();
    if (hasNoDisk) places.push_back({getAppHome(), getAppHome(), 0, 0});
    const LocationDialog::Choice known = findKnownPlaces(places);
    const auto open = [&] {
        auto dialog = std::make_unique<LocationDialog>(device_, layout, places);
        if (areLost) dialog->setQuestion(describeLoss(known));
        return dialog;
    };
    video::IVideoDriver& driver = *device_.getVideoDriver();
    core::dimension2du screen = driver.getScreenSize();
    std::unique_ptr<LocationDialog> dialog = open();
    if (!dialog->isComplete()) abortInitWithError(L"Error: media/GUI/location.gui is missing or damaged.");
    if (hasNoDisk) dialog->deselect();
    dialog->select(known);

    EventReceiver events(context_, 200);
    device_.setEventReceiver(&events);
    for (bool chosen = false; !chosen && device_.run(); device_.sleep(10)) {
        while (!chosen && events.isEventAvailable()) chosen = dialog->processEvent(events.popEvent());
        if (driver.getScreenSize() != screen) {
            screen = driver.getScreenSize();
            std::unique_ptr<LocationDialog> fitting = open();
            fitting->takeChoiceFrom(*dialog);
            dialog = std::move(fitting);
        }
        if (!device_.isWindowActive()) continue;
        events.prepareFrame();
        engine::beginFrame(driver, {255, 0, 0, 0});
        device_.getGUIEnvironment()->drawAll();
        driver.endScene();
    }
    device_.setEventReceiver(nullptr);
    return dialog->getChoice();
}

/// Adds those that can't be offered otherwise, since their disk is missing.
LocationDialog::Choice SystemManager::findKnownPlaces(std::vector<MountPoint>& places) const {
    const LocationDialog::Choice known{findPlaceOf("Logs/", places), findPlaceOf("Terrain/", places),
                                       findPlaceOf("Images/", places), findPlaceOf("ChartData/", places)};
    for (const std::string& place : {known.logs, known.terrain, known.images, known.charts})
        if (!place.empty() && std::ranges::count(places, place, &MountPoint::path) == 0)
            places.push_back({place, place, 0, 0});
    return known;
}

void SystemManager::abortInitWithError(const std::wstring& message) {
    setFontFor(message, *this, fonts_);
    while (showState(device_, message)) device_.sleep(100);
    endAtOnce();
}

std::uint64_t SystemManager::getSystemMemory() {
    struct sysinfo system;
    constexpr std::uint64_t unknown = 262144;
    return sysinfo(&system) == 0 ? std::uint64_t{system.totalram} * system.mem_unit : unknown;
}

std::wstring SystemManager::getMemoryError(std::uint64_t bytes) {
    constexpr std::uint64_t neededMB = 999, MB = 1000000;
    if (bytes >= neededMB * MB) return {};
    return L"Error: Not enough memory (" + std::to_wstring(bytes / MB) + L"MB RAM) installed.\nAt least " +
           std::to_wstring(neededMB) + L"MB RAM are required to run \"Aurilon\".";
}

std::wstring SystemManager::getSavingError(const std::string& home) {
    const std::string settings = home + "data";
    const std::wstring folder = L"\n" + convertUtf8ToWString(fs::path(home).parent_path().string()) + L"\n";
    if (access((isThere(settings) ? settings : home).c_str(), W_OK) != 0)
        return L"Aurilon can't write to its folder:" + folder +
               L"Copy it to your home folder and start it there.";
    if (!hasRoomFor(0, home))
        return L"The disk is too full for Aurilon's settings:" + folder + L"Make room on it and start again.";
    return L"Unknown error: data could not be created.";
}

int SystemManager::getCPUCoreCount() { return get_nprocs(); }
