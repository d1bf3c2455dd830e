#pragma once

#include "foundation/irrlicht.h"

/// Feeds the shaders that soften the edges of outlines. The part of the width over which an edge fades
/// travels in the material's shininess.
class PolyShaderCallback : public irr::video::IShaderConstantSetCallBack {
public:
    void OnSetMaterial(const irr::video::SMaterial& material) override { aaWidth_ = material.Shininess; }
    void OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32 userData) override;

    /// GLSL for OpenGL and OpenGL ES 2. With NO_TEXTURE defined the pixel shader takes the vertex colour
    /// alone.
    static const char* const VertexShader;
    static const char* const PixelShader;

private:
    float aaWidth_ = 0;
};
