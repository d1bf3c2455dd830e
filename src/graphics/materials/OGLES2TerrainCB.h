#pragma once

#include "graphics/materials/TerrainShaderCallback.h"

/// Feeds the shader of the 3D view's terrain. Its world is in metres, with Y up; texture layer 0 holds the
/// colours from low to high, layer 1 the pattern of the ground.
class OGLES2TerrainCB : public TerrainShaderCallback {
public:
    OGLES2TerrainCB() : TerrainShaderCallback(1) {}

    void OnSetMaterial(const irr::video::SMaterial& material) override;
    void OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32 userData) override;

private:
    float thickness_ = 1;
};

/// GLSL for OpenGL and OpenGL ES 2.
extern const char* const OGLES2TerrainVS;
extern const char* const OGLES2Terrain;
