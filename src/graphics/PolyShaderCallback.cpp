/*
 * Supplies the shaders and constants for coloured shapes, with or without a texture, whose edges
 * fade out along the second texture coordinate. The driver's matrices place the vertices, and the
 * fade width goes to the pixel shader with each set of constants.
 */
#include "graphics/PolyShaderCallback.h"

#include <algorithm>

using namespace irr;

// The texture matrix turns render targets upright.
const char* const PolyShaderCallback::VertexShader = R"(
#ifdef GL_ES
attribute vec3 inVertexPosition;
attribute vec4 inVertexColor;
attribute vec2 inTexCoord0;
varying vec4 vVertexColor;
#define VERTEX inVertexPosition
#define COLOR_IN inVertexColor.bgra
#define COLOR_OUT vVertexColor
#define TEXCOORD inTexCoord0
#else
#define VERTEX gl_Vertex.xyz
#define COLOR_IN gl_Color
#define COLOR_OUT gl_FrontColor
#define TEXCOORD (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy
#endif

uniform mat4 uWVPMatrix;
varying vec2 vTextureCoord0;

void main() {
    COLOR_OUT = COLOR_IN;
    vTextureCoord0 = TEXCOORD;
    gl_Position = uWVPMatrix * vec4(VERTEX,1.0);
}
)";

// The alpha factor rises from 0 to 1 next to v = 0 and falls back to 0 before v = 1. With uAADelta
// = 0.1, v = 0.05 gives 0.5, v = 0.5 gives 1 and v = 0.95 gives 0.5 again. Shapes without a
// texture need these coordinates, too.
const char* const PolyShaderCallback::PixelShader = R"(
#ifdef GL_ES
precision mediump float;
varying vec4 vVertexColor;
#define COLOR_IN vVertexColor
#else
#define COLOR_IN gl_Color
#endif

uniform float uAADelta;
uniform sampler2D uTextureUnit0;
varying vec2 vTextureCoord0;

void main() {
#ifdef NO_TEXTURE
    vec4 color = COLOR_IN;
#else
    vec4 color = COLOR_IN * texture2D(uTextureUnit0, vTextureCoord0);
#endif
    color.a *= smoothstep(0.0,uAADelta,vTextureCoord0.y)-smoothstep(1.0-uAADelta,1.0,vTextureCoord0.y);
    gl_FragColor = color;
}
)";

void PolyShaderCallback::OnSetConstants(video::IMaterialRendererServices* services, s32) {
    video::IVideoDriver& driver = *services->getVideoDriver();
    // Multiplied in this order, the world matrix acts on a vertex first and the projection last.
    core::matrix4 transform = driver.getTransform(video::ETS_PROJECTION);
    transform *= driver.getTransform(video::ETS_VIEW);
    transform *= driver.getTransform(video::ETS_WORLD);
    services->setVertexShaderConstant("uWVPMatrix", transform.pointer(), 16);

    const s32 layer = 0;
    services->setPixelShaderConstant("uTextureUnit0", &layer, 1);

    // A width of 0 thus leaves a fade too narrow to see instead of an undefined result.
    const float fade = std::max(aaWidth_, 0.0001f);  // smoothstep needs two different edges
    services->setPixelShaderConstant("uAADelta", &fade, 1);
}
