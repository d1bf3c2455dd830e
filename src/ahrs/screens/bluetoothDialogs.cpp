/*
 * Moves a choice of Bluetooth device between the settings, a vector and a list box. Rows carry no
 * device of their own: the row's index is looked up in the vector, so whoever adds to or clears
 * one has to do the same to the other. The settings or a discovery fill both; storing and the
 * connection check then read the selection back.
 */
#include "ahrs/screens/bluetoothDialogs.h"

#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "net/bluetooth/RFCommSocket.h"
#include "shell/Context.h"

using irr::gui::IGUIListBox;

namespace {

std::wstring getLabel(const BluetoothDevice& device) {
    return convertUtf8ToWString(device.name + " | " + device.address);
}

const BluetoothDevice* findSelected(const std::vector<BluetoothDevice>& devices, const IGUIListBox& list) {
    // Irrlicht gives -1 when no row is selected. The pointer leads into the vector, so it holds
    // only until that changes.
    const int index = list.getSelected();
    return index >= 0 && index < std::ssize(devices) ? &devices[index] : nullptr;
}

}  // namespace

void initFromExtConfig(const IniFile& config, std::vector<BluetoothDevice>& devices, IGUIListBox& list) {
    // The address decides: a name stored without one adds no row.
    if (config.get("", "btAddress").empty()) return;
    devices.emplace_back(config.get("", "btDevice"), config.get("", "btAddress"));
    list.setSelected(list.addItem(getLabel(devices.back()).c_str()));
}

void storeExtConfig(IniFile& config, const std::vector<BluetoothDevice>& devices, const IGUIListBox& list) {
    const BluetoothDevice* device = findSelected(devices, list);
    if (!device) return;
    config.set("", "btDevice", device->name);
    config.set("", "btAddress", device->address);
}

void runBluetoothDiscovery(Context& context, std::vector<BluetoothDevice>& devices, IGUIListBox& list) {
    showPleaseWait(*context.device);
    // Clearing the list drops its selection too, so the user has to choose again after a
    // discovery.
    devices.clear();
    list.clear();
    BluetoothDiscovery(&devices);
    for (const BluetoothDevice& device : devices) list.addItem(getLabel(device).c_str());
    if (devices.empty()) showMessageBox(*context.device, L"No Bluetooth device was found.");
}

bool runBTConnectionCheck(Context& context, BluetoothDevice& device,
                          const std::vector<BluetoothDevice>& devices, const IGUIListBox& list) {
    const BluetoothDevice* selected = findSelected(devices, list);
    if (!selected) {
        showMessageBox(*context.device, L"Please select a Bluetooth device.");
        return false;
    }
    // Copied before the attempt, so the caller's device changes even if the connection then fails.
    device = *selected;
    RFCommSocket link;
    const bool isReached = link.connectSocket(device.address);
    link.closeSocket();
    if (!isReached) showMessageBox(*context.device, L"Could not connect to\n" + getLabel(device));
    return isReached;
}
