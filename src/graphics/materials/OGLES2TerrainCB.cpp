/*
 * Colours and lights the 3D terrain. The vertex shader hands on direction to the camera, normal
 * and height in world space, and the pixel shader turns them into colour by height, grid lines,
 * ground pattern, light and warning tint. Irrlicht calls OnSetMaterial before OnSetConstants, so
 * the material's thickness travels through thickness_ to the shader. Height limits, altitude and
 * light come from the base class.
 */
#include "graphics/materials/OGLES2TerrainCB.h"

#include "graphics/materials/uniforms.h"

using namespace irr;

// The macros let one main() serve both the named attributes of ES and the built-in ones of desktop
// OpenGL. The normal gets a fourth component of 0, so the world matrix turns it but doesn't move
// it.
const char* const OGLES2TerrainVS = R"(
#ifdef GL_ES
attribute vec3 inVertexPosition;
attribute vec3 inVertexNormal;
attribute vec2 inTexCoord0;
#define POSITION vec4(inVertexPosition, 1.0)
#define NORMAL inVertexNormal
#define TEXCOORD inTexCoord0
#else
#define POSITION gl_Vertex
#define NORMAL gl_Normal
#define TEXCOORD (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy
#endif

uniform mat4 uWVPMatrix;
uniform mat4 uWMatrix;
uniform vec3 camPos;
uniform float uThickness;

varying vec3 vToCamera;
varying vec3 vNormal;
varying float vElevation;
varying vec2 vTextureCoord0;

void main() {
    vec3 world = (uWMatrix * POSITION).xyz;
    vToCamera = normalize(camPos - world);
    vNormal = normalize((uWMatrix * vec4(NORMAL, 0.0)).xyz);
    vElevation = world.y;
    vTextureCoord0 = TEXCOORD;
    gl_Position = uWVPMatrix * POSITION;
    gl_PointSize = uThickness;
}
)";

// Warnings begin at a clearance of 183 m in yellow and reach pure red at 30 m. With the aircraft
// at 1000 m over ground at 900 m, the warning's green is (100 - 30) / 153 = 0.46, and the mix is
// clamped to 0.2, so a fifth of the height colour still shows. Diffuse light is the sum of one
// light at the camera and one along lightDir, so slopes facing the viewer stay visible when
// lightDir is zero.
const char* const OGLES2Terrain = R"(
#ifdef GL_ES
precision mediump float;
#endif

uniform sampler2D uTextureUnit0;
uniform sampler2D uTextureUnit1;
uniform float uMinH;
uniform float uMaxH;
uniform float uAltitude;
uniform vec3 lightDir;

varying vec3 vToCamera;
varying vec3 vNormal;
varying float vElevation;
varying vec2 vTextureCoord0;

vec3 colorByHeight() {
    float progress = clamp((vElevation - uMinH) / (uMaxH - uMinH), 0.0, 1.0);
    vec3 color = abs(vElevation) < 0.5 ? vec3(0.0, 0.19608, 0.42353)  // water
                                       : texture2D(uTextureUnit0, vec2(progress, 0.5)).rgb;
    float clearance = uAltitude - vElevation;
    if (clearance < 183.0) {
        vec3 warning = vec3(1.0, max(clearance - 30.0, 0.0) / 153.0, 0.0);
        color = mix(warning, color, clamp((clearance - 133.0) / 50.0, 0.2, 1.0));
    }
    return color;
}

// Thin dark lines, half way between whole numbers.
float grid(float x) {
    return 1.0 - pow(min(2.0 * x, 2.0 - 2.0 * x), 32.0);
}

void main() {
    vec2 cell = fract(vTextureCoord0 * 100.0);
    float lines = 0.775 + 0.225 * grid(cell.x) * grid(cell.y);
    vec3 detail = 0.775 + 0.225 * texture2D(uTextureUnit1, 4.0 * cell).rgb;

    float diffuse = max(dot(vToCamera, vNormal), 0.0) + max(dot(-lightDir, vNormal), 0.0);
    float brightness = 0.325 + (1.0 - 0.325) * 1.75 * 0.5 * diffuse;

    vec3 reflected = reflect(lightDir, vNormal);
    reflected /= max(length(reflected), 0.001);  // there may be no light
    float specular = 0.1 * pow(max(dot(reflected, vToCamera), 0.0), 2.0);
    vec3 sunshine = vec3(247.0, 246.0, 166.0) / 255.0;

    vec3 color = lines * brightness * colorByHeight() * detail + specular * sunshine;
    gl_FragColor = vec4(smoothstep(0.0, 1.0, color), 1.0);
}
)";

void OGLES2TerrainCB::OnSetMaterial(const video::SMaterial& material) {
    // Keeps the point size that the vertex shader writes above zero.
    thickness_ = material.Thickness > 0 ? material.Thickness : 1;
}

void OGLES2TerrainCB::OnSetConstants(video::IMaterialRendererServices* services, s32) {
    const video::IVideoDriver& driver = *services->getVideoDriver();
    core::matrix4 camera;  // stays at the origin for a view that can't be inverted
    // The inverse of the view matrix leads from camera to world space, so its translation is the
    // camera's place in the world, where the shader measures directions and heights.
    driver.getTransform(video::ETS_VIEW).getInverse(camera);

    setTerrainUniforms(*services);
    setUniform(*services, "uWMatrix", driver.getTransform(video::ETS_WORLD));
    setUniform(*services, "camPos", camera.getTranslation());
    setUniform(*services, "uThickness", thickness_);
}
