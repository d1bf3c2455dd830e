/*
 * Loads a mesh into a single scene node, then moves and renders that node anew for each place
 * where the model is wanted.
 */
#include "renderers/base/SceneModel.h"

#include "graphics/meshes.h"
#include "shell/Context.h"
#include "view3d/Map3D.h"

using namespace irr;

SceneModel::SceneModel(Context& context, const std::string& name) {
    scene::ISceneManager& scene = *context.device->getSceneManager();
    scene::IMesh* const mesh = getMeshHWMapped(scene, context.getPath("media/" + name + ".b3d").c_str());
    if (!mesh) return;
    node_ = hold(scene.addMeshSceneNode(mesh));
    node_->setVisible(false);
}

SceneModel::~SceneModel() {
    // The scene holds the node too, so letting go of node_ alone would leave it there.
    if (node_) node_->remove();
}

void SceneModel::draw(const Map3D& map, const core::vector3df& position, const core::vector3df& scale,
                      float bearingDeg) {
    if (!node_) return;
    node_->setPosition(position);
    node_->setScale(scale);
    node_->setRotation({0, bearingDeg, 0});
    node_->setVisible(true);
    map.renderNode(*node_);
    // A visible node would also appear whenever the whole scene is drawn.
    node_->setVisible(false);
}
