/*
 * Turns one chosen quantity into a label and a text for the screen, and tells how far the reading
 * can be relied on. Each type has a row in a constant table, which ties its settings name and
 * labels to the member function that writes its value. update() calls that function through the
 * row after clearing text_, the string that all writers fill. A writer returns Trust::None when it
 * has nothing to show, and update() then puts a placeholder in the text.
 */
#include "panels/info/SegmentValue.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <vector>

#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "gui/settings/IniEntry.h"
#include "panels/INavigation.h"
#include "panels/numberText.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/receiverTime.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "shell/Context.h"

namespace {

/// Of what a satellite receiver knows without a fix, such as the date. It calls such a record wrong.
Trust getReceiverTrust(const SensorManager& sensors) {
    const Trust trust = getTrust(sensors, ISensorData::GPS);
    // An infinite age leaves None standing. With a finite age, None becomes Old or Doubtful below,
    // so that the date and the satellite count can still be shown without a fix.
    if (trust != Trust::None || std::isinf(sensors.getDataAge(ISensorData::GPS))) return trust;
    return hasFallenSilent(sensors, ISensorData::GPS) ? Trust::Old : Trust::Doubtful;
}

/// Seconds since midnight. The computer's own clock may be hours off.
std::pair<int, Trust> readUTC(const SensorManager& sensors) {
    int hours, minutes, seconds;
    // The three numbers are used even when the call returns false, so getUTCTime has to fill them
    // in either case. 13:05:09 becomes 46800 + 300 + 9 = 47109.
    const bool isTold = sensors.getUTCTime(hours, minutes, seconds);
    return {hours * 3600 + minutes * 60 + seconds, isTold ? Trust::Good : Trust::Doubtful};
}

}  // namespace

struct SegmentValue::Kind {
    Type type;
    std::string_view name;  // in the settings
    const wchar_t* label;
    const wchar_t* previewLabel;
    Trust (SegmentValue::*write)();
    // Must stay below label, because members are initialised in the order of their declaration.
    // Only ALTITUDE and ALTITUDE_AGL give a shorter label of their own for the narrow screen.
    const wchar_t* portraitLabel = label;
};

// Rows are found by their type or name, not by position, so their order may differ from that of
// the enum: ALTITUDE_AGL is the last type there but the ninth row here. listTypes() offers the
// names in the order of the rows. The open bracket in the pressure labels is closed by
// writeLabel().
constexpr SegmentValue::Kind SegmentValue::kinds[] = {
    {HEADING, "HEADING", L"Track", L"Heading:", &SegmentValue::writeHeading},
    {BEARING, "BEARING", L"Bearing", L"Bearing:", &SegmentValue::writeBearing},
    {ETE, "ETE", L"ETE", L"ETE:", &SegmentValue::writeETE},
    {ETA, "ETA", L"ETA", L"ETA:", &SegmentValue::writeETA},
    {DISTANCE, "DISTANCE", L"Dist", L"Dist:", &SegmentValue::writeLength},
    {NEXTWPT, "NEXTWPT", L"Next", L"NextWPT:", &SegmentValue::writeTarget},
    {GROUNDSPEED, "GROUNDSPEED", L"GS:", L"GS: (Kts)", &SegmentValue::writeGroundSpeed},
    {ALTITUDE, "ALTITUDE", L"Alt MSL:", L"Alt: (MSL)", &SegmentValue::writeAltitude, L"MSL:"},
    {ALTITUDE_AGL, "ALTITUDE_AGL", L"Alt AGL:", L"Alt: (AGL)", &SegmentValue::writeAltitudeAboveGround,
     L"AGL:"},
    {UTC, "UTC", L"UTC", L"UTC:", &SegmentValue::writeUTC},
    {DATE, "DATE", L"Date", L"Date:", &SegmentValue::writeDate},
    {POSITION, "POSITION", L"Pos", L"Pos:", &SegmentValue::writePosition},
    {SATCOUNT, "SATCOUNT", L"#Sats", L"#Sats", &SegmentValue::writeSatelliteCount},
    {PRESSURE_INSIDE, "PRESSURE_INSIDE", L"P [", L"P [hPa]",
     &SegmentValue::writePressure<ISensorData::INSIDE_PRESSURE>},
    {PRESSURE_OUTSIDE, "PRESSURE_OUTSIDE", L"P [", L"P [hPa]",
     &SegmentValue::writePressure<ISensorData::OUTSIDE_PRESSURE>},
    {TEMPERATURE_INSIDE, "TEMPERATURE_INSIDE", L"Temp", L"Temp",
     &SegmentValue::writeTemperature<ISensorData::INSIDE_TEMPERATURE>},
    {TEMPERATURE_OUTSIDE, "TEMPERATURE_OUTSIDE", L"Temp", L"Temp",
     &SegmentValue::writeTemperature<ISensorData::OUTSIDE_TEMPERATURE>},
    {PRESSURE_ALTITUDE_INSIDE, "PRESSURE_ALTITUDE_INSIDE", L"P.Alt", L"P.Alt",
     &SegmentValue::writePressureAltitude},
};

