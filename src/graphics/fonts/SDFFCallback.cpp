/*
 * Draws letters with a smooth edge and an optional border from distances in the page's alpha
 * channel. OnSetConstants() copies `parameters` to the fragment shader's uniforms, so they have to
 * be set before the text is drawn.
 */
#include "graphics/fonts/SDFFCallback.h"

#include "graphics/materials/flatVertexShader.h"
#include "graphics/materials/uniforms.h"

using namespace irr;

const char* const OGLFontVS = FlatVertexShader;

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
    setUniform(*services, "uWVPMatrix", worldViewProjection(*services->getVideoDriver()));
    setTextureUnit(*services, "uTextureUnit0", 0);
    setUniform(*services, "uSmoothing", parameters.smoothing);
    setUniform(*services, "uFatness", parameters.fatness);
    // Below every distance there is, so that nothing of the text takes the border's colour.
    setUniform(*services, "uBorderSize", parameters.borderSize == 0 ? -1 : parameters.borderSize);
    // The border colour's own alpha is dropped; the text's colour sets the opacity of both.
    const video::SColorf colour(parameters.borderColor);
    setUniform(*services, "uBorderColor", core::vector3df(colour.r, colour.g, colour.b));
}
