#include "sensors/setup/SensorSetupWindow.h"

#include <algorithm>

#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/sensorSettings.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

struct SensorSetupWindow::Control {
    enum Page { BothPages, SimplePage, AdvancedPage };

    const char* id;
    Page page;
    void (SensorSetupWindow::*OnClick)() = nullptr;
};

const std::vector<SensorSetupWindow::Control> SensorSetupWindow::controls{
    {"tsens", Control::BothPages},
    {"lsens", Control::BothPages},
    {"bcancel", Control::BothPages, &SensorSetupWindow::cancel},
    {"bhelp", Control::BothPages, &SensorSetupWindow::showHelp},
    {"bok", Control::BothPages, &SensorSetupWindow::confirm},

    {"teactSens", Control::SimplePage},
    {"beuse", Control::SimplePage, &SensorSetupWindow::useOneSensor},
    {"beedit", Control::SimplePage, &SensorSetupWindow::editUsedSensor},
    {"beadvanced", Control::SimplePage, &SensorSetupWindow::showAdvancedPage},

    {"badd", Control::AdvancedPage, &SensorSetupWindow::addSensor},
    {"tacsens", Control::AdvancedPage},
    {"lacsens", Control::AdvancedPage},
    {"bedit", Control::AdvancedPage, &SensorSetupWindow::editSensor},
    {"bremove", Control::AdvancedPage, &SensorSetupWindow::removeSensor},
    {"bsetall", Control::AdvancedPage, &SensorSetupWindow::useForAllTypes},
    {"tsensdata", Control::AdvancedPage},
    {"lsensdata", Control::AdvancedPage},
    {"tdefsens", Control::AdvancedPage},
    {"cdefsens", Control::AdvancedPage},
};

SensorSetupWindow::SensorSetupWindow(Context& context, const SensorManager& sensors)
    : context_(context),
      sensors_(sensors),
      layout_(context, "sensorsetup"),
      factoryList_(&layout_.get<IGUIListBox>("lsens")),
      sensorList_(&layout_.get<IGUIListBox>("lacsens")),
      typeList_(&layout_.get<IGUIListBox>("lsensdata")),
      sourceBox_(&layout_.get<IGUIComboBox>("cdefsens")) {
    for (const Control& control : controls) layout_.get(control.id);  // what is missing shall be known now
    const Skin& skin = *context_.skin;
    IGUIElement& ok = layout_.get("bok");
    ok.setID(looks::Confirmation);
    layout_.get("bcancel").setID(looks::Cancellation);
    breakGUIElementText(layout_.get("bsetall"), *skin.getFont(), 0.05f, true);

    const s32 row = std::max(ok.getRelativePosition().getHeight(), context_.getRecommendedButtonHeight());
    for (IGUIListBox* list : {factoryList_, sensorList_, typeList_}) engine::fitListBox(*list, row);
}

bool SensorSetupWindow::selectSensorSettings(IniFile& settings) {
    if (layout_.isDamaged()) return false;
    for (std::size_t i = 0; i < sensors_.getSensorInterfaceCount(); ++i)
        sensors_.getSensorInterface(i).OnSetup();
    settings_ = &settings;
    running_ = true;
    confirmed_ = false;
    fillLists();
    showSimplePage(findUsedFactory());
    focus();
    runModalLoop(context_, {.isOpen = [this] { return running_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); }});
    layout_.getWindow().setVisible(false);
    for (std::size_t i = 0; i < sensors_.getSensorInterfaceCount(); ++i)
        sensors_.getSensorInterface(i).OnSetupExit();
    return confirmed_;
}

void SensorSetupWindow::fillLists() {
    factoryList_->clear();
    for (const auto& factory : sensors_.getSensorFactories())
        factoryList_->addItem(convertUtf8ToWString(factory->getName()).c_str());

    typeList_->clear();
    for (int type = 0; type < ISensorData::typeCount; ++type) {
        const auto* factory = sensors_.getSensorDataFactory(static_cast<ISensorData::Type>(type));
        typeList_->addItem(factory ? convertUtf8ToWString(factory->getName()).c_str() : L"");
    }

    clearSensorNames();
    const int count = ::getSensorCount(*settings_);
    for (int i = 1; i < count; ++i) addSensorName(settings_->get(getSensorSection(i), "FactoryName"));
}

void SensorSetupWindow::clearSensorNames() {
    sensorList_->clear();
    sourceBox_->clear();
    addSensorName("NullSensor");
}

void SensorSetupWindow::addSensorName(const std::string& name) {
    const std::wstring text = convertUtf8ToWString(name);
    sensorList_->addItem(text.c_str());
    sourceBox_->addItem(text.c_str());
}

void SensorSetupWindow::setSetupGUIVisibility(bool simplePage, const ISensorFactory* factory) {
    const Control::Page otherPage = simplePage ? Control::AdvancedPage : Control::SimplePage;
    for (const Control& control : controls)
        if (control.page != Control::BothPages) layout_.get(control.id).setVisible(control.page != otherPage);

    const std::wstring name = factory ? convertUtf8ToWString(factory->getName()) : L"see Advanced Setup";
    layout_.get("teactSens").setText((L"Actual Sensor Data Source:\n" + name).c_str());
    if (!factory) layout_.get("beedit").setVisible(false);
    enableControls();
}

