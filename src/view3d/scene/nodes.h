#pragma once

#include <memory>

#include "foundation/irrlicht.h"

class Context;

struct RemoveNode {
    void operator()(irr::scene::ISceneNode* node) const {
        node->remove();
        node->drop();
    }
};

/// A node that leaves the scene with its owner.
template <class T>
using OwnedNode = std::unique_ptr<T, RemoveNode>;

/// Takes over a node just added, and hides it: all panels share the scene, and each draws its nodes itself.
template <class T>
OwnedNode<T> own(T* node) {
    node->grab();
    node->setVisible(false);
    return OwnedNode<T>(node);
}

/// Of a mesh such as "media/plane.b3d". It draws nothing when the file is missing.
OwnedNode<irr::scene::IMeshSceneNode> addModel(const Context& context, const char* path);

/// Draws it at once, hidden or not.
void renderNode(const Context& context, irr::scene::ISceneNode& node);

template <class Visit>
void forEachMaterial(irr::scene::ISceneNode& node, Visit visit) {
    for (irr::u32 i = 0; i < node.getMaterialCount(); ++i) visit(node.getMaterial(i));
}

/// Ambient, diffuse, emissive and specular.
void setAllColors(irr::video::SMaterial& material, irr::video::SColor color);
