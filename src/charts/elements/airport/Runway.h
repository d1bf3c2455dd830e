#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "charts/elements/base/BasicElement.h"

class RecordReader;
class RecordWriter;

/// How far the data of an airport or runway can be trusted. Higher numbers are good too.
enum Accuracy : std::int32_t { UNKNOWN_ACCURACY, LOW_ACCURACY, MEDIUM_ACCURACY, GOOD_ACCURACY };

/// An approach aid, such as an ILS.
struct Approach {
    std::string name;
    Frequency frequency;

    void write(RecordWriter& record) const;
    void read(RecordReader& record);
};

/// What belongs to landings in one direction. runwayGeometry.h estimates the values that are missing.
struct RunwayEnd {
    /// Stored in packages; any other number is unknown too.
    enum TrafficPattern : std::int32_t { RIGHT_HAND, LEFT_HAND, UNKNOWN_PATTERN };

    std::string name;  ///< Such as "36L". Empty: named after its direction.
    TrafficPattern trafficPattern = UNKNOWN_PATTERN;
    ChartPosition threshold;
    FlagByte hasThreshold = false;  ///< As stored. Ask Runway::hasThreshold() whether it can be used.
    std::int32_t elevationFt = 0;
    FlagByte hasElevation = false;
    float glideSlopeDeg = 0;
    FlagByte hasGlideSlope = false;
    std::vector<Approach> approaches;
};

struct Runway {
    /// Stored in packages, which may also hold other numbers.
    enum Surface : std::int32_t { SOLID, CRACKED, GRASS, WATER, UNKNOWN };

    Surface surface = UNKNOWN;
    std::int32_t directionDeg = 0;  ///< From end 0 to end 1: that of a landing on end 0.
    std::int32_t lengthFt = 0;      ///< Below 1: unknown.
    std::int32_t widthFt = 0;       ///< Below 1: unknown.
    FlagByte lighted = false;
    std::array<RunwayEnd, 2> ends;
    Accuracy accuracy = UNKNOWN_ACCURACY;

    const RunwayEnd& getEnd(bool end0) const { return ends[end0 ? 0 : 1]; }
    /// False for both ends when their thresholds are stored in one place: at least one of them is wrong.
    bool hasThreshold(bool end0) const;
    bool hasAnyThreshold() const { return hasThreshold(true) || hasThreshold(false); }
    bool hasBothThresholds() const { return hasThreshold(true) && hasThreshold(false); }

    void write(RecordWriter& record) const;
    void read(RecordReader& record);
    void writeToIni(const std::string& section, IniFile& ini) const;
    void setFromIni(const std::string& section, const IniFile& ini);
};
