#pragma once

#include <string>
#include <vector>

#include "shell/LayoutWindow.h"

class Context;
class ISensorFactory;
class SensorManager;

/// The dialog in which the pilot sets up the sensors himself. Its simple page replaces them all by one; on
/// the advanced page there may be several, and each type of data gets its source.
class SensorSetupWindow {
public:
    SensorSetupWindow(Context& context, const SensorManager& sensors);
    SensorSetupWindow(const SensorSetupWindow&) = delete;
    SensorSetupWindow& operator=(const SensorSetupWindow&) = delete;

    /// True when the pilot has confirmed. The settings get each change at once, so they have it even when he
    /// cancels.
    bool selectSensorSettings(IniFile& settings);

private:
    struct Control;
    static const std::vector<Control> controls;

    void fillLists();
    void clearSensorNames();
    void addSensorName(const std::string& name);
    void setSetupGUIVisibility(bool simplePage, const ISensorFactory* factory);
    void showSimplePage(const ISensorFactory* factory) { setSetupGUIVisibility(true, factory); }
    void enableControls();
    void focus();

    void processEvent(const irr::SEvent& event);
    void cancel() { running_ = false; }
    void confirm();
    void showHelp();
    void showAdvancedPage();

    // Of the simple page

    ISensorFactory* findUsedFactory() const;
    void useOneSensor();
    void editUsedSensor();

    // Of the advanced page

    void addSensor();
    void editSensor();
    void removeSensor();
    void useForAllTypes();
    void showSource();
    void changeSource();

    int getSensorCount() const { return static_cast<int>(sensorList_->getItemCount()); }
    /// Not the placeholder, and not what the settings only have left over.
    bool isSensor(int sensor) const { return sensor > 0 && sensor < getSensorCount(); }
    /// Null when there is no such sensor, or none of its kind any more.
    ISensorFactory* findFactory(int sensor) const;
    /// Lets the pilot set up a sensor of the factory selected in the list. Null when he doesn't.
    ISensorFactory* setUpNewSensor(int sensor);
    bool setUp(ISensorFactory& factory, int sensor);

    Context& context_;
    const SensorManager& sensors_;
    const LayoutWindow layout_;
    irr::gui::IGUIListBox* const factoryList_;
    irr::gui::IGUIListBox* const sensorList_;
    irr::gui::IGUIListBox* const typeList_;
    irr::gui::IGUIComboBox* const sourceBox_;

    // While the dialog runs
    IniFile* settings_ = nullptr;
    bool running_ = false;
    bool confirmed_ = false;
};
