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
        typeCount
    };

    SegmentValue(const Context& context, const INavigation& navigation, Type type)
        : context_(context), navigation_(navigation), kind_(getKind(type)) {}

    /// Reads the value anew. Without one, the text says so.
    Trust update();
    const std::wstring& getLabel() const { return label_; }
    const std::wstring& getText() const { return text_; }

    /// The names of all types, for IniEntry::ONE_OF.
    static std::string listTypes();
    /// Any other name leaves the type as it is.
    static void readType(std::string_view name, Type& type);
    /// For a picture of what the panel looks like.
    static const irr::core::stringw& getPreviewLabel(Type type);

private:
    /// What makes each type: its names, and how its value is written.
    struct Kind;
    static const Kind kinds[];  // in the order of the choices
    static const Kind& getKind(Type type);

    void writeLabel();

    // Each writes nothing when there is no value.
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
    template <ISensorData::Type type>
    Trust writePressure();
    Trust writePressureAltitude();
    template <ISensorData::Type type>
    Trust writeTemperature();

    const Context& context_;
    const INavigation& navigation_;
    const Kind& kind_;
    std::wstring label_;
    std::wstring text_;

    // The place that the text of a position is for
    double latitude_ = 0;
    double longitude_ = 0;
    std::wstring place_;
};
