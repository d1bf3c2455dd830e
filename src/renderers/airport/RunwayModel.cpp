#include "renderers/airport/RunwayModel.h"

#include <algorithm>
#include <cctype>
#include <cmath>

#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "graphics/materials/MaterialManager.h"
#include "shell/Context.h"
#include "view3d/Map3D.h"

using namespace irr;

constexpr double smallestRunwayMetres = 10, extraWidthMetres = 50;

RunwayModel::RunwayModel(const ElementPainter& painter)
    : scene_(*painter.context.device->getSceneManager()), model_(painter.context, "airport") {
    model_.changeMaterials([&](video::SMaterial& material) {
        material.MaterialType = painter.context.materialManager->getMaterialType("Solid");
        material.Lighting = false;
        material.ZBuffer = video::ECFN_NEVER;  // switches the test off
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
    const double bearingDeg = calcBearing2(end0, end1);
    if (const ElementPainter::Picture plate = plates_[getPlateIndex(runway, bearingDeg)])
        model_.changeMaterials([&](video::SMaterial& material) {
            if (material.getTexture(0)) material.setTexture(0, plate);
        });

    const double elevation = airport.elevationFt * metresPerFoot;
    core::vector3d<double> point0 = ChartPosition2Vector3df64(map.getPosition(), end0, elevation);
    core::vector3d<double> point1 = ChartPosition2Vector3df64(map.getPosition(), end1, elevation);
    // On the ground the aircraft's altitude may read too low, and the runway would lie above the eye.
    const double nearest = std::min(std::hypot(point0.X, point0.Z), std::hypot(point1.X, point1.Z));
    const scene::ICameraSceneNode* const camera = scene_.getActiveCamera();
    if (camera && nearest < runway.lengthFt * metresPerFoot)
        point0.Y = point1.Y = std::min(elevation, camera->getPosition().Y - 1.0);
    correctThreshholdPosition(runway, point0, point1);

    const double width = std::max(smallestRunwayMetres, extraWidthMetres + runway.widthFt * metresPerFoot);
    const double length = std::max(smallestRunwayMetres, calcDistance2(end0, end1));
    model_.draw(map, core::vector3df(point1.X, point1.Y, point1.Z),
                core::vector3df(width, smallestRunwayMetres, length), static_cast<float>(bearingDeg));
}
