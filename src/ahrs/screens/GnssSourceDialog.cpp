/*
 * Lets the user choose between internal GNSS and a Bluetooth receiver, starting from the stored
 * settings. Ok leads to confirm, which sets choice_ only if the chosen source can be used, and
 * that ends the modal loop. Then run writes the mode and, for Bluetooth, the devices to the config
 * file.
 */
#include "ahrs/screens/GnssSourceDialog.h"

#include "ahrs/screens/bluetoothDialogs.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

GnssSourceDialog::GnssSourceDialog(Context& context, std::string configPath)
    : context_(context),
      configPath_(std::move(configPath)),
      config_(configPath_),
      cover_(context),
      layout_(context, "gnssSource", cover_.getLayoutOptions()),
      list_(layout_.get<IGUIListBox>("btList")) {
    cover_.get().addChild(&layout_.getWindow());
    list_.setItemHeight(context.getRecommendedButtonHeight());
    initFromExtConfig(config_, devices_, list_);
    if (config_.getInt("", "mode") == Bluetooth) {
        auto& box = layout_.get<IGUICheckBox>("btCheck");
        box.setChecked(true);
        // The change made by setChecked raises no event, so the layout is told of it as if the
        // user had tapped the box.
        layout_.Update({&box, nullptr, EGET_CHECKBOX_CHANGED});
    }
}

std::optional<IFusionScreens::GnssSource> GnssSourceDialog::run() {
    IGUIElement& okButton = layout_.get("okBut");
    // A damaged layout gives a default source at once, and nothing is stored.
    if (layout_.isDamaged()) return IFusionScreens::GnssSource();
    context_.device->getGUIEnvironment()->setFocus(&okButton);
    // There is no way to cancel: the back button stands for Ok.
    context_.eventReceiver->setBackButton(&okButton);
    runModalLoop(context_, {.isOpen = [this] { return !choice_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); }});
    if (choice_) store();
    return choice_;
}

void GnssSourceDialog::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    layout_.Update(event.GUIEvent);
    if (event.GUIEvent.EventType != EGET_BUTTON_CLICKED) return;
    if (event.GUIEvent.Caller == &layout_.get("discoveryBut"))
        runBluetoothDiscovery(context_, devices_, list_);
    if (event.GUIEvent.Caller == &layout_.get("okBut")) confirm();
}

void GnssSourceDialog::confirm() {
    showPleaseWait(*context_.device);
    // Neither is treated like Internal here. If the Bluetooth check fails, choice_ stays empty and
    // the dialog remains open for another try.
    if (getMode() != Bluetooth) {
        choice_.emplace();
    } else if (BluetoothDevice device("", ""); runBTConnectionCheck(context_, device, devices_, list_)) {
        choice_ = {device};
    }
}

GnssSourceDialog::Mode GnssSourceDialog::getMode() const {
    // Internal wins if both boxes are checked.
    if (layout_.get<IGUICheckBox>("intCheck").isChecked()) return Internal;
    return layout_.get<IGUICheckBox>("btCheck").isChecked() ? Bluetooth : Neither;
}

void GnssSourceDialog::store() {
    // Writes 0, 1 or 2, the order in Mode, which the constructor compares with Bluetooth.
    config_.set("", "mode", std::to_string(getMode()));
    if (getMode() == Bluetooth) storeExtConfig(config_, devices_, list_);
    if (!config_.save(configPath_))
        showMessageBox(*context_.device, L"Could not write\n" + convertUtf8ToWString(configPath_));
}
