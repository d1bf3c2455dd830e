#pragma once

#include "foundation/irrlicht.h"

/// Widens heights that lie close together to a range of 1000 m, so that hills don't look like mountains.
void correctHeightLimitsForTerrainGradient(float& lowest, float& middle, float& highest);

/// What the terrain's shaders have in common: colours by height, hill shading, and a tint from yellow to red
/// where the ground comes close to the aircraft's altitude.
class TerrainShaderCallback : public irr::video::IShaderConstantSetCallBack {
public:
    /// All in metres. The colours run from the lowest to the highest.
    void setHeightLimits(float lowest, float middle, float highest, float altitude);

    /// From the light to the ground, of any length; (0, 0, 0) is darkness.
    void setLightDirection(irr::core::vector3df direction) { lightDirection_ = direction.normalize(); }

    void setWarningColorsEnabled(bool enabled) { warningColorsEnabled_ = enabled; }

protected:
    /// The shader's unit of height, in metres.
    explicit TerrainShaderCallback(float unit) : unit_(unit) {}

    void setTerrainUniforms(irr::video::IMaterialRendererServices& shader) const;

private:
    const float unit_;
    float lowest_ = 0;
    float highest_ = 0;
    float altitude_ = 0;
    irr::core::vector3df lightDirection_{0.57735f, -0.57735f, -0.57735f};
    bool warningColorsEnabled_ = true;
};