/// A button without anything to work on is off.
void SensorSetupWindow::enableControls() {
    const auto enable = [this](const char* id, bool enabled) { layout_.get(id).setEnabled(enabled); };
    const auto enableEdit = [&](const char* id, const ISensorFactory* factory) {
        enable(id, factory && factory->hasSettings());
    };
    enable("beuse", factoryList_->getSelected() >= 0);
    enableEdit("beedit", findUsedFactory());
    enable("badd", factoryList_->getSelected() >= 0);
    enableEdit("bedit", findFactory(sensorList_->getSelected()));
    enable("bremove", sensorList_->getSelected() > 0);
    enable("bsetall", sensorList_->getSelected() >= 0);
    enable("cdefsens", typeList_->getSelected() >= 0);
}

/// After any other dialog as well.
void SensorSetupWindow::focus() {
    layout_.getWindow().setVisible(true);
    context_.eventReceiver->setBackButton(&layout_.get("bcancel"));
    context_.device->getGUIEnvironment()->setFocus(&layout_.getWindow());
}

void SensorSetupWindow::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT || !event.GUIEvent.Caller) return;
    const IGUIElement* caller = event.GUIEvent.Caller;
    switch (event.GUIEvent.EventType) {
        case EGET_BUTTON_CLICKED:
            for (const Control& control : controls)
                if (control.OnClick && caller == &layout_.get(control.id)) (this->*control.OnClick)();
            break;
        case EGET_LISTBOX_CHANGED:
            if (caller == typeList_) showSource();
            break;
        case EGET_COMBO_BOX_CHANGED:
            if (caller == sourceBox_) changeSource();
            break;
        default:
            return;
    }
    enableControls();
}

void SensorSetupWindow::confirm() {
    ::setSensorCount(*settings_, getSensorCount());
    confirmed_ = true;
    running_ = false;
}

void SensorSetupWindow::showHelp() { context_.showHelpPage("CustomSensorSetup.hti"); }

void SensorSetupWindow::showAdvancedPage() { setSetupGUIVisibility(false, nullptr); }

// Setting up a sensor

ISensorFactory* SensorSetupWindow::findFactory(int sensor) const {
    return isSensor(sensor) ? sensors_.findFactory(*settings_, sensor) : nullptr;
}

bool SensorSetupWindow::setUp(ISensorFactory& factory, int sensor) {
    layout_.getWindow().setVisible(false);
    const bool confirmed = factory.setup(*settings_, getSensorSection(sensor));
    focus();
    return confirmed;
}

ISensorFactory* SensorSetupWindow::setUpNewSensor(int sensor) {
    const int index = factoryList_->getSelected();
    if (index < 0) return nullptr;
    ISensorFactory& factory = *sensors_.getSensorFactories()[index];
    settings_->removeSection(getSensorSection(sensor));  // an earlier sensor may have left something
    if (!setUp(factory, sensor)) return nullptr;
    setFactory(*settings_, sensor, index, factory.getName());
    return &factory;
}

// The simple page

ISensorFactory* SensorSetupWindow::findUsedFactory() const {
    return findFactory(SensorManager::findUsedSensorFactory(*settings_));
}

void SensorSetupWindow::useOneSensor() {
    const int sensor = getSensorCount();
    const ISensorFactory* factory = setUpNewSensor(sensor);
    if (!factory) return;
    keepOnlySensor(*settings_, sensor);
    sensors_.setAllPossibleDefaults(*settings_, 1);
    clearSensorNames();
    addSensorName(factory->getName());
    showSimplePage(factory);
}

void SensorSetupWindow::editUsedSensor() {
    if (ISensorFactory* factory = findUsedFactory())
        setUp(*factory, SensorManager::findUsedSensorFactory(*settings_));
}

// The advanced page

void SensorSetupWindow::addSensor() {
    if (const ISensorFactory* factory = setUpNewSensor(getSensorCount())) addSensorName(factory->getName());
}

void SensorSetupWindow::editSensor() {
    const int sensor = sensorList_->getSelected();
    if (ISensorFactory* factory = findFactory(sensor)) setUp(*factory, sensor);
}

void SensorSetupWindow::removeSensor() {
    const int sensor = sensorList_->getSelected();
    if (sensor <= 0) return;
    ::removeSensor(*settings_, sensor, getSensorCount());
    sensorList_->removeItem(sensor);
    sourceBox_->removeItem(sensor);
    showSource();
}

void SensorSetupWindow::useForAllTypes() {
    sensors_.setAllPossibleDefaults(*settings_, sensorList_->getSelected());
    showSource();
}

/// The source of the selected type of data.
void SensorSetupWindow::showSource() {
    const int type = typeList_->getSelected();
    if (type < 0) return;
    const int sensor = getSource(*settings_, type);
    sourceBox_->setSelected(isSensor(sensor) ? sensor : 0);
}

void SensorSetupWindow::changeSource() {
    const int type = typeList_->getSelected();
    if (type < 0) return;
    const int sensor = sourceBox_->getSelected();
    const ISensorFactory* factory = findFactory(sensor);
    const bool supported =
        sensor == 0 || (factory && factory->isDataTypeSupported(static_cast<ISensorData::Type>(type)));
    setSource(*settings_, type, supported ? sensor : 0);
    if (supported) return;
    showSource();
    showMessageBox(*context_.device, L"Data Type not supported by selected sensor.");
}
