#pragma once

#include <vector>

#include "sensors/records/ISensorData.h"

/// In ascending order.
inline std::vector<ISensorData::Type> getAllDataTypes() {
    std::vector<ISensorData::Type> types;
    for (int type = 0; type < ISensorData::typeCount; ++type)
        types.push_back(static_cast<ISensorData::Type>(type));
    return types;
}