const SegmentValue::Kind& SegmentValue::getKind(Type type) {
    // A new type without a row, or with two, stops the build. That is why the search below can be
    // dereferenced without a check for the end. typeCount itself has no row and must not be
    // passed.
    static_assert(
        [] {
            for (int each = 0; each < typeCount; ++each)
                if (std::ranges::count(kinds, each, &Kind::type) != 1) return false;
            return true;
        }(),
        "each type has its row");
    return *std::ranges::find(kinds, type, &Kind::type);
}

std::string SegmentValue::listTypes() {
    return IniEntry::joinChoices(kinds | std::views::transform(&Kind::name));
}

void SegmentValue::readType(std::string_view name, Type& type) {
    // The match is exact, including case. Since an unknown name changes nothing, the caller has to
    // set a default before the call.
    const auto* const found = std::ranges::find(kinds, name, &Kind::name);
    if (found != std::end(kinds)) type = found->type;
}

const irr::core::stringw& SegmentValue::getPreviewLabel(Type type) {
    // Built on the first call and indexed by type, not by row. The returned reference stays valid
    // because the vector is never changed afterwards.
    static const auto labels = [] {
        std::vector<irr::core::stringw> made(typeCount);  // once: a preview is drawn in every frame
        for (const Kind& kind : kinds) made[kind.type] = kind.previewLabel;
        return made;
    }();
    return labels[type];
}

Trust SegmentValue::update() {
    // Written anew each time, since the orientation of the screen and the unit of pressure can
    // change between two calls.
    writeLabel();
    text_.clear();
    const Trust trust = (this->*kind_.write)();
    // Both tests are needed. writeTarget() reports Good even for an empty name, and other writers
    // may have appended a number before getTrust() returned None. The assignment below replaces
    // such a number.
    if (trust != Trust::None && !text_.empty()) return trust;
    text_ = kind_.type == NEXTWPT || kind_.type == SATCOUNT ? L"-" : L"n/A";
    return Trust::None;
}

void SegmentValue::writeLabel() {
    label_ = context_.isPortrait() ? kind_.portraitLabel : kind_.label;
    if (kind_.type != PRESSURE_INSIDE && kind_.type != PRESSURE_OUTSIDE) return;
    label_ += context_.unitConverter->getDefaultUnitLabel(units::PRESSURE);
    label_ += L']';
}

// The route. Its values are no more reliable than the position.

Trust SegmentValue::writeBearing() {
    const auto bearing = navigation_.getBearing();
    if (!bearing) return Trust::None;
    appendNumber(text_, *bearing);
    text_ += L'°';
    return getTrust(*context_.sensorManager, ISensorData::POSITION);
}

