#pragma once

#include <string>

#include "graphics/materials/TerrainShaderCallback.h"

/// Feeds the shaders of the 2D map's terrain. Each texel of layer 0 holds a height of (green * 256 + blue) -
/// 12000 m and the ground's normal: X in alpha, Z in red, both from -1 to 1. Layer 1 holds the colours from
/// low to high.
class OGLTerrain2DCB : public TerrainShaderCallback {
public:
    OGLTerrain2DCB() : TerrainShaderCallback(255) {}

    /// Opacity of the terrain, and of its warning colours.
    void setAlpha(float normalAlpha, float warningAlpha);
    /// Brightness of slopes that no light reaches, from 0 to 1.
    void setAmbientLight(float ambient, float ambientUnderWarnings);
    void setWaterColor(irr::video::SColor color) { waterColor_ = color; }
    /// The darkest that terrain gets.
    void setMinColor(irr::video::SColor color) { minColor_ = color; }

    void OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32 userData) override;

private:
    float normalAlpha_ = 1;
    float warningAlpha_ = 1;
    float ambient_ = 0.5f;
    float ambientUnderWarnings_ = 0.5f;
    irr::video::SColor waterColor_{255, 0, 50, 108};
    irr::video::SColor minColor_{255, 0, 0, 0};
};

/// GLSL for OpenGL.
extern const char* const OGLSimpleVS;

// GLSL for OpenGL and OpenGL ES 2.

extern const std::string GLSLTerrain2D;
/// Shades and warns only, for drawing over a chart.
extern const std::string GLSLTerrain2DForRaster;
