/*
 * Places the scene's camera from viewpoint and flight data, and works out where points of the
 * scene appear on the panel. The aircraft is at X and Z 0, with its altitude as Y. place sets the
 * node up, and a Use makes it the active camera and renders it, which brings its view matrix up to
 * date. The projections read that matrix, so they belong after both.
 */
#include "view3d/scene/ViewCamera.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "shell/Context.h"
#include "view3d/FlightData.h"
#include "view3d/scene/Viewpoint.h"

using namespace irr;

static float getEyeHeight(const FlightData& flight) {
    constexpr double aboveGround = 2, altitudeError = 20;
    const double standing = flight.terrainElevation.value_or(0) + aboveGround;
    // With terrain at 100 m the eye stands at 102. An altitude of 95 is within the error and is
    // lifted to that; 80 is too far below and stays.
    const bool isOnGround = flight.altitude < standing && standing - flight.altitude < altitudeError;
    return static_cast<float>(isOnGround ? standing : flight.altitude);
}

ViewCamera::ViewCamera(const Context& context, double viewRange)
    : context_(context),
      node_(own(context.device->getSceneManager()->addCameraSceneNode(nullptr, {}, {0, 0, 100}, -1, false))) {
    node_->setNearValue(1);
    node_->setFarValue(static_cast<float>(2 * viewRange));
}

void ViewCamera::place(const Viewpoint& viewpoint, const FlightData& flight, core::dimension2di panel) {
    panel_ = core::dimension2df(panel);
    node_->setAspectRatio(panel_.Width / panel_.Height);
    node_->setFOV(static_cast<float>(viewpoint.getFieldOfViewDeg() / degreesPerRadian));
    aircraftPlace_ = {0, getEyeHeight(flight), 0};

    core::vector3df ahead, up(0, 1, 0);
    float distance = 0;
    // Without an orientation the other modes also fall back to the orbit, at the chase distance.
    if (viewpoint.getMode() != Viewpoint::Mode::Chase && flight.orientation) {
        ahead = *flight.orientation * core::vector3df(0, 0, 1);
        up = *flight.orientation * up;
    } else {
        const core::vector2df orbit = viewpoint.orbit + viewpoint.dragOffset;
        const auto azimuth = static_cast<float>((orbit.X + flight.heading) / degreesPerRadian);
        const auto elevation = static_cast<float>(orbit.Y / degreesPerRadian);
        // Azimuth 0 looks north, and a positive elevation looks down. At 30 degrees and a distance
        // of 40 the camera stands 20 above the aircraft.
        ahead.set(std::cos(elevation) * std::sin(azimuth), -std::sin(elevation),
                  std::cos(elevation) * std::cos(azimuth));
        distance = static_cast<float>(viewpoint.getChaseDistance());
    }
    constexpr float farAhead = 1000;  // a near target would make the picture tremble at high altitudes
    node_->setPosition(aircraftPlace_ - ahead * distance);
    node_->setTarget(node_->getPosition() + ahead * farAhead);
    node_->setUpVector(up);
}

// The former camera must be fetched before the new one is set, so that the destructor can bring it
// back.
ViewCamera::Use::Use(ViewCamera& camera)
    : scene_(*camera.context_.device->getSceneManager()), former_(hold(scene_.getActiveCamera())) {
    scene_.setActiveCamera(camera.node_.get());
    renderNode(camera.context_, *camera.node_);
}

ViewCamera::Use::~Use() { scene_.setActiveCamera(former_.get()); }

std::optional<core::vector2df> ViewCamera::project(core::vector3df point) const {
    return projectDirection(point - node_->getPosition());
}

std::optional<core::vector2df> ViewCamera::projectDirection(core::vector3df direction) const {
    constexpr float grazing = 1e-4f;  // what is seen at a flatter angle lies millions of pixels off
    node_->getViewMatrix().rotateVect(direction);
    // The comparison also turns away directions behind the camera and one of zero length, before
    // the division by Z.
    if (!(direction.Z > grazing * direction.getLength())) return {};
    // The field of view is the vertical one. At 60 degrees and a height of 600, one unit sideways
    // at depth 1 is about 520 pixels, so (0.1, 0, 1) lies 52 right of the middle.
    const float pixels = panel_.Height / 2 / std::tan(getFieldOfView() / 2) / direction.Z;
    return core::vector2df(panel_.Width / 2 + direction.X * pixels, panel_.Height / 2 - direction.Y * pixels);
}

bool ViewCamera::isInPanel(core::vector2df point) const {
    // The right and lower edges are outside: in a width of 800, X = 800 fails.
    return point.X >= 0 && point.X < panel_.Width && point.Y >= 0 && point.Y < panel_.Height;
}
