#pragma once

/// Names an external device.
class IDeviceDescriptor {
public:
    enum Type { Bluetooth = 0 };

    virtual ~IDeviceDescriptor() = default;
    virtual Type getType() const = 0;
};
