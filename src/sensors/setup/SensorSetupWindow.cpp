#include "sensors/setup/SensorSetupWindow.h"

#include <algorithm>

#include "foundation/files/Logger.h"
#include "foundation/files/assets.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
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
    EGUI_ELEMENT_TYPE type;
    Page page;
    void (SensorSetupWindow::*OnClick)() = nullptr;
};

const std::vector<SensorSetupWindow::Control> SensorSetupWindow::controls{
    {"tsens", EGUIET_STATIC_TEXT, Control::BothPages},
    {"lsens", EGUIET_LIST_BOX, Control::BothPages},
    {"bcancel", EGUIET_BUTTON, Control::BothPages, &SensorSetupWindow::cancel},
    {"bhelp", EGUIET_BUTTON, Control::BothPages, &SensorSetupWindow::showHelp},
    {"bok", EGUIET_BUTTON, Control::BothPages, &SensorSetupWindow::confirm},

    {"teactSens", EGUIET_STATIC_TEXT, Control::SimplePage},
    {"beuse", EGUIET_BUTTON, Control::SimplePage, &SensorSetupWindow::useOneSensor},
    {"beedit", EGUIET_BUTTON, Control::SimplePage, &SensorSetupWindow::editUsedSensor},
    {"beadvanced", EGUIET_BUTTON, Control::SimplePage, &SensorSetupWindow::showAdvancedPage},

    {"badd", EGUIET_BUTTON, Control::AdvancedPage, &SensorSetupWindow::addSensor},
    {"tacsens", EGUIET_STATIC_TEXT, Control::AdvancedPage},
    {"lacsens", EGUIET_LIST_BOX, Control::AdvancedPage},
    {"bedit", EGUIET_BUTTON, Control::AdvancedPage, &SensorSetupWindow::editSensor},
    {"bremove", EGUIET_BUTTON, Control::AdvancedPage, &SensorSetupWindow::removeSensor},
    {"bsetall", EGUIET_BUTTON, Control::AdvancedPage, &SensorSetupWindow::useForAllTypes},
    {"tsensdata", EGUIET_STATIC_TEXT, Control::AdvancedPage},
    {"lsensdata", EGUIET_LIST_BOX, Control::AdvancedPage},
    {"tdefsens", EGUIET_STATIC_TEXT, Control::AdvancedPage},
    {"cdefsens", EGUIET_COMBO_BOX, Control::AdvancedPage},
};

static core::recti getScreen(const Context& context) {
    return {0, 0, context.getScreenWidth(), context.getScreenHeight()};
}

static IniFile readLayout(const Context& context) {
    IniFile layout;
    readIniWithAssetSupport(*context.device->getFileSystem(),
                            context.getPath(context.isPortrait() ? "media/GUI/sensorsetup_portrait.gui"
                                                                 : "media/GUI/sensorsetup.gui"),
                            layout);
    return layout;
}

SensorSetupWindow::SensorSetupWindow(Context& context, const SensorManager& sensors)
    : context_(context),
      sensors_(sensors),
      window_(context.device->getGUIEnvironment()->addWindow(getScreen(context))),
      layout_(*context.device->getGUIEnvironment(), readLayout(context), getScreen(context), window_, false),
      factoryList_(find<IGUIListBox>("lsens")),
      sensorList_(find<IGUIListBox>("lacsens")),
      typeList_(find<IGUIListBox>("lsensdata")),
      sourceBox_(find<IGUIComboBox>("cdefsens")) {
    window_->getCloseButton()->setVisible(false);
    window_->setDraggable(false);
    window_->setDrawTitlebar(false);
    if (!isComplete()) return;

    const Skin& skin = *context_.skin;
    IGUIElement& ok = *layout_.getElement("bok");
    ok.setID(skin.getButtonStyle("confirmation"));
    layout_.getElement("bcancel")->setID(skin.getButtonStyle("cancellation"));
    layout_.getElement("bhelp")->setVisible(context_.showHelpPage != nullptr);
    breakGUIElementText(*layout_.getElement("bsetall"), *skin.getFont(), 0.05f, true, true);

    const s32 row = std::max(ok.getRelativePosition().getHeight(), context_.getRecommendedButtonHeight());
    for (IGUIListBox* list : {factoryList_, sensorList_, typeList_}) engine::fitListBox(*list, row);
}

