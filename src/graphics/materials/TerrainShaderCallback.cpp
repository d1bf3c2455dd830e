/*
 * Holds the settings that the terrain shaders share, converted from metres to the shader's unit,
 * and sends them at each draw. Heights need setHeightLimits before the first draw: until then both
 * limits are 0, and the shaders divide by their difference.
 */
#include "graphics/materials/TerrainShaderCallback.h"

#include <cmath>

#include "graphics/materials/uniforms.h"

void correctHeightLimitsForTerrainGradient(float& lowest, float& middle, float& highest) {
    constexpr float narrowest = 1000;
    // Equal heights would make the factor below divide by zero. Three times 500 becomes 500, 501
    // and 1500.
    if (std::abs(lowest - middle) < 0.1f && std::abs(highest - middle) < 0.1f) {
        middle = lowest + 1;
        highest = lowest + narrowest;
    } else if (highest - lowest < narrowest) {
        // Stretches around the centre of the lower part: 100, 150 and 300 have their centre at 125
        // and a factor of 5, which gives 0 and 1000.
        const float centre = (lowest + middle) / 2;
        const float factor = narrowest / (highest - lowest);
        lowest = centre - (centre - lowest) * factor;
        highest = centre + (highest - centre) * factor;
    }
}

void TerrainShaderCallback::setHeightLimits(float lowest, float middle, float highest, float altitude) {
    // Has to come before the division, as it counts in metres.
    correctHeightLimitsForTerrainGradient(lowest, middle, highest);
    lowest_ = lowest / unit_;
    highest_ = highest / unit_;
    altitude_ = altitude / unit_;
}

void TerrainShaderCallback::setTerrainUniforms(irr::video::IMaterialRendererServices& shader) const {
    // Makes every clearance too large for a warning, so the shaders need no switch.
    constexpr float aboveEverything = 100000;
    setUniform(shader, "uWVPMatrix", worldViewProjection(*shader.getVideoDriver()));
    setTextureUnit(shader, "uTextureUnit0", 0);
    setTextureUnit(shader, "uTextureUnit1", 1);
    setUniform(shader, "uMinH", lowest_);
    setUniform(shader, "uMaxH", highest_);
    setUniform(shader, "uAltitude", warningColorsEnabled_ ? altitude_ : aboveEverything);
    setUniform(shader, "lightDir", lightDirection_);
}
