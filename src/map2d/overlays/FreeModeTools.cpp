#include "map2d/overlays/FreeModeTools.h"

#include <algorithm>
#include <array>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "panels/numberText.h"
#include "shell/Context.h"

using namespace irr;

constexpr std::array<double, 13> scaleUnits{0.1, 0.2, 0.5, 1, 2, 5, 10, 20, 50, 100, 200, 500, 1000};
constexpr double crossPerMeasure = 0.05929275;

double chooseScaleLength(double wanted) {
    const auto above = std::ranges::lower_bound(scaleUnits, wanted);
    if (above == scaleUnits.begin()) return scaleUnits.front();
    if (above == scaleUnits.end()) return scaleUnits.back();
    const double below = *std::prev(above);
    return wanted - below <= *above - wanted ? below : *above;
}

FreeModeTools::FreeModeTools(const MapScene& scene)
    : scene_(scene),
      text_(scene.context),
      cross_(scene.getPicture("cross")),
      greenCross_(scene.getPicture("crossGreen")) {}

int FreeModeTools::getHeight() const { return 2 * text_.measure(L"O").Height + 5; }

void FreeModeTools::render(bool overElement) {
    const auto side = static_cast<float>(static_cast<int>(scene_.sizes.measure * crossPerMeasure));
    scene_.drawCentred(overElement ? greenCross_ : cross_, scene_.view.getMiddle(), {side, side});
    drawScaleBar(drawDistance());
}

core::dimension2di FreeModeTools::drawDistance() {
    const MapView& view = scene_.view;
    const units::UnitConverter& converter = *scene_.context.unitConverter;
    const double nauticalMiles =
        calcDistance2(view.position, view.getProjection().getBounds().getCentre()) / metresPerNauticalMile;
    line_ = L"Distance: ";
    appendNumber(line_, converter.convertToDefaultUnit(units::DISTANCE, nauticalMiles, units::NM), 1);
    line_.append(L" ").append(converter.getDefaultUnitLabel(units::DISTANCE));

    const core::dimension2di size = text_.measure(line_.c_str());
    const core::recti box({0, view.getHeight() - size.Height}, size);
    scene_.fill(box, opaqueWhite);
    text_.drawInViewport(line_.c_str(), box, {});
    return size;
}

/// With its label about as wide as the readout below it.
void FreeModeTools::drawScaleBar(core::dimension2di readout) {
    const double stepsPerPixel = scene_.view.getMetresPerPixel() / scene_.getDistanceStep();
    const double length = chooseScaleLength(stepsPerPixel * (readout.Width - text_.measure(L"100 NM").Width));
    const int left = scene_.context.getRecommendedButtonWidth() / 10;
    const int right = left + static_cast<int>(length / stepsPerPixel);
    const int y = scene_.view.getHeight() - readout.Height * 3 / 2;
    const int mark = std::max(readout.Height / 7, 1);
    const int stroke = std::max(readout.Height / 14, 1);

    const video::SColor colour = scene_.getStyle().scale;
    scene_.fill({left, y, right, y + stroke}, colour);
    for (const int x : {left, right}) scene_.fill({x, y - mark, x + stroke, y + mark + stroke}, colour);

    line_.clear();
    appendNumber(line_, length, length <= 1 ? 1 : 0);
    line_ += scene_.isMetric() ? L" km" : L" NM";
    const core::vector2di corner(right + stroke + mark * 2, scene_.view.getHeight() - 2 * readout.Height);
    text_.drawInViewport(line_.c_str(), {corner, text_.measure(line_.c_str())},
                         {.color = colour, .withHalo = true});
}
