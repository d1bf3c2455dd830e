#include "panels/info/glide/GlideInfo.h"

#include <cmath>

#include "foundation/text/UnitConverter.h"
#include "panels/info/glide/GlideComputer.h"
#include "panels/numberText.h"

namespace {

constexpr double averagedSecs = 30, sampleSpacingSecs = 0.1;
constexpr double longGapSecs = GlideComputer::longGapMs / 1000.0;  // both panels may be on one page
/// Of a vertical speed or a glide ratio: less is taken for none.
constexpr double nearlyZero = 0.0001;

void showSigned(std::wstring& text, double value, int digits = 0, const wchar_t* afterSign = L"") {
    text.assign(value < 0 ? L"-" : L"+").append(afterSign);
    appendNumber(text, std::abs(value), digits);
}

void showArrival(GlideInfo::Arrival& arrival, const GlideInfo::Inputs& inputs, double inverseGlideRatio,
                 const units::UnitConverter& converter) {
    arrival.isBelowGround = false;
    if (inverseGlideRatio < nearlyZero || inputs.altitude == 0 || inputs.distance == 0) {
        arrival.text = L"n/A";
        return;
    }
    const double metres = inputs.altitude - inputs.distance / inverseGlideRatio;
    showSigned(arrival.text, converter.convertToDefaultUnit(units::ALTITUDE, metres, units::M));
    arrival.isBelowGround = inputs.elevation && metres < *inputs.elevation;
}

}  // namespace

GlideInfo::Average::Average() {
    samples_.reserve(static_cast<std::size_t>(averagedSecs / sampleSpacingSecs) + 2);
}

std::optional<double> GlideInfo::Average::update(std::optional<double> value, double nowSecs) {
    if (!value) {
        if (!missingSinceSecs_) missingSinceSecs_ = nowSecs;
        if (nowSecs - *missingSinceSecs_ >= longGapSecs) samples_.clear();
        return {};
    }
    missingSinceSecs_.reset();
    if (samples_.empty() || nowSecs - samples_.back().secs >= sampleSpacingSecs)
        samples_.push_back({*value, nowSecs});
    const double cutoff = nowSecs - averagedSecs;
    std::erase_if(samples_, [cutoff](const Sample& sample) { return sample.secs < cutoff; });

    Sample previous{samples_.front().value, cutoff};
    double sum = 0;
    for (const Sample& sample : samples_) {
        sum += (previous.value + sample.value) / 2 * (sample.secs - previous.secs);
        previous = sample;
    }
    return (sum + previous.value * (nowSecs - previous.secs)) / averagedSecs;
}

void GlideInfo::update(const Inputs& inputs, const units::UnitConverter& converter, double nowSecs) {
    const std::optional<double> speed = groundSpeed_.update(inputs.groundSpeed, nowSecs);
    const std::optional<double> climb = verticalSpeed_.update(inputs.verticalSpeed, nowSecs);
    const double measuredRatio = !speed || !climb || std::abs(*climb) < nearlyZero ? 0 : -*speed / *climb;

    texts_.setRatio = L"1:";
    appendNumber(texts_.setRatio, inputs.inverseGlideRatio);
    showArrival(texts_.arrivalAtSetRatio, inputs, inputs.inverseGlideRatio, converter);

    if (measuredRatio == 0)
        texts_.measuredRatio = L"-";
    else
        showSigned(texts_.measuredRatio, measuredRatio, 0, L"1:");
    showArrival(texts_.arrivalAtMeasuredRatio, inputs, measuredRatio, converter);

    if (!climb) {
        texts_.verticalSpeed = L"n/A";
        return;
    }
    const bool inMetres = converter.getDefaultUnit(units::VERTICAL_SPEED) == units::M_PER_S;
    showSigned(texts_.verticalSpeed,
               converter.convertToDefaultUnit(units::VERTICAL_SPEED, *climb, units::M_PER_S),
               inMetres ? 1 : 0);
}
