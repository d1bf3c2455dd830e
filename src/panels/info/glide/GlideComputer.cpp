#include "panels/info/glide/GlideComputer.h"

#include <cmath>

#include "aircraft/Aircraft.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "panels/numberText.h"

namespace {

constexpr wchar_t unknown[] = L"n/A";

/// Anything flatter is level flight.
constexpr double leastSinkRatio = 0.001;

constexpr int headingRow = 4, firstArrivalRow = 5;
/// Of the glide performance, one for each row of arrivals.
constexpr struct {
    const wchar_t* label;
    double part;
} factors[] = {{L"100%", 1}, {L"75%", 0.75}, {L"50%", 0.5}, {L"25%", 0.25}};

/// None while the aircraft hardly moves.
std::optional<double> calcSinkRatio(double verticalSpeed, double groundSpeedKnots) {
    constexpr double slowestKnots = 5;
    if (groundSpeedKnots < slowestKnots) return {};
    return -verticalSpeed / (groundSpeedKnots * metresPerNauticalMile / 3600);
}

void showGlideRatio(std::wstring& cell, const wchar_t* label, std::optional<double> sinkRatio) {
    cell = label;
    if (!sinkRatio || std::abs(*sinkRatio) < leastSinkRatio) {
        cell += unknown;
        return;
    }
    cell += *sinkRatio >= 0 ? L"1 : " : L"-1 : ";
    appendNumber(cell, std::abs(1 / *sinkRatio));
}

}  // namespace

GlideComputer::GlideComputer(UNITS units, int averageTimeSpanMs)
    : units_(units), averageTimeSpanMs_(averageTimeSpanMs) {
    cells_[headingRow] = {L"Factor:", L"current:", L"average:", L"best glide:"};
    int row = firstArrivalRow;
    for (const auto& factor : factors) cells_[row++][0] = factor.label;
}

void GlideComputer::update(const Inputs& inputs, std::uint32_t nowMs) {
    const std::optional<double> climb = inputs.verticalSpeed, speed = inputs.groundSpeedKnots;
    const std::optional<double> averageClimb = updateAverage(verticalSpeeds_, climb, nowMs);
    const std::optional<double> averageSpeed = updateAverage(groundSpeeds_, speed, nowMs);
    const Aircraft* const aircraft = inputs.aircraft;

    std::optional<double> current, average, best;
    if (climb && speed) {
        current = calcSinkRatio(*climb, *speed);
        average = calcSinkRatio(*averageClimb, *averageSpeed);
        if (aircraft && aircraft->inverseGlideRatio > 0) best = 1 / aircraft->inverseGlideRatio;
    }

    showVerticalSpeed(cells_[0][0], L"VSpeed: ", climb);
    showVerticalSpeed(cells_[0][2], L"Av. VSpeed: ", averageClimb);
    showGlideRatio(cells_[1][0], L"current GR: ", current);
    showGlideRatio(cells_[1][2], L"average GR: ", average);
    showAirspeed(cells_[2][0], L"MinSinkSpeed: ", aircraft ? aircraft->Vbe : 0);
    showAirspeed(cells_[2][2], L"BestGlideSpeed: ", aircraft ? aircraft->Vbg : 0);
    cells_[3][0].assign(L"Altitude above destination ").append(inputs.destination);
    showArrivals(1, inputs, current);
    showArrivals(2, inputs, average);
    showArrivals(3, inputs, best);
}

std::optional<double> GlideComputer::updateAverage(Window& window, std::optional<double> value,
                                                   std::uint32_t nowMs) const {
    constexpr int spacingMs = 1000;
    std::vector<Sample>& samples = window.samples;
    if (!value) {
        if (!window.missingSinceMs) window.missingSinceMs = nowMs;
        if (TimeDiff(nowMs, *window.missingSinceMs) >= longGapMs) samples.clear();
        return {};
    }
    window.missingSinceMs.reset();
    std::erase_if(samples,
                  [&](const Sample& sample) { return TimeDiff(nowMs, sample.timeMs) > averageTimeSpanMs_; });
    if (samples.empty() || TimeDiff(nowMs, samples.back().timeMs) >= spacingMs)
        samples.push_back({*value, nowMs});
    double sum = 0;
    for (const Sample& sample : samples) sum += sample.value;
    return sum / static_cast<double>(samples.size());
}

void GlideComputer::showVerticalSpeed(std::wstring& cell, const wchar_t* label,
                                      std::optional<double> speed) const {
    cell = label;
    if (!speed)
        cell += unknown;
    else if (units_ == Metric)
        appendNumber(cell, *speed, 1);
    else
        appendNumber(cell, *speed / metresPerFoot * 60);
}

void GlideComputer::showAirspeed(std::wstring& cell, const wchar_t* label, int knots) const {
    cell = label;
    if (knots <= 0)
        cell += unknown;
    else
        appendNumber(cell, units_ == Metric ? knots * metresPerNauticalMile / 1000 : knots);
}

void GlideComputer::showArrivals(int column, const Inputs& inputs, std::optional<double> sinkRatio) {
    const bool isKnown = sinkRatio && inputs.altitudeMetres && inputs.distanceNm && inputs.elevationFt;
    int row = firstArrivalRow;
    for (const auto& factor : factors) {
        std::optional<double> arrival;
        if (isKnown && *sinkRatio / factor.part >= leastSinkRatio) {
            const double loss = *inputs.distanceNm * metresPerNauticalMile * (*sinkRatio / factor.part);
            arrival = *inputs.altitudeMetres - loss - *inputs.elevationFt * metresPerFoot;
        }
        calcAltAboveString(cells_[row++][column], arrival);
    }
}

void GlideComputer::calcAltAboveString(std::wstring& cell, std::optional<double> metres) const {
    constexpr double lowestMetres = -999000;
    cell.clear();
    if (!metres || *metres < lowestMetres) {
        cell += unknown;
        return;
    }
    const double wholeMetres = std::trunc(*metres);
    appendNumber(cell, units_ == Metric ? wholeMetres : std::trunc(wholeMetres / metresPerFoot));
}
