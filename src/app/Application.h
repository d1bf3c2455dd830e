#pragma once

#include <memory>
#include <string>

#include "panels/Navigation.h"
#include "shell/Context.h"
#include "shell/Published.h"

class ElementRenderers;
class IProgressCallback;
class LogbookHost;
class SensorHost;

/// Makes all managers, connects them and takes them down. There is one, from the first picture to the last.
/// Everybody else knows it as the Context.
class Application final : public Context {
public:
    /// `programPath` is how the program was called. Without `fullSetUp` there are no sensors, panels or
    /// kinds of procedures, and no settings are loaded.
    Application(irr::IrrlichtDevice* device, const char* programPath, bool fullSetUp);
    ~Application() override;

    void updateSensors() override;
    void reloadAllSettings(IniFile ini, bool chooseSensorProfile) override;

private:
    void pollHardwareButtons() override;
    void rebuildManagers() override;

    void createManagers(const IniFile& configuration);
    void loadSettings(IniFile& configuration, IProgressCallback& progress);
    void createServerConnection();
    void createInputSystem();
    void reportClientStats();
    std::string renewConfiguration(IniFile& configuration) const;

    Navigation navigation_{*this};
    std::unique_ptr<ElementRenderers> renderers_;
    Published<PanelManager> panelManager_{panelManager};
    std::unique_ptr<SensorHost> sensorHost_;
    Published<SensorManager> sensorManager_{sensorManager};
    Published<ProcedureManager> procedureManager_{procedureManager};
    Published<AircraftManager> aircraftManager_{aircraftManager};
    std::unique_ptr<LogbookHost> logbookHost_;
    Published<LogbookManager> logbookManager_{logbookManager};
    Published<RateMeManager> rateMeManager_{rateMeManager};
    Published<HWInputManager> hwInputManager_{hwInputManager};
    Published<UpdateManager> updateManager_{updateManager};
};
