/*
 * Shades the 2D terrain from a texture that packs height and normal into each texel. Both pixel
 * shaders begin with the same decoding code, then either colour the ground in full or only lay
 * light and warnings over a chart. One callback class feeds both: the setters store values, and
 * OnSetConstants sends them all with each draw, whether or not the shader at hand declares them.
 */
#include "graphics/materials/OGLTerrain2DCB.h"

#include "graphics/materials/uniforms.h"

using namespace irr;

// The texture matrix is applied by hand, since a vertex shader replaces the fixed pipeline that
// would do it.
const char* const OGLSimpleVS = R"(
uniform mat4 uWVPMatrix;
varying vec2 vTextureCoord0;

void main() {
    gl_Position = uWVPMatrix * gl_Vertex;
    vTextureCoord0 = (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy;
}
)";

// A channel of 1.0 is the byte 255, so heights are in units of 255 m.
static const std::string terrainTexel = R"(
#ifdef GL_ES
precision highp float;
#endif

uniform sampler2D uTextureUnit0;
uniform float uAltitude;
uniform vec3 lightDir;
varying vec2 vTextureCoord0;

float elevation(vec4 texel) {
    return texel.g * 256.0 + texel.b - 47.059;
}

vec3 normal(vec4 texel) {
    float x = 2.0 * (texel.a - 0.5);
    float z = 2.0 * (texel.r - 0.5);
    return normalize(vec3(x, sqrt(max(1.0 - x * x - z * z, 0.0)), z));
}

const float warningClearance = 0.71765;

vec3 warningColor(float clearance) {
    return vec3(1.0, max(clearance - 0.11765, 0.0) / 0.6, 0.0);
}
)";

// terrainTexel must stay above this string and the next, as globals of one file are initialised in
// order. Sea level is 46 * 256 + 224 - 12000 = 0, hence the two bytes in the ES test for water;
// the other test allows 0.002 * 255, about half a metre. Water returns early and so gets neither
// shading nor warnings. The clearances are those of the 3D shader divided by 255: 0.71765 is 183
// m, 0.11765 is 30 m. Ordinary ground is lifted to at least darkest, while warnings start from
// black.
const std::string GLSLTerrain2D = terrainTexel + R"(
uniform sampler2D uTextureUnit1;
uniform float uMinH;
uniform float uMaxH;
uniform float normalAlpha;
uniform float warnAlpha;
uniform float uAmbient;
uniform float uAmbientWarnings;
uniform vec3 uWaterColor;
uniform vec3 uMinColor;

bool isWater(vec4 texel) {
#ifdef GL_ES
    return abs(texel.g * 255.0 - 46.0) < 0.5 && abs(texel.b * 255.0 - 224.0) < 0.5;
#else
    return abs(elevation(texel)) < 0.002;
#endif
}

void main() {
    vec4 texel = texture2D(uTextureUnit0, vTextureCoord0);
    if (isWater(texel)) {
        gl_FragColor = vec4(uWaterColor, normalAlpha);
        return;
    }
    float height = elevation(texel);
    float progress = (height - uMinH) / (uMaxH - uMinH);
    vec4 color = vec4(texture2D(uTextureUnit1, vec2(progress, 0.5)).rgb, normalAlpha);
    float diffuse = max(dot(-lightDir, normal(texel)), 0.0);
    float brightness = uAmbient + (1.0 - uAmbient) * diffuse;
    vec3 darkest = (0.8 + 0.2 * brightness) * uMinColor;

    float clearance = max(uAltitude - height, 0.0);
    if (clearance < warningClearance) {
        vec4 warning = vec4(warningColor(clearance), warnAlpha);
        color = mix(warning, color, clamp((clearance - 0.52157) / 0.19608, 0.2, 1.0));
        brightness = uAmbientWarnings + (1.0 - uAmbientWarnings) * diffuse;
        darkest = vec3(0.0);
    }

    color.rgb = smoothstep(0.0, 1.0, color.rgb * brightness) * brightness;
    gl_FragColor = vec4(darkest + (1.0 - darkest) * color.rgb, color.a);
}
)";

// Without warnings, brightness and alpha are the same number, so slopes turned from the light
// leave the chart as it is. Flattening the light does the same for level ground: its normal is (0,
// 1, 0), which gives 0 with a horizontal direction. This shader declares no opacity, ambient or
// colour uniforms, so those setters don't change it.
const std::string GLSLTerrain2DForRaster = terrainTexel + R"(
void main() {
    vec4 texel = texture2D(uTextureUnit0, vTextureCoord0);
    vec3 flatLight = vec3(lightDir.x, 0.0, lightDir.z);
    flatLight /= max(length(flatLight), 0.001);  // the light may come straight from above
    gl_FragColor = vec4(max(dot(-flatLight, normal(texel)), 0.0));

    float clearance = max(uAltitude - elevation(texel), 0.0);
    if (clearance < warningClearance) {
        vec3 color = max(dot(-lightDir, normal(texel)), 0.0) * warningColor(clearance);
        gl_FragColor = vec4(smoothstep(0.0, 1.0, color), 0.5);
    }
}
)";

void OGLTerrain2DCB::setAlpha(float normalAlpha, float warningAlpha) {
    normalAlpha_ = normalAlpha;
    warningAlpha_ = warningAlpha;
}

void OGLTerrain2DCB::setAmbientLight(float ambient, float ambientUnderWarnings) {
    ambient_ = ambient;
    ambientUnderWarnings_ = ambientUnderWarnings;
}

// Brings channels from 0 to 255 into the shader's 0 to 1. The colour's alpha is dropped; opacity
// comes from setAlpha.
static core::vector3df rgb(video::SColor color) {
    return core::vector3df(color.getRed(), color.getGreen(), color.getBlue()) / 255;
}

void OGLTerrain2DCB::OnSetConstants(video::IMaterialRendererServices* services, s32) {
    setTerrainUniforms(*services);
    setUniform(*services, "normalAlpha", normalAlpha_);
    setUniform(*services, "warnAlpha", warningAlpha_);
    setUniform(*services, "uAmbient", ambient_);
    setUniform(*services, "uAmbientWarnings", ambientUnderWarnings_);
    setUniform(*services, "uWaterColor", rgb(waterColor_));
    setUniform(*services, "uMinColor", rgb(minColor_));
}
