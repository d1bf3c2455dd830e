#pragma once

#include "foundation/irrlicht.h"

/// Feeds the shader that multiplies texture and vertex colour in all four channels.
class VertexAndTextureColorCB : public irr::video::IShaderConstantSetCallBack {
public:
    void OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32 userData) override;
};

/// GLSL for OpenGL and OpenGL ES 2.
extern const char* const VertexAndTextureColorVS;
extern const char* const VertexAndTextureColorFS;
