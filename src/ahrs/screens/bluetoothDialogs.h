#pragma once

#include <vector>

#include "foundation/irrlicht.h"
#include "net/bluetooth/BluetoothDevice.h"

class Context;
class IniFile;

// For dialogs that choose a Bluetooth receiver. The list shows the devices, in their order.

/// Adds and selects the device that the settings name, if they do.
void initFromExtConfig(const IniFile& config, std::vector<BluetoothDevice>& devices,
                       irr::gui::IGUIListBox& list);

/// Names the selected device in the settings.
void storeExtConfig(IniFile& config, const std::vector<BluetoothDevice>& devices,
                    const irr::gui::IGUIListBox& list);

/// Replaces the devices by those in reach.
void runBluetoothDiscovery(Context& context, std::vector<BluetoothDevice>& devices,
                           irr::gui::IGUIListBox& list);

/// Copies the selected device and tries to reach it. False after a box that says what is wrong.
bool runBTConnectionCheck(Context& context, BluetoothDevice& device,
                          const std::vector<BluetoothDevice>& devices, const irr::gui::IGUIListBox& list);
