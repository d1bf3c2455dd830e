#pragma once

#include <memory>
#include <string>

#include "foundation/text/json/IRPCValue.h"

/// What the server is told once per start. The device's identifier belongs into no log.
struct ClientStats {
    std::string deviceID;
    std::string os;
    long long memory = 0;  // bytes
    long long cpuCount = 0;

    static std::unique_ptr<IRPCValue> create(const ClientStats& stats) {
        auto object = std::make_unique<ObjectValue>();
        object->insert("deviceID", createRPCValue(stats.deviceID));
        object->insert("os", createRPCValue(stats.os));
        object->insert("memory", createRPCValue(stats.memory));
        object->insert("cpuCount", createRPCValue(stats.cpuCount));
        return object;
    }
};