SensorSetupWindow::~SensorSetupWindow() { removeWithFocus(*context_.device->getGUIEnvironment(), *window_); }

template <class Element>
Element* SensorSetupWindow::find(const char* id) const {
    const auto control = std::ranges::find(controls, std::string_view(id), &Control::id);
    IGUIElement* element = layout_.getElement(id);
    return element && element->getType() == control->type ? static_cast<Element*>(element) : nullptr;
}

bool SensorSetupWindow::isComplete() const {
    return std::ranges::all_of(controls, [this](const Control& each) { return find<IGUIElement>(each.id); });
}

bool SensorSetupWindow::selectSensorSettings(IniFile& settings) {
    if (!isComplete()) {
        writeLog("The layout of the sensor setup lacks an element.\n");
        return false;
    }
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
    window_->setVisible(false);
    for (std::size_t i = 0; i < sensors_.getSensorInterfaceCount(); ++i)
        sensors_.getSensorInterface(i).OnSetupExit();
    return confirmed_;
}

void SensorSetupWindow::fillLists() {
    factoryIndices_.clear();
    factoryList_->clear();
    const auto& factories = sensors_.getSensorFactories();
    for (int i = 0; i < std::ssize(factories); ++i) {
        if (!factories[i]) continue;
        factoryIndices_.push_back(i);
        factoryList_->addItem(convertUtf8ToWString(factories[i]->getName()).c_str());
    }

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
        if (control.page != Control::BothPages)
            layout_.getElement(control.id)->setVisible(control.page != otherPage);

    const std::wstring name = factory ? convertUtf8ToWString(factory->getName()) : L"see Advanced Setup";
    layout_.getElement("teactSens")->setText((L"Actual Sensor Data Source:\n" + name).c_str());
    if (!factory) layout_.getElement("beedit")->setVisible(false);
    enableControls();
}

/// A button without anything selected to work on is off.
void SensorSetupWindow::enableControls() {
    const auto enable = [this](const char* id, bool enabled) { layout_.getElement(id)->setEnabled(enabled); };
    enable("beuse", factoryList_->getSelected() >= 0);
    enable("badd", factoryList_->getSelected() >= 0);
    enable("bedit", sensorList_->getSelected() > 0);
    enable("bremove", sensorList_->getSelected() > 0);
    enable("cdefsens", typeList_->getSelected() >= 0);
}

/// After any other dialog as well.
void SensorSetupWindow::focus() {
    window_->setVisible(true);
    context_.eventReceiver->setBackButton(layout_.getElement("bcancel"));
    context_.device->getGUIEnvironment()->setFocus(window_);
}

void SensorSetupWindow::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT || !event.GUIEvent.Caller) return;
    const IGUIElement* caller = event.GUIEvent.Caller;
    switch (event.GUIEvent.EventType) {
        case EGET_BUTTON_CLICKED:
            for (const Control& control : controls)
                if (control.OnClick && caller == layout_.getElement(control.id)) (this->*control.OnClick)();
            break;
        case EGET_LISTBOX_CHANGED:
        case EGET_LISTBOX_SELECTED_AGAIN:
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

void SensorSetupWindow::showHelp() {
    if (context_.showHelpPage) context_.showHelpPage("CustomSensorSetup.hti");
}

void SensorSetupWindow::showAdvancedPage() { setSetupGUIVisibility(false, nullptr); }

// Setting up a sensor

ISensorFactory* SensorSetupWindow::findFactory(int sensor) const {
    return isSensor(sensor) ? sensors_.findFactory(*settings_, sensor) : nullptr;
}

bool SensorSetupWindow::setUp(ISensorFactory& factory, int sensor) {
    window_->setVisible(false);
    const bool confirmed = factory.setup(*settings_, getSensorSection(sensor));
    focus();
    return confirmed;
}

ISensorFactory* SensorSetupWindow::setUpNewSensor(int sensor) {
    const int selected = factoryList_->getSelected();
    if (selected < 0) return nullptr;
    const int index = factoryIndices_[selected];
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
    new CMBox(*context_.device, L"Data Type not supported by selected sensor.", 0.75f, 0.75f, L"OK");
}
