#include "renderers/airport/RunwayModel.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <optional>

#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/geo/units.h"
#include "graphics/materials/MaterialManager.h"
#include "procedures/course/flatMap.h"
#include "shell/Context.h"
#include "view3d/Map3D.h"

using namespace irr;

constexpr double smallestRunwayMetres = 10, extraWidthMetres = 50;

/// On which share of the way from the eye to a runway terrain hides it; none close by. The mesh is coarser
/// than the runway and may lie above it, so the last part of the way doesn't count.
static std::optional<float> findHidingShare(double distanceMetres) {
    constexpr double mostShare = 0.8, leastShare = 0.01, freeMetres = 1000;
    const double share = std::min(mostShare, 1 - freeMetres / distanceMetres);
    return share > leastShare ? std::optional(static_cast<float>(share)) : std::nullopt;
}

RunwayModel::RunwayModel(const ElementPainter& painter)
    : scene_(*painter.context.device->getSceneManager()), model_(painter.context, "airport") {
    model_.changeMaterials([&](video::SMaterial& material) {
        material.MaterialType = painter.context.materialManager->getMaterialType("Solid");
        material.Lighting = false;
        material.ZWriteEnable = false;
    });
    for (int i = 0; i < plateCount; ++i) plates_[i] = painter.load("runway" + RunwayDir(10 * i));
}

int RunwayModel::getPlateIndex(const Runway& runway, double bearingDeg) {
    const std::string& name = runway.ends[0].name;
    const auto isDigit = [](unsigned char letter) { return std::isdigit(letter) != 0; };
    const bool isNumbered = name.size() >= 2 && isDigit(name[0]) && isDigit(name[1]);
    const auto number = isNumbered ? std::stoul(name.substr(0, 2)) : std::lround(bearingDeg / 10);
    return static_cast<int>(number % plateCount);
}

void RunwayModel::draw(const AirportElement& airport, const Runway& runway, const Map3D& map) {
    ChartPosition end0, end1;
    selectThreshholdPosition(airport, runway, true, end0);
    selectThreshholdPosition(airport, runway, false, end1);
    const double elevation = airport.elevationFt * metresPerFoot;
    core::vector3d<double> point0 = ChartPosition2Vector3df64(map.getPosition(), end0, elevation);
    core::vector3d<double> point1 = ChartPosition2Vector3df64(map.getPosition(), end1, elevation);
    // On the ground the aircraft's altitude may read too low, and the runway would lie above the eye.
    const core::vector3df eye = scene_.getActiveCamera()->getPosition();
    const double nearest = std::min(std::hypot(point0.X, point0.Z), std::hypot(point1.X, point1.Z));
    if (nearest < runway.lengthFt * metresPerFoot) point0.Y = point1.Y = std::min(elevation, eye.Y - 1.0);
    correctThreshholdPosition(runway, point0, point1);

    const FlatVector start(point0.X, point0.Z), end(point1.X, point1.Z), way = end - start;
    const double bearingDeg = Angle0to360(courseOf(way));
    const std::optional<float> hidingShare = findHidingShare(calcDistanceToSegment({0, 0}, start, end));
    const ElementPainter::Picture plate = plates_[getPlateIndex(runway, bearingDeg)];
    model_.changeMaterials([&](video::SMaterial& material) {
        // The latter switches the test off.
        material.ZBuffer = hidingShare ? video::ECFN_LESSEQUAL : video::ECFN_NEVER;
        if (plate && material.getTexture(0)) material.setTexture(0, plate);
    });

    const double width = std::max(smallestRunwayMetres, extraWidthMetres + runway.widthFt * metresPerFoot);
    const core::vector3df size(width, smallestRunwayMetres, std::max(smallestRunwayMetres, way.getLength()));
    // Nearer and as much smaller it looks the same, but only what stands before that place covers it.
    const float share = hidingShare.value_or(1);
    model_.draw(map, eye + (core::vector3df(point1.X, point1.Y, point1.Z) - eye) * share, size * share,
                static_cast<float>(bearingDeg));
}
