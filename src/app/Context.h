#pragma once

#include <functional>
#include <memory>
#include <string>

#include "foundation/ChartPosition.h"
#include "gui/ICommonAppContext.h"

class BlockingProcedureCaller;
class ConcurrentImageLoader;
class CURLRequestSender;
class EventReceiver;
class FlexibleFontManager;
class IniFile;
class InputSystem;
class IRPC;
class LanguageManager;
class Logger;
class MaterialManager;
class PanelManager;
class RateMeManager;
class ShortcutManager;
class Skin;
class SystemManager;
class UpdateManager;
class WifiControl;
namespace units {
class UnitConverter;
}

/// The application: makes all managers, connects them and takes them down. There is one, from the first
/// picture to the last. Managers reach each other through its members, which are null while their turn in the
/// constructor hasn't come and after it has gone in the destructor. Main thread only.
class Context : public ICommonAppContext {
public:
    /// `programPath` is how the program was called. Without `fullSetUp` no factories are registered and no
    /// settings are loaded.
    Context(irr::IrrlichtDevice* device, const char* programPath, bool fullSetUp);
    ~Context() override;

    IMultiEventReceiver* getEventReceiver() override;
    Drawer2D* getDrawer() override;
    irr::IrrlichtDevice* getIrrlichtDevice() override;
    FlexibleFont* getFlexibleFont() override;
    int getRecommendedButtonWidth() const override;
    int getRecommendedButtonHeight() const override;
    std::string getPath(const std::string& path) const override;
    void setSoftInputVisibility(bool visible) override;
    void gotoURL(const std::string& url) override;

    /// Shows a position on a web map.
    void gotoLocationApp(ChartPosition position);

    /// What every loop calls once a frame: delivers what other threads have ready, keeps frames 36 ms apart
    /// and rebuilds the screen after its size has changed.
    /// 0: nothing changed. 2: a change is coming. 1: the screen has just been rebuilt.
    int yieldAndUpdate();

    /// While anybody holds the lock, a change of the screen size waits.
    void grabResizeLock();
    void dropResizeLock();
    bool isResizeLocked() const;

    /// Called after each rebuild of the screen. Returns an id for removeResizeCallback().
    int addResizeCallback(std::function<void()> callback);
    void removeResizeCallback(int id);

    /// Ends the main loop after this frame.
    void setShallExit(bool exit);
    bool shallExit() const;

    int getScreenWidth() const;
    int getScreenHeight() const;
    bool isPortrait() const;

    void loadSettingFromIni(const IniFile& ini);
    /// Applies a whole configuration anew, as after loading a profile.
    void reloadAllSettings(const IniFile& ini, bool chooseSensorProfile);

    /// Returns only when the file exists; otherwise shows its name and ends the program.
    void assertExistance(const std::string& path);

    std::string getDeviceId() const;
    void OnMustFreeMemory();
    void OnLanguageChanged();

    irr::IrrlichtDevice* const device;
    Skin* skin = nullptr;  // the system manager's
    std::unique_ptr<FlexibleFontManager> fontManager;
    std::unique_ptr<Drawer2D> drawer;
    std::unique_ptr<ConcurrentImageLoader> imageLoader;
    std::unique_ptr<SystemManager> systemManager;
    std::unique_ptr<CURLRequestSender> requestSender;
    std::unique_ptr<IRPC> rpc;
    std::unique_ptr<BlockingProcedureCaller> blockingCaller;
    std::unique_ptr<Logger> logger;
    std::unique_ptr<units::UnitConverter> unitConverter;
    std::unique_ptr<LanguageManager> languageManager;
    std::unique_ptr<PanelManager> panelManager;
    std::unique_ptr<EventReceiver> eventReceiver;
    std::unique_ptr<InputSystem> inputSystem;  // another one after each rebuild of the screen
    std::unique_ptr<ShortcutManager> shortcutManager;
    std::unique_ptr<RateMeManager> rateMeManager;
    std::unique_ptr<MaterialManager> materialManager;
    std::unique_ptr<UpdateManager> updateManager;
    std::unique_ptr<WifiControl> wifiControl;
};
