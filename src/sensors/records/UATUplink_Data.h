#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "sensors/records/ISensorData.h"

/// A message of a ground station, as received.
using UATUplinkPackage = std::vector<std::uint8_t>;

/// What ground stations sent since the sensor's last update.
class UATUplink_Data final : public ISensorData {
public:
    Type getType() const override { return UAT_UPLINK; }
    [[nodiscard]] bool deserialize(std::string_view image) override;
    void print() const override;

    void deletePackages() { packages.clear(); }

    std::vector<UATUplinkPackage> packages;  // the first one first; some may be empty

private:
    void write(ByteWriter& image) override;

    std::size_t imageCapacity_ = 1024;
};

/// Takes over an image of any record. The next uplink tells something else: it joins those of a record that
/// is new already, and takes the place of older ones.
[[nodiscard]] bool readImage(ISensorData& record, std::string_view image, bool isNew);
