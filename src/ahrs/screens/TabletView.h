#pragma once

#include "foundation/math/Matrix3x3.h"

class Context;

/// A model of the device in front of a picture of a cockpit. Leaves the scene and its camera alone.
class TabletView {
public:
    explicit TabletView(Context& context);

    void render(const irr::core::recti& place, const Matrix3x3& rotation) const;

private:
    Context& context_;
    // Null when their files are missing.
    irr::video::ITexture* const cockpit_;
    const irr::scene::IMesh* const tablet_;
};