Trust SegmentValue::writeETE() {
    const auto seconds = navigation_.getETE();
    if (!seconds) return Trust::None;
    // Hours aren't wrapped at a day. 5025 seconds give 1, 23 and 45.
    appendTime(text_, *seconds / 3600, *seconds / 60 % 60, *seconds % 60);
    return getTrust(*context_.sensorManager, ISensorData::POSITION);
}

Trust SegmentValue::writeETA() {
    const auto ete = navigation_.getETE();
    if (!ete) return Trust::None;
    const SensorManager& sensors = *context_.sensorManager;
    const auto [now, trust] = readUTC(sensors);
    // The sum is made in 64 bits so that a very long ETE can't overflow an int, and the remainder
    // wraps it past midnight: 84600 (23:30) plus 3600 is 88200, which leaves 1800, or 00:30.
    const int arrival = static_cast<int>((std::int64_t{now} + *ete) % 86400);
    appendTime(text_, arrival / 3600, arrival / 60 % 60, arrival % 60);
    // The arrival is only as good as the weaker of clock and position. This relies on Trust
    // growing from good to bad.
    return std::max(trust, getTrust(sensors, ISensorData::POSITION));
}

Trust SegmentValue::writeLength() {
    const auto length = navigation_.getLength();
    if (!length) return Trust::None;
    appendNumber(text_, context_.unitConverter->convertToDefaultUnit(units::DISTANCE, *length, units::NM));
    return getTrust(*context_.sensorManager, ISensorData::POSITION);
}

Trust SegmentValue::writeTarget() {
    // Assigned as it is, without a test for an empty name, because update() turns that into "-".
    text_ = navigation_.getTarget();
    return Trust::Good;
}

// What satellite receivers tell

Trust SegmentValue::writeUTC() {
    const auto [now, trust] = readUTC(*context_.sensorManager);
    appendTime(text_, now / 3600, now / 60 % 60, now % 60);
    return trust;
}

Trust SegmentValue::writeDate() {
    const auto* const gps = context_.sensorManager->getLastData<GPS_Data>(ISensorData::GPS);
    // A GPS record alone isn't enough, as it may come without a usable date. The fields are read
    // only after both tests.
    if (!gps || !readUTCDate(*context_.sensorManager)) return Trust::None;
    appendTwoDigits(text_, gps->month);
    text_ += L'/';
    appendTwoDigits(text_, gps->day);
    text_ += L'/';
    appendNumber(text_, gps->year);
    return getReceiverTrust(*context_.sensorManager);
}

Trust SegmentValue::writePosition() {
    const auto* const gps = context_.sensorManager->getLastData<GPS_Data>(ISensorData::GPS);
    if (!gps || !gps->positionAvailable) return Trust::None;
    // The strings are built only when the place has changed, which spares the work in each update.
    // Without the test for an empty place_, a first position at exactly 0, 0 would equal the
    // initial members and leave the text empty.
    if (place_.empty() || gps->latitude != latitude_ || gps->longitude != longitude_) {
        latitude_ = gps->latitude;
        longitude_ = gps->longitude;
        place_ = gps->calcLatitudeString() + L'\n' + gps->calcLongitudeString();
    }
    text_ = place_;
    return getTrust(*context_.sensorManager, ISensorData::GPS);
}

Trust SegmentValue::writeSatelliteCount() {
    const auto* const gps = context_.sensorManager->getLastData<GPS_Data>(ISensorData::GPS);
    if (!gps || !gps->hasSatelliteCount()) return Trust::None;
    appendNumber(text_, gps->satellites);
    return getReceiverTrust(*context_.sensorManager);
}

// What other sensors measure

Trust SegmentValue::writeHeading() {
    const auto* const data = context_.sensorManager->getLastData<Heading_Data>(ISensorData::HEADING);
    // A record can be there without a finite heading, and such a number must not reach the text.
    if (!data || !std::isfinite(data->heading)) return Trust::None;
    appendNumber(text_, data->heading);
    text_ += L'°';
    return getTrust(*context_.sensorManager, ISensorData::HEADING);
}

