#pragma once

#include <string>

#include "foundation/Counted.h"

class Context;
class Map3D;

/// One model that is drawn at many places of the 3D view, and is invisible in between. Without its file it
/// draws nothing.
class SceneModel {
public:
    /// "airport" is media/airport.b3d.
    SceneModel(Context& context, const std::string& name);
    ~SceneModel();

    void changeMaterials(const auto& change) {
        for (irr::u32 i = 0; node_ && i < node_->getMaterialCount(); ++i) change(node_->getMaterial(i));
    }

    /// In the view's frame, in metres. The model's z axis points along the bearing.
    void draw(const Map3D& map, const irr::core::vector3df& position, const irr::core::vector3df& scale,
              float bearingDeg = 0);

private:
    Counted<irr::scene::IMeshSceneNode> node_;
};
