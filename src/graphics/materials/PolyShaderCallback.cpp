/*
 * Fades outlines towards both edges by the second texture coordinate, which therefore has to run
 * from 0 to 1 across the width. OnSetMaterial stores the fading part, and OnSetConstants then
 * sends it.
 */
#include "graphics/materials/PolyShaderCallback.h"

#include <algorithm>

#include "graphics/materials/flatVertexShader.h"
#include "graphics/materials/uniforms.h"

using namespace irr;

const char* const PolyShaderCallback::VertexShader = FlatVertexShader;

// With a uAADelta of 0.25, a pixel at 0.125 keeps half its alpha and one at 0.5 keeps all of it.
// At a delta of 1 the two steps cancel out and nothing shows.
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
    setUniform(*services, "uWVPMatrix", worldViewProjection(*services->getVideoDriver()));
    setTextureUnit(*services, "uTextureUnit0", 0);
    setUniform(*services, "uAADelta", std::max(aaWidth_, 0.0001f));  // smoothstep needs two different edges
}
