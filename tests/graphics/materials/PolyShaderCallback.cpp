/*
 * Compiles the vertex shader and the pixel shader, the latter also with NO_TEXTURE defined ahead
 * of its source.
 */
#include "graphics/materials/PolyShaderCallback.h"

#include "support/glsl.h"

TEST(PolyShaderCallback, ShadersCompile) {
    const std::string pixel = PolyShaderCallback::PixelShader;
    EXPECT_TRUE(compilesEverywhere("vert", PolyShaderCallback::VertexShader));
    EXPECT_TRUE(compilesEverywhere("frag", pixel));
    EXPECT_TRUE(compilesEverywhere("frag", "#define NO_TEXTURE\n" + pixel));
}
