#include "view3d/scene/nodes.h"

#include "graphics/engine.h"
#include "graphics/meshes.h"
#include "shell/Context.h"

using namespace irr;

OwnedNode<scene::IMeshSceneNode> addModel(const Context& context, const char* path) {
    scene::ISceneManager& scene = *context.device->getSceneManager();
    scene::IMesh* const mesh = getMeshHWMapped(scene, context.getPath(path).c_str());
    return own(scene.addMeshSceneNode(mesh, nullptr, -1, {}, {}, {1, 1, 1}, true));
}

void renderNode(const Context& context, scene::ISceneNode& node) {
    engine::drawNode(*context.device->getSceneManager(), node, context.device->getTimer()->getTime());
}

void setAllColors(video::SMaterial& material, video::SColor color) {
    material.AmbientColor = material.DiffuseColor = material.EmissiveColor = material.SpecularColor = color;
}