Trust SegmentValue::writeGroundSpeed() {
    const auto* const data = context_.sensorManager->getLastData<GroundSpeed_Data>(ISensorData::GROUND_SPEED);
    if (!data) return Trust::None;
    appendNumber(text_,
                 context_.unitConverter->convertToDefaultUnit(units::SPEED, data->groundSpeed, units::KNOTS));
    return getTrust(*context_.sensorManager, ISensorData::GROUND_SPEED);
}

Trust SegmentValue::writeAltitude() {
    const SensorManager& sensors = *context_.sensorManager;
    appendNumber(text_, context_.unitConverter->convertToDefaultUnit(
                            units::ALTITUDE, sensors.getLastIndicatedAltitude(), units::M));
    // The trust is that of the sensor which supplied the indicated altitude. The number is
    // appended without a check, since update() discards it when this returns None.
    return getTrust(sensors, sensors.getIndicatedAltitudeSource());
}

Trust SegmentValue::writeAltitudeAboveGround() {
    const auto* const data = context_.sensorManager->getLastData<Altitude_Data>(ISensorData::ALTITUDE);
    const auto elevation = navigation_.getTerrainElevation();
    if (!data || !elevation) return Trust::None;
    const double height =
        context_.unitConverter->convertToDefaultUnit(units::ALTITUDE, data->altitude - *elevation, units::M);
    // Rounded after the conversion, so the steps are tens of the unit on display. With feet, 300 m
    // become 984, then 98.4, 98 and finally 980.
    appendNumber(text_, std::round(height / 10) * 10);
    // The terrain's share makes the height depend on the position as well, so the weaker of the
    // two counts.
    return std::max(getTrust(*context_.sensorManager, ISensorData::ALTITUDE),
                    getTrust(*context_.sensorManager, ISensorData::POSITION));
}

// One body serves both sensors, and the table picks the sensor through the template argument. The
// definition has to stay in the same source file as the table, or the instances named there
// couldn't be made.
template <ISensorData::Type type>
Trust SegmentValue::writePressure() {
    const auto* const data = context_.sensorManager->getLastData<Pressure_Data>(type);
    if (!data || !data->hasPressure()) return Trust::None;
    const units::UnitConverter& unitConverter = *context_.unitConverter;
    appendNumber(text_, unitConverter.convertToDefaultUnit(units::PRESSURE, data->pressure, units::MBAR),
                 unitConverter.getPressureDigits());
    return getTrust(*context_.sensorManager, type);
}

Trust SegmentValue::writePressureAltitude() {
    const SensorManager& sensors = *context_.sensorManager;
    // The order is the preference: the outside sensor is asked only when the inside one has no
    // pressure. The trust returned is that of the record that was used.
    for (const auto type : {ISensorData::INSIDE_PRESSURE, ISensorData::OUTSIDE_PRESSURE}) {
        const auto* const data = sensors.getLastData<Pressure_Data>(type);
        if (!data || !data->hasPressure()) continue;
        // Always measured against standard pressure, as pressure altitude is by definition,
        // whatever the local setting may be.
        const double altitude = calcAltitudeFromPressure(data->pressure, standardPressure);
        appendNumber(text_,
                     context_.unitConverter->convertToDefaultUnit(units::ALTITUDE, altitude, units::M));
        return getTrust(sensors, type);
    }
    return Trust::None;
}

template <ISensorData::Type type>
Trust SegmentValue::writeTemperature() {
    const auto* const data = context_.sensorManager->getLastData<Temperature_Data>(type);
    if (!data || !data->hasTemperature()) return Trust::None;
    appendNumber(text_, context_.unitConverter->convertToDefaultUnit(units::TEMPERATURE, data->temperature,
                                                                     units::CELSIUS));
    return getTrust(*context_.sensorManager, type);
}
