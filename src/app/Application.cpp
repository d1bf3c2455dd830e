/*
 * Brings the whole program up in one constructor, serves its loops and takes everything down again
 * in the destructor. Graphics and the system manager come first, then the server connection,
 * settings and language, then the managers and, with a full set-up, the sensors and panels. What
 * is made through a member such as panelManager_ is used afterwards through the Context's pointer
 * of the same name without the underscore. Many parts are given references to others, so both the
 * order of creation and that of the destructor matter. After a change of the screen the managers
 * are told, while the input system is made anew.
 */
#include "app/Application.h"

#include "aircraft/AircraftManager.h"
#include "aircraft/LogbookManager.h"
#include "app/LogbookHost.h"
#include "app/RateMeManager.h"
#include "app/SensorHost.h"
#include "app/input/HWInputManager.h"
#include "app/menu/Menu.h"
#include "app/menu/generalSetup.h"
#include "app/registration.h"
#include "charts/elements/elementFactories.h"
#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/files/keptFiles.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/UnitConverter.h"
#include "graphics/ConcurrentImageLoader.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/materials/MaterialManager.h"
#include "graphics/skin/Skin.h"
#include "net/web/CURLRequestSender.h"
#include "net/web/ClientStats.h"
#include "net/web/RequestBasedJSONRPC2Client.h"
#include "net/web/serverSettings.h"
#include "panels/PanelManager.h"
#include "panels/reloadPanels.h"
#include "procedures/ProcedureManager.h"
#include "renderers/ElementRenderers.h"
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
#include "terrain/TerrainManager.h"
#include "updates/UpdateManager.h"
#include "weather/FISDataManager.h"

using namespace irr;

Application::Application(IrrlichtDevice* device, const char* programPath, bool fullSetUp) : Context(device) {
    video::IVideoDriver& driver = *device->getVideoDriver();

    fontManager = std::make_unique<FlexibleFontManager>(*device);
    fontManager->addFontLoader(std::make_unique<BMFontLoader>(*fontManager));
    Drawer2D::initStaticVars();
    drawer = std::make_unique<Drawer2D>(*device);
    imageLoader = std::make_unique<ConcurrentImageLoader>(*device);
    // From here on getPath() answers with absolute paths. Before, it hands back what it was given,
    // so the pictures, settings and logs below have to wait for this.
    systemManager = std::make_unique<SystemManager>(*this, *fontManager, programPath);
    skin = &systemManager->getSkin();
    systemManager->start();

    video::ITexture* logo = getPicture("media/loading.png");
    // The clock picks one of eight photos: at 1700000003 seconds the remainder is 3, which gives
    // 3.jpg. The folder therefore needs 0.jpg to 7.jpg.
    const std::string photoName = std::to_string(getEpochSecs() % 8) + ".jpg";
    video::ITexture* photo = getPicture("media/photos/" + photoName);
    // With a full set-up nextStep() is called six times in this class, and the panels get the same
    // object while they load. Without it there are two calls.
    LoadingProgressCallback progress(*device, logo, photo, 1.f / 12);
    progress.nextStep();

    createServerConnection();
    IniFile configuration(getPath("data/config.ini"));
    // May replace `configuration` itself, so it comes before anything reads a setting from it. An
    // empty text means that there is nothing to tell.
    const std::string news = renewConfiguration(configuration);
    logger = std::make_unique<Logger>(getPath("Logs/"));
    unitConverter = std::make_unique<units::UnitConverter>(true);
    languageManager = std::make_unique<LanguageManager>(*device->getFileSystem(), getPath("media/GUI/lang"),
                                                        getPath("data/language.ini"), 0);
    lmgr = languageManager.get();

    createManagers(configuration);
    writeLog("cpp: Set Up Factories");
    chartElementFactories_ = getElementFactories();
    renderers_ = std::make_unique<ElementRenderers>(*this, chartElementRenderers_);
    progress.nextStep();
    if (fullSetUp) {
        // Needs the sensorHost_ that createManagers() has made, and has to be done before the
        // settings bring in sensors and panels.
        registerFactories(*this, *sensorHost_, navigation_);
        loadSettings(configuration, progress);
        if (!news.empty()) panelManager->setMessage(this, news, PanelManager::GREY, 30000);
    }
    // No nextStep() may follow, since the progress display was given both pictures.
    engine::removeTexture(driver, logo);
    engine::removeTexture(driver, photo);
}

