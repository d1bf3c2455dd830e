#include "view3d/scene/ViewRoute.h"

#include "graphics/materials/MaterialManager.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "view3d/FlightData.h"

using namespace irr;

static bool hasTriangles(const scene::IMesh& mesh) {
    for (u32 i = 0; i < mesh.getMeshBufferCount(); ++i)
        if (mesh.getMeshBuffer(i)->getIndexCount() > 0) return true;
    return false;
}

ViewRoute::ViewRoute(const Context& context, float modelSize)
    : context_(context), frameSpacing_(50 * modelSize), frame_(addModel(context, "media/rect.b3d")) {
    boxMaterial_.MaterialType = context.materialManager->getMaterialType("Solid");
    boxMaterial_.setTexture(0, context.getPicture("media/white.png"));
    boxMaterial_.BackfaceCulling = false;
    forEachMaterial(*frame_, [&](video::SMaterial& material) {
        material = boxMaterial_;
        material.ColorMaterial = video::ECM_NONE;
    });
    boxMaterial_.Lighting = false;  // their colours are those of their vertices
}

void ViewRoute::takeMesh() {
    const ProcedureManager& plan = *context_.procedureManager;
    scene::IMesh* const mesh = plan.getActiveMesh();
    if (mesh && hasTriangles(*mesh)) boxes_ = {hold(mesh), plan.getActiveMeshPosition()};
}

/// Up close a box would hide everything ahead.
static core::plane3df getNearestOfBoxes(const scene::ICameraSceneNode& camera) {
    constexpr float nearestMetres = 120;
    const core::vector3df eye = camera.getPosition(), ahead = (camera.getTarget() - eye).normalize();
    return {eye + ahead * nearestMetres, ahead};
}

void ViewRoute::render(const FlightData& flight) {
    if (!flight.guidance.isActive) return;
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    driver.setClipPlane(0, getNearestOfBoxes(*context_.device->getSceneManager()->getActiveCamera()), true);
    if (boxes_)
        boxes_.draw(driver, flight.position, boxMaterial_);
    else
        renderProcedure(*context_.procedureManager->getCurrentProcedure(), flight);
    driver.enableClipPlane(0, false);
}

void ViewRoute::renderProcedure(const IProcedure& procedure, const FlightData& flight) {
    constexpr float usualSide = 33, depth = 66;
    constexpr u32 courseColor = 0xffff00ff, entryColor = 0xff0080ff;
    frame_->setScale({procedure.checkCourse ? f32(2 * procedure.positionTolerance) : usualSide,
                      procedure.checkAltitude ? f32(2 * procedure.altitudeTolerance) : usualSide, depth});
    placeTunnelFrames(procedure.getCourseList(), flight.position, flight.altitude, frameSpacing_, frames_);
    for (const TunnelFrame& frame : frames_) {
        forEachMaterial(*frame_, [&](video::SMaterial& material) {
            setAllColors(material, frame.isEntry ? entryColor : courseColor);
        });
        frame_->setPosition(frame.place);
        frame_->setRotation({0, frame.course, 0});
        renderNode(context_, *frame_);
    }
}
