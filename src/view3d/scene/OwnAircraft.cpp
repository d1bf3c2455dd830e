/*
 * Shows the aircraft's model, coloured by the state of the sensors. The constructor scales the
 * model and sets up its materials once; render then repaints, turns and moves it before drawing.
 */
#include "view3d/scene/OwnAircraft.h"

#include <algorithm>
#include <array>

#include "foundation/math/angles.h"
#include "graphics/materials/MaterialManager.h"
#include "shell/Context.h"
#include "view3d/FlightData.h"

using namespace irr;

OwnAircraft::OwnAircraft(const Context& context, float span)
    : context_(context), model_(addModel(context, "media/plane.b3d")) {
    // One factor for all axes keeps the proportions: a model 4 wide with a span of 10 is scaled by
    // 2.5.
    model_->setScale(core::vector3df(span / model_->getBoundingBox().getExtent().X));
    forEachMaterial(*model_, [&](video::SMaterial& material) {
        material.MaterialType = context.materialManager->getMaterialType("Aircraft");
        material.ColorMaterial = video::ECM_NONE;
        material.Lighting = true;
        // Scaling also changes the length of the normals, which would falsify the light.
        material.NormalizeNormals = true;
    });
}

void OwnAircraft::render(const FlightData& flight, core::vector3df place) {
    // By FlightData::Status. Half as bright as they are seen, since the light adds the rest.
    constexpr std::array<u32, 3> statusColors{0xff808080, 0xff808000, 0xff800000};
    forEachMaterial(*model_, [&](video::SMaterial& material) {
        // Only white parts and those painted by an earlier call take the status colour; others
        // keep theirs. A status colour missing from the list could never be replaced again.
        const u32 paint = material.DiffuseColor.color | 0xff000000;
        if (paint == 0xffffffff || std::ranges::count(statusColors, paint) > 0)
            setAllColors(material, statusColors[flight.status]);
    });
    // Without an orientation the model stays level and turns by heading alone.
    const Matrix3x3 orientation =
        flight.orientation.value_or(createYawMatrix(flight.heading / degreesPerRadian));
    model_->setRotation(Matrix3x32Matrix4x4(orientation).getRotationDegrees());
    model_->setPosition(place);
    renderNode(context_, *model_);
}