Application::~Application() {
    // No event may reach the managers while they are being taken down. The device itself lives on.
    device->setEventReceiver(nullptr);
    // Undoes the registration in createManagers() while the sensor manager still exists.
    sensorManager->unregisterSensorDataReceiver(*fisDataManager);
    // Whoever uses another goes before it.
    logbookManager_.reset();
    // The hook is global and holds `this`, so it would outlast the object.
    engine::OnWindowLost = nullptr;
    logbookHost_.reset();
    sensorManager_.reset();  // its sensors take back their messages
    sensorHost_.reset();
    aircraftManager_.reset();
    panelManager_.reset();
    // It points to the panel manager that has just gone.
    screen = nullptr;
    renderers_.reset();
    procedureManager_.reset();  // panels and terrain have used it until now
    updateManager_.reset();
    shortcutManager.reset();
    hwInputManager_.reset();
    inputSystem.reset();
    eventReceiver.reset();
    materialManager.reset();
    blockingCaller.reset();
    // Before requestSender, which it was given by reference.
    rpc.reset();
    requestSender.reset();
    rateMeManager_.reset();
    lmgr = nullptr;
    languageManager.reset();
    unitConverter.reset();
    // The skin belongs to the system manager, so this pointer must not outlive it.
    skin = nullptr;
    systemManager.reset();
    imageLoader.reset();
    drawer.reset();
    fontManager.reset();
    logger.reset();
}

// The order follows who is given whom: a manager is made after those that its constructor takes.
// Whoever adds one must also give it a place in the destructor, before those that it uses.
void Application::createManagers(const IniFile& configuration) {
    PackageStore(*systemManager).recover();  // before anybody reads the data
    writeLog("cpp: Create Managers");
    // The menu and the height are passed as functions because they are wanted later. The update
    // manager is made near the end of this method, so the height must not be asked for before
    // that.
    panelManager_.make(
        *this,
        PanelManager::Surroundings{
            .makeMenu = [this](bool coloredButtons) { return std::make_unique<Menu>(*this, coloredButtons); },
            .getDownloadIndicationY = [this] { return updateManager->getDownloadIndicationY(); }});
    screen = panelManager;
    showHelpPage = [this](const std::string& page) {
        panelManager->gotoManualPage(page);
        panelManager->setManualVisible();
        panelManager->blockForManualExit();
    };
    writeLog("cpp: Load Font");
    panelManager->loadFontSettingsFromIni(configuration);
    skin->setMode(configuration.get("", "skinMode"));  // sensors may ask a question before the panels load
    sensorHost_ = std::make_unique<SensorHost>(*this);
    sensorManager_.make(*sensorHost_, *unitConverter);
    sensorManager->registerSensorDataReceiver(*fisDataManager);
    procedureManager_.make(*this);
    // The panels are reloaded whether or not the aircraft could be saved. If not, the user is told
    // afterwards, when the new panels are there.
    aircraftManager_.make(getPath("data/aircrafts.ini"), [this](bool saved) {
        reloadPanels(*this);
        if (!saved) panelManager->tellOfLostChanges();
    });
    logbookHost_ = std::make_unique<LogbookHost>(*this);
    // Takes the sensor manager, the aircraft manager and its host by reference, so it is made
    // after all three and goes before them.
    logbookManager_.make(*sensorManager, *aircraftManager, *logbookHost_, getPath("data/"));
    // The check is needed because the destructor removes the logbook a moment before this hook.
    engine::OnWindowLost = [this] {
        if (logbookManager) logbookManager->finish();
    };
    eventReceiver = std::make_unique<EventReceiver>(*this, 200, [this] { OnMustFreeMemory(); });
    eventReceiver->setNoMouseEventBox(
        [this](core::position2di place) { return panelManager->isGUICovered(place); });
    device->setEventReceiver(eventReceiver.get());
    // The input system joins the event receiver, so it can't be made earlier.
    createInputSystem();
    hwInputManager_.make(*this);
    shortcutManager = std::make_unique<ShortcutManager>();
    eventReceiver->addSubEventReceiver(shortcutManager.get());
    rateMeManager_.make(*this);
    reportClientStats();
    materialManager = std::make_unique<MaterialManager>(*device);
    updateManager_.make(*this);
    // The drawer has existed since the start, but its material comes from the material manager,
    // which is made just above.
    drawer->setMaterialType(materialManager->getMaterialType("Alpha"));
}

