#pragma once

#include <string>
#include <utility>
#include <vector>

#include "net/IDeviceDescriptor.h"

struct BluetoothDevice final : IDeviceDescriptor {
    BluetoothDevice(std::string name, std::string address)
        : name(std::move(name)), address(std::move(address)) {}

    Type getType() const override { return Bluetooth; }

    std::string name;
    std::string address;
};

/// Adds the devices in reach; false when the search failed. This platform has no Bluetooth and finds none.
inline bool BluetoothDiscovery(std::vector<BluetoothDevice>* /*devices*/) { return true; }
