/*
 * Draws text from a texture whose alpha channel holds distances to the outline of the letters. The
 * shaders turn the distance into coverage and into a choice between border and text colour, and
 * the callback passes them the matrices and the current parameters.
 */
#include "graphics/SDFFCallback.h"

using namespace irr;

// In the ES branch the colour arrives as the bytes of an SColor, blue first, and bgra puts them in
// order. The other branch gets it from the fixed-function attributes.
const char* const OGLFontVS = R"(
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
    vTextureCoord0 = inTexCoord0;
    vVertexColor = inVertexColor.bgra;
    gl_Position = uWVPMatrix * vec4(inVertexPosition, 1.0);
#else
    vTextureCoord0 = (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy;
    gl_FrontColor = gl_Color;
    gl_Position = uWVPMatrix * gl_Vertex;
#endif
}
)";

// Distances grow towards the inside of a letter. With fatness 0.5, smoothing 0.1 and border 0.2, a
// distance of 0.4 is transparent, 0.5 half covered and 0.6 fully covered in the border's colour;
// from 0.8 on the text's colour has replaced it. The vertex alpha fades both alike.
const char* const OGLFontFS = R"(
#ifdef GL_ES
precision mediump float;
varying vec4 vVertexColor;
#define COLOR vVertexColor
#else
#define COLOR gl_Color
#endif

uniform sampler2D uTextureUnit0;
uniform float uSmoothing;
uniform float uFatness;
uniform float uBorderSize;
uniform vec3 uBorderColor;
varying vec2 vTextureCoord0;

void main() {
    float distance = texture2D(uTextureUnit0, vTextureCoord0).a;
    float alpha = smoothstep(uFatness - uSmoothing, uFatness + uSmoothing, distance);
    float border = uFatness + uBorderSize;
    float inside = smoothstep(border - uSmoothing, border + uSmoothing, distance);
    gl_FragColor = vec4(mix(uBorderColor, COLOR.rgb, inside), alpha * COLOR.a);
}
)";

void SDFFCallback::OnSetConstants(video::IMaterialRendererServices* services, s32) {
    const video::IVideoDriver& driver = *services->getVideoDriver();
    core::matrix4 transform = driver.getTransform(video::ETS_PROJECTION);
    transform *= driver.getTransform(video::ETS_VIEW);
    transform *= driver.getTransform(video::ETS_WORLD);
    services->setVertexShaderConstant("uWVPMatrix", transform.pointer(), 16);

    const s32 layer = 0;
    services->setPixelShaderConstant("uTextureUnit0", &layer, 1);
    services->setPixelShaderConstant("uSmoothing", &parameters.smoothing, 1);
    services->setPixelShaderConstant("uFatness", &parameters.fatness, 1);

    // Below every distance there is, so that nothing of the text takes the border's colour.
    const f32 borderSize = parameters.borderSize == 0 ? -1 : parameters.borderSize;
    // For a size of 0, with fatness 0.5 and smoothing 0.1, the change of colour ends at -0.4,
    // under the lowest distance of 0, so the text's colour is used throughout.
    services->setPixelShaderConstant("uBorderSize", &borderSize, 1);
    const video::SColorf colour(parameters.borderColor);
    // Scaled from 0..255 to 0..1. The border's own alpha is not passed on.
    const f32 rgb[] = {colour.r, colour.g, colour.b};
    services->setPixelShaderConstant("uBorderColor", rgb, 3);
}
