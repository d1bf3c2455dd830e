#include "shell/Context.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <vector>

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
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/materials/MaterialManager.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "net/web/CURLRequestSender.h"
#include "net/web/IRPC.h"
#include "shell/BlockingProcedureCaller.h"
#include "shell/EventReceiver.h"
#include "shell/IScreen.h"
#include "shell/input/InputSystem.h"
#include "shell/input/ShortcutManager.h"
#include "shell/system/SystemManager.h"

using namespace irr;

Context::Context(IrrlichtDevice* device)
    : device(device), screenWatch_(device->getVideoDriver()->getScreenSize()), frameTimeMs_(getMilliSecs()) {
    calculateScreenDependentParams();
}

Context::~Context() = default;

core::recti Context::getPanelArea() const {
    return {0, isPortrait() ? recommendedButtonHeight_ : 0, screenWidth_,
            screenHeight_ - recommendedButtonHeight_};
}

IMultiEventReceiver* Context::getEventReceiver() { return eventReceiver.get(); }

FlexibleFont* Context::getFlexibleFont() { return screen ? screen->getFlexibleFont() : nullptr; }

std::string Context::getPath(const std::string& path) const {
    return systemManager ? systemManager->getAbsolutePath(path) : path;
}

video::ITexture* Context::getPicture(const std::string& path) const {
    return device->getVideoDriver()->getTexture(getPath(path).c_str());
}

std::string Context::getDeviceId() const { return systemManager->getDeviceId(); }

void Context::gotoURL(const std::string& url) {
    const int result = startProgram("xdg-open", {url});
    std::printf("system result: %i\n", result);
    if (result != 0)
        showMessageBox(*device,
                       L"No web browser could be started. The page is:\n" + convertUtf8ToWString(url));
}

void Context::gotoLocationApp(ChartPosition position) {
    const std::string place = convertToString(position.latitude) + "," + convertToString(position.longitude);
    gotoURL("https://www.google.com/maps/place/" + place + "/@" + place + ",14z");
}

void Context::calculateScreenDependentParams() {
    const core::dimension2di screen(device->getVideoDriver()->getScreenSize());
    screenWidth_ = screen.Width;
    screenHeight_ = screen.Height;
    const double size = getScreenRoot(*device->getVideoDriver());
    recommendedButtonWidth_ = static_cast<int>(std::lround(size * buttonWidthPerRoot));
    recommendedButtonHeight_ = static_cast<int>(std::lround(size * buttonHeightPerRoot));
    recommendedDialogWidth_ = static_cast<int>(std::lround(size * 0.37947));
}

// Loops also run while the constructor is at work, so each manager may be missing here.
int Context::yieldAndUpdate() {
    if (rpc) rpc->update();
    pollHardwareButtons();
    if (imageLoader) imageLoader->update();
    waitForNextFrame();
    const ScreenWatch::State state =
        screenWatch_.update(device->getVideoDriver()->getScreenSize(), getSecs());
    if (state == ScreenWatch::Rebuild) rebuildScreen();
    return state;
}

void Context::waitForNextFrame() {
    constexpr std::uint64_t shortestFrameMs = 36;
    const std::uint64_t passedMs = getMilliSecs() - frameTimeMs_;
    if (passedMs < shortestFrameMs) delay(static_cast<std::uint32_t>(shortestFrameMs - passedMs));
    frameTimeMs_ = getMilliSecs();
}

/// Boxes that don't fit another screen close with the next event that they get, which may be a long way off.
static void closeBoxesOfFormerScreen(gui::IGUIEnvironment& gui) {
    const SEvent event = engine::zeroEvent(EET_LOG_TEXT_EVENT);  // goes no further than the boxes
    const gui::IGUIElement* root = gui.getRootGUIElement();
    std::vector<gui::IGUIElement*> elements;
    for (gui::IGUIElement* element : root->getChildren()) elements.push_back(element);
    for (gui::IGUIElement* element : elements)
        if (findGUIElement(root, element)) element->OnEvent(event);
}

void Context::rebuildScreen() {
    grabResizeLock();  // a loop inside must not begin another rebuild
    writeLog("processing screen change\n");
    closeBoxesOfFormerScreen(*device->getGUIEnvironment());
    calculateScreenDependentParams();
    showPleaseWait(*device);
    if (skin) skin->OnScreenChanged();
    screenWatch_.callCallbacks();
    rebuildManagers();
    dropResizeLock();
}

void Context::setStyle2D(int style) {
    style2D_ = style;
    screen->OnChartStyleChanged();
}

void Context::loadSettingFromIni(const IniFile& ini) {
    preLandingReminder_ = convertUtf8ToWString(ini.get("", "preLandingReminder"));
}

void Context::assertExistance(const std::string& path) {
    if (fileExist(path)) return;
    const std::string message = "File does not exist: " + path;
    writeLog(message + "\n");
    yieldAndUpdate();
    while (showState(*device, convertUtf8ToWString(message))) delay(100);
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);  // whoever called can't be taken down
}

void Context::OnMustFreeMemory() { screen->OnMustFreeMemory(); }
