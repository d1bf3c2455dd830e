/*
 * Owns the parts that the whole program shares and offers them to everybody who is given the
 * Context. The constructor builds them in the order in which they need each other and shows its
 * progress meanwhile; the destructor takes them down in an order of its own. In between, loops
 * call yieldAndUpdate(), which serves the network, hardware buttons and images, holds the frame
 * rate down and notices a new screen size. A new size leads to rebuildScreen(), which measures
 * again and tells the skin and the managers. Since such loops can run before everything is made,
 * those methods check for missing parts.
 */
#include "shell/Context.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "aircraft/AircraftManager.h"
#include "aircraft/LogbookManager.h"
#include "app/LogbookHost.h"
#include "app/RateMeManager.h"
#include "app/SensorHost.h"
#include "app/input/HWInputManager.h"
#include "app/registration.h"
#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "foundation/threads/processes.h"
#include "graphics/ConcurrentImageLoader.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/materials/MaterialManager.h"
#include "graphics/skin/Skin.h"
#include "gui/guiUtilities.h"
#include "net/CURLRequestSender.h"
#include "net/ClientStats.h"
#include "net/RequestBasedJSONRPC2Client.h"
#include "net/serverSettings.h"
#include "panels/PanelManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/sensorSettings.h"
#include "shell/BlockingProcedureCaller.h"
#include "shell/EventReceiver.h"
#include "shell/LoadingProgressCallback.h"
#include "shell/input/InputSystem.h"
#include "shell/input/ShortcutManager.h"
#include "shell/input/WipeInput.h"
#include "shell/system/SystemManager.h"
#include "shell/system/defaultSettings.h"
#include "updates/UpdateManager.h"

using namespace irr;

