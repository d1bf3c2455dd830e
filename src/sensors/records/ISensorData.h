#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "foundation/files/ByteWriter.h"

/// One measurement of a sensor. The sensor owns it and fills it anew; others read it until the sensor's next
/// Update(). Not locked.
class ISensorData {
public:
    /// What is measured. The numbers are those of the settings, of recorded flights and on the network.
    enum Type : int {
        GPS,
        ATTITUDE,
        HEADING,
        ACCELERATION,
        POSITION,
        ALTITUDE,
        GROUND_SPEED,
        VERTICAL_SPEED,
        TURN_RATE,
        AIR_SPEED,
        INSIDE_PRESSURE,
        OUTSIDE_PRESSURE,
        INSIDE_TEMPERATURE,
        OUTSIDE_TEMPERATURE,
        RAW,
        TRAFFIC,
        LOCALIZER,
        GLIDESLOPE,
        UAT_UPLINK,
        ANGLE_OF_ATTACK,
        EXTENDED_HEADING,
    };
    static constexpr int typeCount = 21;

    virtual ~ISensorData() = default;

    virtual Type getType() const = 0;

    /// Another one with each measurement, by the clock of whatever device made it; 0 before the first one.
    /// Nothing for a record without: then only its sensor knows when it came.
    virtual std::optional<std::uint32_t> getTimeStamp() const { return {}; }

    /// The bytes in which the record is recorded and sent. They name neither its type nor their number.
    /// Valid until the next call for this record.
    std::string_view serialize() {
        image_.clear();
        write(image_);
        return image_.getBytes();
    }

    /// Takes over such bytes, whoever wrote them. False, and the record stays what it was, when they are too
    /// few or hold a value that nothing on board measures, such as an infinite one. Lists take what is
    /// complete.
    [[nodiscard]] virtual bool deserialize(std::string_view image) = 0;

    /// Writes the record to standard output.
    virtual void print() const = 0;

protected:
    ISensorData() = default;
    ISensorData(const ISensorData&) {}  // a copy makes an image of its own
    ISensorData& operator=(const ISensorData&) { return *this; }

    virtual void write(ByteWriter& image) = 0;

private:
    ByteWriter image_;
};
