#pragma once

/// For shaders of flat things, which need no more than place, colour and texture. GLSL for OpenGL and OpenGL
/// ES 2.
inline constexpr char FlatVertexShader[] = R"(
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
    vVertexColor = inVertexColor.bgra;
#else
    gl_Position = uWVPMatrix * gl_Vertex;
    vTextureCoord0 = (gl_TextureMatrix[0] * gl_MultiTexCoord0).xy;  // turns render targets upright
    gl_FrontColor = gl_Color;
#endif
}
)";