Context::Context(IrrlichtDevice* device, const char* programPath, bool fullSetUp)
    : device(device), screenWatch_(device->getVideoDriver()->getScreenSize()), frameTimeMs_(getMilliSecs()) {
    video::IVideoDriver& driver = *device->getVideoDriver();
    // The sizes for buttons are ready before anything that might ask for them is made.
    calculateScreenDependentParams();

    fontManager = std::make_unique<FlexibleFontManager>(*device);
    fontManager->addFontLoader(std::make_unique<BMFontLoader>(*fontManager));
    Drawer2D::initStaticVars();
    drawer = std::make_unique<Drawer2D>(*device);
    imageLoader = std::make_unique<ConcurrentImageLoader>(*device);
    // Until this exists getPath() returns its argument unchanged, so the files below are opened
    // after it.
    systemManager = std::make_unique<SystemManager>(*this, *fontManager, programPath);
    skin = &systemManager->getSkin();
    systemManager->start();

    video::ITexture* logo = getPicture("media/loading.png");
    // The remainder is 0 to 7: a clock at 1700000005 seconds gives 5.jpg. Fewer photos in the
    // folder would need a smaller divisor.
    const std::string photoName = std::to_string(getEpochSecs() % 8) + ".jpg";
    video::ITexture* photo = getPicture("media/photos/" + photoName);
    LoadingProgressCallback progress(*device, logo, photo, 1.f / 12);
    progress.nextStep();

    createServerConnection();
    IniFile configuration(getPath("data/config.ini"));
    // Works on the object in memory as well as on the file, so that what follows gets usable
    // settings even when the disk can't be written.
    const std::string news = renewConfiguration(configuration);
    logger = std::make_unique<Logger>(getPath("Logs/"));
    unitConverter = std::make_unique<units::UnitConverter>(true);
    languageManager = std::make_unique<LanguageManager>(*device->getFileSystem(), getPath("media/GUI/lang"),
                                                        getPath("data/language.ini"), 0);
    lmgr = languageManager.get();

    writeLog("cpp: Create Managers");
    panelManager = std::make_unique<PanelManager>(*this);
    // The page is chosen before the manual appears. The panel manager is looked up when help is
    // wanted, not now.
    showHelpPage = [this](const std::string& page) {
        panelManager->gotoManualPage(page);
        panelManager->setManualVisible();
        panelManager->blockForManualExit();
    };
    writeLog("cpp: Load Font");
    panelManager->loadFontSettingsFromIni(configuration);
    skin->setMode(configuration.get("", "skinMode"));  // sensors may ask a question before the panels load
    sensorHost = std::make_unique<SensorHost>(*this);
    sensorManager = std::make_unique<SensorManager>(*sensorHost, *unitConverter);
    aircraftManager = std::make_unique<AircraftManager>(getPath("data/aircrafts.ini"));
    logbookHost = std::make_unique<LogbookHost>(*this);
    // Three of its arguments are references to objects made just above, which must therefore
    // outlive it.
    logbookManager =
        std::make_unique<LogbookManager>(*sensorManager, *aircraftManager, *logbookHost, getPath("data/"));
    eventReceiver = std::make_unique<EventReceiver>(*this, 200, [this] { OnMustFreeMemory(); });
    device->setEventReceiver(eventReceiver.get());
    // Needs the event receiver, which the input system joins.
    createInputSystem();
    hwInputManager = std::make_unique<HWInputManager>(*this);
    shortcutManager = std::make_unique<ShortcutManager>();
    eventReceiver->addSubEventReceiver(shortcutManager.get());
    rateMeManager = std::make_unique<RateMeManager>(*this);
    reportClientStats();
    materialManager = std::make_unique<MaterialManager>(*device);
    updateManager = std::make_unique<UpdateManager>(*this);
    drawer->setMaterialType(materialManager->getMaterialType("Alpha"));

    // Without a full set-up the managers exist but have no sensors or panels, and news about the
    // settings isn't shown.
    if (fullSetUp) {
        writeLog("cpp: Set Up Factories");
        registerFactories(*this);
        progress.nextStep();
        writeLog("cpp: Load Settings");
        progress.nextStep();
        // General settings, units and input come before the sensors and panels, which may depend
        // on them when they load.
        loadSettingFromIni(configuration);
        unitConverter->readDefaultUnitsFromIni(configuration, "");
        inputSystem->loadInputSettingsFromIni(configuration);
        progress.nextStep();
        // The sensors of last time need both conditions. With one sensor in the settings the
        // result is false, and the call below gets true; with two it depends on the hardware input
        // alone.
        const bool useLastSensors =
            hwInputManager->shouldAutoSelectPreviousSensors() && getSensorCount(configuration) != 1;
        sensorManager->loadSensorSettingsFromIni(configuration, !useLastSensors);
        progress.nextStep();
        panelManager->loadPanelSettingsFromIni(configuration, &progress, true, false);
        progress.nextStep();
        // After the panels have loaded, so that the message has a place to appear.
        if (!news.empty()) panelManager->setMessage(this, news, PanelManager::GREY, 30000);
    }
    engine::removeTexture(driver, logo);
    engine::removeTexture(driver, photo);
}

Context::~Context() {
    // Before anything is taken down, so that no event arrives at parts that are gone.
    device->setEventReceiver(nullptr);
    // Whoever uses another goes before it.
    logbookManager.reset();
    logbookHost.reset();
    sensorManager.reset();  // its sensors take back their messages
    sensorHost.reset();
    aircraftManager.reset();
    // While the font manager, drawer and skin still exist. They are older than the panels and go
    // later.
    panelManager.reset();
    updateManager.reset();
    shortcutManager.reset();
    hwInputManager.reset();
    inputSystem.reset();
    eventReceiver.reset();
    materialManager.reset();
    blockingCaller.reset();
    // Between the blocking caller, which was given this, and the request sender, which this was
    // given.
    rpc.reset();
    requestSender.reset();
    rateMeManager.reset();
    // A plain pointer to what the next line deletes.
    lmgr = nullptr;
    languageManager.reset();
    unitConverter.reset();
    skin = nullptr;
    systemManager.reset();
    imageLoader.reset();
    drawer.reset();
    fontManager.reset();
    // The last to go, so it is there for whatever is still written during the steps above.
    logger.reset();
}

// The blocking caller takes the rpc client, the device and the drawer by reference. So the drawer
// has to be made before this is called, and the destructor removes it later.
void Context::createServerConnection() {
    requestSender =
        std::make_unique<CURLRequestSender>(getServerSetting(getPath(serverSettingsFile), "rpc"), false);
    rpc = std::make_unique<RequestBasedJSONRPC2Client>(*requestSender, 1, true);
    blockingCaller =
        std::make_unique<BlockingProcedureCaller>(*rpc, *device, *drawer, getPicture("media/waiting.png"));
}

