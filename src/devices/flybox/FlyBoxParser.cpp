#include "devices/flybox/FlyBoxParser.h"

#include <algorithm>
#include <charconv>

#include "devices/measurements.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"

static std::optional<double> readNumber(std::string_view field) {
    field.remove_prefix(std::min(field.find_first_not_of(" +"), field.size()));
    double value = 0;
    const bool isNumber = std::from_chars(field.data(), field.data() + field.size(), value).ec == std::errc();
    return isNumber && areMeasurements(value) ? std::optional(value) : std::nullopt;
}

bool FlyBoxParser::parse(const std::vector<std::string_view>& fields, bool) {
    constexpr std::size_t fewestFields = 10;
    constexpr double metresPerSecondPerFtPerMin = 0.00508;
    const bool isPitchFirst = fields[0] == "PFBX";
    if ((!isPitchFirst && fields[0] != "FBX") || fields.size() < fewestFields) return false;

    const auto get = [&fields](std::size_t field, double unit = 1) {
        const std::optional<double> value = readNumber(fields[field]);
        return value ? std::optional(*value * unit) : std::nullopt;
    };
    constexpr double degree = 1 / degreesPerRadian;
    const std::optional<double> yaw = get(3, degree), moreYaw = get(4, degree);
    values_ = {.roll = get(isPitchFirst ? 2 : 1, degree),
               .pitch = get(isPitchFirst ? 1 : 2, degree),
               .yaw = yaw && moreYaw ? std::optional(*yaw + *moreYaw) : std::nullopt,
               .altitude = get(5, metresPerFoot),
               .verticalSpeed = get(6, metresPerSecondPerFtPerMin),
               .qnh = get(7),
               .airSpeed = get(8),
               .acceleration = get(9)};
    hasNewData_ = true;
    return true;
}
