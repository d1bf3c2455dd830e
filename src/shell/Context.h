#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "gui/ICommonAppContext.h"
#include "shell/ScreenWatch.h"

class AircraftManager;
class BlockingProcedureCaller;
class ConcurrentImageLoader;
class CURLRequestSender;
class EventReceiver;
class FISDataManager;
class FlexibleFontManager;
class HWInputManager;
class IChart;
class IChartElementFactory;
class IChartElementRenderer;
class IniFile;
class InputSystem;
class IRPC;
class IScreen;
class LanguageManager;
class LogbookManager;
class Logger;
class MaterialManager;
class PanelManager;
class ProcedureManager;
class RateMeManager;
class SensorManager;
class ShortcutManager;
class Skin;
class SystemManager;
class TerrainManager;
class UpdateManager;
namespace units {
class UnitConverter;
}

/// What every screen needs: sizes, paths, the pace of frames, and the way to all managers. The Application
/// makes them; each member is null before its turn has come and after it has gone. Main thread only.
class Context : public ICommonAppContext {
public:
    ~Context() override;
    Context(const Context&) = delete;
    Context& operator=(const Context&) = delete;

    IMultiEventReceiver* getEventReceiver() override;
    Drawer2D* getDrawer() override { return drawer.get(); }
    irr::IrrlichtDevice* getIrrlichtDevice() override { return device; }
    FlexibleFont* getFlexibleFont() override;
    int getRecommendedButtonWidth() const override { return recommendedButtonWidth_; }
    int getRecommendedButtonHeight() const override { return recommendedButtonHeight_; }
    int getRecommendedDialogWidth() const { return recommendedDialogWidth_; }
    std::string getPath(const std::string& path) const override;
    void setSoftInputVisibility(bool) override {}  // a desktop has none
    void gotoURL(const std::string& url) override;

    /// A picture such as "media/gear.png". The driver keeps it. Null when it can't be read.
    irr::video::ITexture* getPicture(const std::string& path) const;

    /// Shows a position on a web map.
    void gotoLocationApp(ChartPosition position);

    /// What every loop calls once a frame: delivers what other threads have ready, keeps frames 36 ms apart
    /// and rebuilds the screen after its size has changed.
    /// 0: nothing changed. 2: a change is coming. 1: the screen has just been rebuilt.
    int yieldAndUpdate();
    /// Takes what the sensors have measured. Loops that wait for the user call it once a frame.
    virtual void updateSensors() = 0;

    /// While anybody holds the lock, a change of the screen size waits.
    void grabResizeLock() { screenWatch_.grabLock(); }
    void dropResizeLock() { screenWatch_.dropLock(); }
    bool isResizeLocked() const { return screenWatch_.isLocked(); }

    /// Called after each rebuild of the screen. Returns an id for removeResizeCallback().
    int addResizeCallback(std::function<void()> callback) {
        return screenWatch_.addCallback(std::move(callback));
    }
    void removeResizeCallback(int id) { screenWatch_.removeCallback(id); }

    /// Ends the main loop after this frame.
    void setShallExit(bool exit) { shallExit_ = exit; }
    bool shallExit() const { return shallExit_; }

    int getScreenWidth() const { return screenWidth_; }
    int getScreenHeight() const { return screenHeight_; }
    bool isPortrait() const { return screenHeight_ > screenWidth_; }
    /// What the main menu leaves free of the screen as it is now, in pixels.
    irr::core::recti getPanelArea() const;

    /// What the pilot wants to be reminded of before landing; may be empty.
    const std::wstring& getPreLandingReminder() const { return preLandingReminder_; }

    /// How charts look: 0 dark, 1 light, 2 light over map tiles.
    void setStyle2D(int style);
    int getStyle2D() const { return style2D_; }

    void loadSettingFromIni(const IniFile& ini);
    /// Applies a whole configuration anew, as after loading a profile.
    virtual void reloadAllSettings(IniFile ini, bool chooseSensorProfile) = 0;

    /// Returns only when the file exists; otherwise shows its name and ends the program.
    void assertExistance(const std::string& path);

    std::string getDeviceId() const;
    /// Shows a page of the help manual until the user closes it.
    std::function<void(const std::string& page)> showHelpPage;

    void OnMustFreeMemory();
    void OnLanguageChanged() {}  // whoever shows a text looks it up anew

    /// By IChartElement::Type.
    template <class Value>
    using ByElementType = std::array<Value, 10>;
    const ByElementType<IChartElementFactory*>& getChartElementFactories() const {
        return chartElementFactories_;
    }
    /// Null for a number that is no IChartElement::Type.
    IChartElementRenderer* getChartElementRenderer(unsigned type) const {
        return type < chartElementRenderers_.size() ? chartElementRenderers_[type] : nullptr;
    }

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
    std::unique_ptr<EventReceiver> eventReceiver;
    std::unique_ptr<InputSystem> inputSystem;  // another one after each rebuild of the screen
    std::unique_ptr<ShortcutManager> shortcutManager;
    std::unique_ptr<MaterialManager> materialManager;

    // Of the folders above. Each folder uses only those that it may include.

    IScreen* screen = nullptr;  // the panel manager, for the folders below it
    PanelManager* panelManager = nullptr;
    SensorManager* sensorManager = nullptr;
    AircraftManager* aircraftManager = nullptr;
    LogbookManager* logbookManager = nullptr;
    ProcedureManager* procedureManager = nullptr;
    UpdateManager* updateManager = nullptr;
    HWInputManager* hwInputManager = nullptr;
    RateMeManager* rateMeManager = nullptr;

    // The panel manager's, which makes them with a layout.

    IChart* chart = nullptr;
    TerrainManager* terrainManager = nullptr;
    FISDataManager* fisDataManager = nullptr;

protected:
    explicit Context(irr::IrrlichtDevice* device);

    ByElementType<IChartElementFactory*> chartElementFactories_{};
    ByElementType<IChartElementRenderer*> chartElementRenderers_{};

private:
    virtual void pollHardwareButtons() = 0;
    /// The screen has another size now.
    virtual void rebuildManagers() = 0;

    void calculateScreenDependentParams();
    void waitForNextFrame();
    void rebuildScreen();

    ScreenWatch screenWatch_;
    int screenWidth_ = 0;
    int screenHeight_ = 0;
    int recommendedButtonWidth_ = 0;
    int recommendedButtonHeight_ = 0;
    int recommendedDialogWidth_ = 0;
    std::uint64_t frameTimeMs_;  // when the last frame began
    bool shallExit_ = false;
    std::wstring preLandingReminder_;
    int style2D_ = 0;
};
