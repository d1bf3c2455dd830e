#include "devices/flybox/FlyBoxParser.h"

#include "devices/measurements.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"

bool FlyBoxParser::parse(const std::vector<std::string_view>& fields, bool) {
    constexpr std::size_t fewestFields = 10;
    constexpr double metresPerSecondPerFtPerMin = 0.00508;
    const bool isPitchFirst = fields[0] == "PFBX";
    if ((!isPitchFirst && fields[0] != "FBX") || fields.size() < fewestFields) return false;

    const auto get = [&fields](std::size_t field) {
        const auto value = convertStringTo<double>(fields[field]);
        return areMeasurements(value) ? value : 0;
    };
    values_ = {.roll = get(isPitchFirst ? 2 : 1) / degreesPerRadian,
               .pitch = get(isPitchFirst ? 1 : 2) / degreesPerRadian,
               .yaw = get(3) / degreesPerRadian + get(4) / degreesPerRadian,
               .altitude = get(5) * metresPerFoot,
               .verticalSpeed = get(6) * metresPerSecondPerFtPerMin,
               .qnh = get(7),
               .airSpeed = get(8),
               .acceleration = get(9)};
    hasNewData_ = true;
    return true;
}
