#pragma once

#include <string>
#include <string_view>

#include "foundation/irrlicht.h"
#include "sensors/core/Trust.h"

class Context;
class INavigation;

/// One of the values that a pilot can have on the screen, as text. Reading it again allocates nothing.
class SegmentValue {
public:
    enum Type {
        HEADING,
        BEARING,
        ETE,
        ETA,
        DISTANCE,
        NEXTWPT,
        GROUNDSPEED,
        ALTITUDE,
        UTC,
        DATE,
        POSITION,
        SATCOUNT,
        PRESSURE_INSIDE,
        PRESSURE_OUTSIDE,
        TEMPERATURE_INSIDE,
        TEMPERATURE_OUTSIDE,
        PRESSURE_ALTITUDE_INSIDE,
        ALTITUDE_AGL,
    };

    SegmentValue(const Context& context, const INavigation& navigation, Type type)
        : context_(context), navigation_(navigation), type_(type) {}

    /// Reads the value anew. Without one, the text says so.
    Trust update();
    const std::wstring& getLabel() const { return label_; }
    const std::wstring& getText() const { return text_; }

    /// Settings name the types as above. Any other name leaves the type as it is.
    static void readType(std::string_view name, Type& type);
    /// For a picture of what the panel looks like.
    static const irr::core::stringw& getPreviewLabel(Type type);

private:
    void writeLabel();
    Trust writeValue();

    Trust writeBearing();
    Trust writeETE();
    Trust writeETA();
    Trust writeLength();
    Trust writeTarget();
    Trust writeUTC();
    Trust writeDate();
    Trust writePosition();
    Trust writeSatelliteCount();
    Trust writeHeading();
    Trust writeGroundSpeed();
    Trust writeAltitude();
    Trust writeAltitudeAboveGround();
    Trust writePressure(ISensorData::Type type);
    Trust writePressureAltitude();
    Trust writeTemperature(ISensorData::Type type);

    const Context& context_;
    const INavigation& navigation_;
    const Type type_;
    std::wstring label_;
    std::wstring text_;

    // The place that the text of a position is for
    double latitude_ = 0;
    double longitude_ = 0;
    std::wstring place_;
};