void Application::loadSettings(IniFile& configuration, IProgressCallback& progress) {
    writeLog("cpp: Load Settings");
    progress.nextStep();
    applyGeneralSettings(*this, configuration);
    progress.nextStep();
    // With exactly one sensor in the settings the second argument below is true, whatever the
    // hardware input says. With three it is true if shouldAutoSelectPreviousSensors() says no, and
    // false if it says yes.
    const bool useLastSensors =
        hwInputManager->shouldAutoSelectPreviousSensors() && getSensorCount(configuration) != 1;
    sensorManager->loadSensorSettingsFromIni(configuration, !useLastSensors);
    progress.nextStep();
    panelManager->loadPanelSettingsFromIni(configuration, &progress, true, false);
    progress.nextStep();
}

// Each of the three builds on those before. It also needs the system manager, for the paths of the
// server settings and the picture.
void Application::createServerConnection() {
    requestSender =
        std::make_unique<CURLRequestSender>(getServerSetting(getPath(serverSettingsFile), "rpc"), false);
    rpc = std::make_unique<RequestBasedJSONRPC2Client>(*requestSender, 1, true);
    blockingCaller = std::make_unique<BlockingProcedureCaller>(*this, getPicture("media/waiting.png"));
}

/// Leaves current settings alone. Others become the standard ones, with the old file kept beside. The answer
/// is what the user should know of it.
std::string Application::renewConfiguration(IniFile& configuration) const {
    // Settings that are whole but not current are those of another version, and the user then
    // reads of an update instead of damage.
    const bool isDamaged = !isWholeConfig(configuration);
    if (!isDamaged && isCurrent(configuration)) return {};
    // Before the standard settings are written to the same path.
    keepFile(getPath("data/config.ini"));
    const bool written = systemManager->writeStandardConfig();
    configuration = getStandardConfig();  // also where nothing can be written
    if (!written) return {};
    if (isDamaged) return "Your settings were damaged. These are the standard ones.";
    return "Aurilon has been updated to version " + getSettingsVersion() + ".";
}

/// Once per start. Nobody waits for the answer.
void Application::reportClientStats() {
    ArrayValue params;
    params.append(
        ClientStats::create({getDeviceId(), "Linux", static_cast<long long>(SystemManager::getSystemMemory()),
                             SystemManager::getCPUCoreCount()}));
    rpc->callRemoteProcedure("sendClientStats", params, nullptr, 9);
}

// The keyboard depends on whether the screen is upright, so a change of the screen calls this
// again. The new input system has none of the user's settings yet.
void Application::createInputSystem() {
    inputSystem.reset();  // leaves the event receiver before the next one joins it
    InputSystem::Inputs additional;
    additional.push_back(std::make_unique<WipeInput>(*this, 0xFFFFFFFF, 10));
    inputSystem = std::make_unique<InputSystem>(*this, keyBoardDefs(isPortrait()), "media/change.png",
                                                std::move(additional));
}

// Panels are unloaded before the sensors and loaded after them, so that no panel is there while
// the sensors are exchanged.
void Application::reloadAllSettings(IniFile ini, bool chooseSensorProfile) {
    applyGeneralSettings(*this, ini);
    panelManager->unload();
    device->run();  // between the steps, so that the window stays alive
    sensorManager->unload();
    device->run();
    sensorManager->loadSensorSettingsFromIni(ini, chooseSensorProfile);
    device->run();
    panelManager->loadPanelSettingsFromIni(ini, nullptr, false, true);
    device->run();
}

// Loops also run while the constructor is at work, so each manager may be missing below.

void Application::updateSensors() {
    // The logbook asks how high he is, and the guidance, too.
    if (terrainManager) terrainManager->Update();
    // Before the guidance, which then works with the values of this round.
    if (sensorManager) sensorManager->Update();
    // An autopilot is steered by the guidance, whatever dialog is open.
    if (procedureManager && chart) procedureManager->Update(false);
}

void Application::pollHardwareButtons() {
    if (hwInputManager) hwInputManager->update();
}

// Reads the settings from the file, so changes that haven't been saved don't count here.
void Application::rebuildManagers() {
    const IniFile configuration(getPath("data/config.ini"));
    if (panelManager) panelManager->OnScreenChanged(configuration);
    if (procedureManager) procedureManager->OnScreenChanged();
    if (inputSystem) {
        // Unlike the managers it is replaced, and its settings must be loaded again right after.
        createInputSystem();
        inputSystem->loadInputSettingsFromIni(configuration);
    }
    if (sensorManager) sensorManager->OnScreenChanged();
    if (aircraftManager) aircraftManager->OnScreenChanged();
    if (updateManager) updateManager->OnScreenChanged();
}
