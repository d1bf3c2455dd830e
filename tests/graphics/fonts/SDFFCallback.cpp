/*
 * Checks that the font's vertex and fragment shaders compile on all targets of
 * compilesEverywhere().
 */
#include "graphics/fonts/SDFFCallback.h"

#include "support/glsl.h"

TEST(SDFFCallback, ShadersCompileEverywhere) {
    EXPECT_TRUE(compilesEverywhere("vert", OGLFontVS));
    EXPECT_TRUE(compilesEverywhere("frag", OGLFontFS));
}
