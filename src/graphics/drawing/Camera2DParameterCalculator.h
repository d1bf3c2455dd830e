#pragma once

#include <optional>

#include "foundation/irrlicht.h"

/// The screen as the 2D camera sees it on its far plane.
struct CameraScreenParameters {
    irr::core::vector3df upperLeft;
    irr::core::vector3df xSpan;  // from the upper left corner along the screen's width
    irr::core::vector3df ySpan;  // and down its height
};

/// The fixed perspective camera behind all 2D drawing, which so can use every material of the 3D view.
/// Vertices are pixels of the viewport (y down) with z = 1: the world matrices keep their offset in the
/// row that z picks up.
class Camera2DParameterCalculator {
public:
    explicit Camera2DParameterCalculator(float aspectRatio = 16.0f / 9.0f, float nearValue = 1.0f,
                                         float farValue = 1000.0f, float aspectTolerance = 0.0001f);

    /// Width / height of the viewport. True when the camera changed; values that are no ratio are ignored.
    bool setAspectRatio(float aspectRatio);

    const CameraScreenParameters& getCameraScreenParameters() const { return screen_; }

    /// Depth of the plane that carries the 2D content.
    float getRecommendedInverseProjectionDistance() const { return nearValue_ + 1.0f; }

    /// Gives the driver this camera and `world`, or without one the matrix that takes pixels of the current
    /// viewport. Leaves a driver alone that has the latter already, unless forced to.
    void set2DTransforms(irr::IrrlichtDevice& device, const irr::core::matrix4* world, bool force);

    /// Gives the driver back the scene's active camera. Due before anything else draws in 3D.
    void reset2DTransforms(irr::IrrlichtDevice& device);

    /// Forgets what the driver of an earlier device had.
    static void initStaticVars() { pixelTransforms_.reset(); }

private:
    void recalculate();

    CameraScreenParameters screen_;
    irr::core::matrix4 projection_;
    float aspectRatio_;  // the last one given, not always that of projection_
    const float nearValue_;
    const float farValue_;
    const float aspectTolerance_;

    /// Size of the viewport whose pixel transforms the driver holds now, whichever camera set them.
    static inline std::optional<irr::core::dimension2du> pixelTransforms_;
};

/// Takes pixels of a viewport of `screenSize` to the places on the plane at `distance` that project to them.
irr::core::matrix4 create2DInverseProjection(const CameraScreenParameters& parameters,
                                             const irr::core::dimension2du& screenSize, float distance);

/// The same for a shape that is first scaled and turned about `origin`, which lands at `position`.
/// Radians; a positive angle turns it counter-clockwise on the screen.
irr::core::matrix4 createOptimized2DTransform(const irr::core::vector2df& position,
                                              const irr::core::vector2df& scale, float angle,
                                              const irr::core::vector2df& origin,
                                              const CameraScreenParameters& parameters,
                                              const irr::core::dimension2du& screenSize, float distance);
