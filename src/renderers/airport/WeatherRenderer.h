#pragma once

#include <array>

#include "map2d/labels/RGDContent.h"
#include "renderers/base/ElementPainter.h"

class FlexibleFont;
class Metar;
struct SkyCondition;

/// The little picture of an airport's METAR beside its symbol: wind barb, sun or moon, fog, precipitation,
/// lightning, the cloud and its base.
class WeatherRenderer final : public IRGDCallback {
public:
    explicit WeatherRenderer(const ElementPainter& painter);

    bool hasRenderableWeather(long long elementId) const { return findMetar(elementId) != nullptr; }

    void render(const RGDContent& box, Map2D& map, const irr::core::recti* clip) override;
    /// North lies `rotationDeg` clockwise from the top. Barb and figures reach beyond the box.
    void renderCurrentWeather(long long elementId, const irr::core::recti& box, const irr::core::recti* clip,
                              float rotationDeg);

private:
    using Picture = ElementPainter::Picture;
    struct Box {
        const irr::core::recti& area;
        const irr::core::recti* clip;
    };
    struct Barb {
        float belowKt;
        Picture picture;
    };

    const Metar* findMetar(long long elementId) const;

    void drawWind(const SkyCondition& sky, const Box& box, float rotationDeg, FlexibleFont& font);
    void writeWindSpeed(float speedKt, const Box& box, float directionDeg, FlexibleFont& font);
    void drawSky(const SkyCondition& sky, const Box& box) const;
    void drawLayer(Picture picture, const Box& box, irr::video::SColor tint = ElementPainter::white) const;
    void writeCeiling(const SkyCondition& sky, const Box& box, FlexibleFont& font);

    const ElementPainter& painter_;
    const Picture sun_, moon_;
    const std::array<Picture, 4> clouds_;  // few to overcast
    const Picture lightRain_, heavyRain_, snow_, lightning_, fog_;
    const Picture anyWind_;
    const std::array<Barb, 10> barbs_;
    irr::core::stringw text_;  // kept for its storage
};
