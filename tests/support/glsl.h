#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <string>

/// Whether a shader compiles for OpenGL and for OpenGL ES 2, of which the computer at hand runs only one.
/// `stage` is "vert" or "frag".
inline testing::AssertionResult compilesEverywhere(const std::string& stage, const std::string& shader) {
    for (const char* version : {"120", "100"}) {
        FILE* validator = popen(("glslangValidator --stdin -S " + stage).c_str(), "w");
        std::fputs(("#version " + std::string(version) + "\n" + shader).c_str(), validator);
        if (pclose(validator) != 0)
            return testing::AssertionFailure() << stage << " shader, GLSL " << version;
    }
    return testing::AssertionSuccess();
}
