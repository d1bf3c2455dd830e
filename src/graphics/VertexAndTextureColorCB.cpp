/*
 * Draws textured triangles tinted by their vertex colours, with one matrix and one texture unit as
 * the only constants.
 */
#include "graphics/VertexAndTextureColorCB.h"

#include "graphics/uniforms.h"

// ES gets the colour as SColor bytes, blue first, hence bgra. Elsewhere the back colour is set as
// well, so that it is defined for faces seen from behind under two-sided colouring.
const char* const VertexAndTextureColorVS = R"(
#ifdef GL_ES
attribute vec3 inVertexPosition;
attribute vec4 inVertexColor;
attribute vec2 inTexCoord0;
varying vec4 vVertexColor;
#endif

uniform mat4 uWVPMatrix;
varying vec2 vTextureCoord0;

void main() {
#ifdef GL_ES
    gl_Position = uWVPMatrix * vec4(inVertexPosition, 1.0);
    vTextureCoord0 = inTexCoord0;
    vVertexColor = clamp(inVertexColor.bgra, 0.0, 1.0);
#else
    gl_Position = uWVPMatrix * gl_Vertex;
    vTextureCoord0 = (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy;  // turns render targets upright
    gl_FrontColor = gl_BackColor = gl_Color;
#endif
}
)";

// Multiplies all four channels, so white vertices leave the texture as it is and the vertex alpha
// fades it.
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

// The names have to match the uniforms in both shader sources.
void VertexAndTextureColorCB::OnSetConstants(irr::video::IMaterialRendererServices* services, irr::s32) {
    setUniform(*services, "uWVPMatrix", worldViewProjection(*services->getVideoDriver()));
    setTextureUnit(*services, "uTextureUnit0", 0);
}
