#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "sensors/records/ISensorData.h"
#include "sensors/records/TrafficElement.h"

/// The aircraft around the own one.
class Traffic_Data final : public ISensorData {
public:
    Type getType() const override { return TRAFFIC; }
    [[nodiscard]] bool deserialize(std::string_view image) override;
    void print() const override;

    void deleteTraffic() { targets.clear(); }

    std::uint8_t version = 0;
    std::map<std::uint32_t, TrafficElement> targets;  // by address; its sensor changes them in place
    std::optional<TrafficElement> own;  // while its sensor knows that for sure, and leaves it out

private:
    void write(ByteWriter& image) override;
};