/// Leaves current settings alone. Others become the standard ones, with the old file kept beside. The answer
/// is what the user should know of it.
std::string Context::renewConfiguration(IniFile& configuration) const {
    if (isCurrent(configuration)) return {};
    // Settings without a "major" entry outside of any named section count as damaged. With one,
    // they are merely from another version.
    const bool isDamaged = !configuration.isAvailable("", "major");
    // Settings without sections hold nothing worth keeping. Others are saved under the second name
    // before the standard ones take their place.
    if (!configuration.getSections().empty()) configuration.save(getPath("data/config.old.ini"));
    const bool written = systemManager->writeStandardConfig();
    configuration = getStandardConfig();  // also where nothing can be written
    if (!written) return {};
    if (isDamaged) return "Your settings were damaged. These are the standard ones.";
    return "Aurilon has been updated to version " + getSettingsVersion() + ".";
}

/// Once per start. Nobody waits for the answer.
void Context::reportClientStats() {
    ArrayValue params;
    params.append(
        ClientStats::create({getDeviceId(), "Linux", static_cast<long long>(SystemManager::getSystemMemory()),
                             SystemManager::getCPUCoreCount()}));
    rpc->callRemoteProcedure("sendClientStats", params, nullptr, 9);
}

// Also called after a change of the screen, because the keyboard depends on isPortrait(). The
// caller then has to load the input settings again.
void Context::createInputSystem() {
    inputSystem.reset();  // leaves the event receiver before the next one joins it
    InputSystem::Inputs additional;
    additional.push_back(std::make_unique<WipeInput>(*this, 0xFFFFFFFF, 10));
    inputSystem = std::make_unique<InputSystem>(*this, keyBoardDefs(isPortrait()), "media/change.png",
                                                std::move(additional));
}

IMultiEventReceiver* Context::getEventReceiver() { return eventReceiver.get(); }

// Null until the panel manager is made, so early callers must be ready for that.
FlexibleFont* Context::getFlexibleFont() { return panelManager ? panelManager->getFlexibleFont() : nullptr; }

std::string Context::getPath(const std::string& path) const {
    return systemManager ? systemManager->getAbsolutePath(path) : path;
}

// The driver keeps its textures and owns them: the same path gives the same texture again, and
// callers must not drop it. The answer is null if the file can't be loaded.
video::ITexture* Context::getPicture(const std::string& path) const {
    return device->getVideoDriver()->getTexture(getPath(path).c_str());
}

std::string Context::getDeviceId() const { return systemManager->getDeviceId(); }

// The address is passed as one argument of its own. A failure is merely printed, and the caller
// doesn't learn of it.
void Context::gotoURL(const std::string& url) {
    std::printf("system result: %i\n", startProgram("xdg-open", {url}));
}

void Context::gotoLocationApp(ChartPosition position) {
    // The place is used twice below, once for the marker and once for the centre of the map. A
    // comma separates the two numbers, so they need a point as decimal sign.
    const std::string place = convertToString(position.latitude) + "," + convertToString(position.longitude);
    gotoURL("https://www.google.com/maps/place/" + place + "/@" + place + ",14z");
}

void Context::calculateScreenDependentParams() {
    const core::dimension2di screen(device->getVideoDriver()->getScreenSize());
    screenWidth_ = screen.Width;
    screenHeight_ = screen.Height;
    // The root of the area is the same upright and lying, so buttons keep their size when the
    // screen is turned. 1280 x 800 and 800 x 1280 both give about 1011.9, hence buttons of 128 x
    // 50. Starting with a double keeps the product from overflowing an int.
    const double size = std::sqrt(double{1} * screen.Width * screen.Height);
    recommendedButtonWidth_ = static_cast<int>(std::lround(size * 0.12649));
    recommendedButtonHeight_ = static_cast<int>(std::lround(size * 0.049410625));
}

