/*
 * Sends the transform and the texture layer at each draw and keeps no state between draws.
 */
#include "graphics/materials/VertexAndTextureColorCB.h"

#include "graphics/materials/flatVertexShader.h"
#include "graphics/materials/uniforms.h"

const char* const VertexAndTextureColorVS = FlatVertexShader;

// On the desktop gl_Color is what the vertex shader wrote to gl_FrontColor; ES has no such
// built-in, so the colour arrives in a varying.
const char* const VertexAndTextureColorFS = R"(
#ifdef GL_ES
precision mediump float;
varying vec4 vVertexColor;
#define COLOR vVertexColor
#else
#define COLOR gl_Color
#endif

uniform sampler2D uTextureUnit0;
varying vec2 vTextureCoord0;

void main() {
    gl_FragColor = COLOR * texture2D(uTextureUnit0, vTextureCoord0);
}
)";

void VertexAndTextureColorCB::OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32) {
    setUniform(*services, "uWVPMatrix", worldViewProjection(*services->getVideoDriver()));
    setTextureUnit(*services, "uTextureUnit0", 0);
}
