#pragma once

#include "foundation/irrlicht.h"

/// Shaders for texts whose page holds distances to the outline (0 far outside, 1 deep inside), and what they
/// are told about the text drawn next.
class SDFFCallback : public irr::video::IShaderConstantSetCallBack {
public:
    struct Parameters {
        irr::f32 smoothing = 0;   // half of what the edge takes to fade, as a distance
        irr::f32 fatness = 0.5f;  // the distance at which the edge lies
        irr::f32 borderSize =
            0;  // distance from the edge to where the text's own colour begins; 0: no border
        irr::video::SColor borderColor;
    };
    Parameters parameters;

    void OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32 userData) override;
};

/// GLSL for OpenGL and OpenGL ES 2.
extern const char* const OGLFontVS;
extern const char* const OGLFontFS;