// Loops also run while the constructor is at work, so each manager may be missing here.
int Context::yieldAndUpdate() {
    if (rpc) rpc->update();
    if (hwInputManager) hwInputManager->update();
    if (imageLoader) imageLoader->update();
    waitForNextFrame();
    // The state is also returned, so that the calling loop learns of a rebuild. By then the
    // rebuild is complete.
    const ScreenWatch::State state =
        screenWatch_.update(device->getVideoDriver()->getScreenSize(), getSecs());
    if (state == ScreenWatch::Rebuild) rebuildScreen();
    return state;
}

void Context::waitForNextFrame() {
    // After 20 ms of work the loop waits 16 ms more; after 50 ms it doesn't wait. That makes at
    // most about 27 rounds per second.
    constexpr std::uint64_t shortestFrameMs = 36;
    const std::uint64_t passedMs = getMilliSecs() - frameTimeMs_;
    if (passedMs < shortestFrameMs) delay(static_cast<std::uint32_t>(shortestFrameMs - passedMs));
    // Read again after the wait, so a slow round isn't made up for by shorter ones later.
    frameTimeMs_ = getMilliSecs();
}

/// Boxes that don't fit another screen close with the next event that they get, which may be a long way off.
static void closeBoxesOfFormerScreen(gui::IGUIEnvironment& gui) {
    const SEvent event = engine::zeroEvent(EET_LOG_TEXT_EVENT);  // goes no further than the boxes
    const gui::IGUIElement* root = gui.getRootGUIElement();
    // A copy, because a box that closes leaves the root's list of children while we would still be
    // walking through it.
    std::vector<gui::IGUIElement*> elements;
    for (gui::IGUIElement* element : root->getChildren()) elements.push_back(element);
    // An earlier box may have taken this one along, so it is looked up under the root before it
    // gets the event.
    for (gui::IGUIElement* element : elements)
        if (findGUIElement(root, element)) element->OnEvent(event);
}

void Context::rebuildScreen() {
    grabResizeLock();  // a loop inside must not begin another rebuild
    writeLog("processing screen change\n");
    closeBoxesOfFormerScreen(*device->getGUIEnvironment());
    // Before the skin, the callbacks and the managers, which may ask for the new sizes.
    calculateScreenDependentParams();
    showState(*device, L"Please wait...");
    if (skin) skin->OnScreenChanged();
    screenWatch_.callCallbacks();
    const IniFile configuration(getPath("data/config.ini"));
    if (panelManager) panelManager->OnScreenChanged(configuration);
    if (inputSystem) {
        createInputSystem();
        inputSystem->loadInputSettingsFromIni(configuration);
    }
    if (sensorManager) sensorManager->OnScreenChanged();
    // Has to be reached on every way through this method, or the lock stays held. Don't return
    // early above.
    dropResizeLock();
}

void Context::setStyle2D(int style) {
    // Stored first, so that whoever asks for the style during the call below gets the new one. The
    // panel manager must exist by now.
    style2D_ = style;
    panelManager->OnChartStyleChanged();
}

void Context::loadSettingFromIni(const IniFile& ini) {
    preLandingReminder_ = convertUtf8ToWString(ini.get("", "preLandingReminder"));
}

// For use after the constructor, since nothing is checked for null. The panels go first and come
// back after the sensors, so none is there while the sensors change.
void Context::reloadAllSettings(IniFile ini, bool chooseSensorProfile) {
    unitConverter->readDefaultUnitsFromIni(ini, "");
    loadSettingFromIni(ini);
    panelManager->unload();
    device->run();  // between the steps, so that the window stays alive
    sensorManager->unload();
    device->run();
    sensorManager->loadSensorSettingsFromIni(ini, chooseSensorProfile);
    device->run();
    panelManager->loadPanelSettingsFromIni(ini, nullptr, false, true);
    device->run();
    inputSystem->loadInputSettingsFromIni(ini);
    device->run();
}

// Returns if the file is there and otherwise ends the program. The path is taken as it is, without
// getPath(), so pass a complete one.
void Context::assertExistance(const std::string& path) {
    if (fileExist(path)) return;
    const std::string message = "File does not exist: " + path;
    writeLog(message + "\n");
    yieldAndUpdate();
    while (showState(*device, convertUtf8ToWString(message))) delay(100);
    // _Exit() runs no destructors and needn't flush open streams, so what has been printed could
    // be lost without this.
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);  // whoever called can't be taken down
}

void Context::OnMustFreeMemory() { panelManager->OnMustFreeMemory(); }
