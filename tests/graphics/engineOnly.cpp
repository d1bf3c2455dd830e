// Irrlicht's calls that this system corrects may stand in the engine layer only.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <string>

namespace {

// Copies the source character by character and jumps over comments. An unclosed block comment
// swallows the rest.
std::string withoutComments(const std::string& source) {
    std::string code;
    for (std::size_t i = 0; i < source.size();) {
        if (source.compare(i, 2, "//") == 0) {
            // Stops at the line break and not behind it, so the break is copied next and offence()
            // can still cut the code into lines.
            i = source.find('\n', i);
        } else if (source.compare(i, 2, "/*") == 0) {
            i = source.find("*/", i);
            if (i != std::string::npos) i += 2;
        } else {
            code += source[i++];
        }
        if (i == std::string::npos) break;
    }
    return code;
}

// The plain word finds candidates quickly, and the expression then judges only the line around
// each.
struct Rule {
    std::string word;  // found first, since a regular expression takes its time
    std::regex use;
};

// Most names are enough by themselves. removeTexture needs a driver in front, since
// engine::removeTexture() is allowed, and render needs a node and empty brackets, since other
// classes have a render() too.
const Rule calls[] = {
    {"createDevice", std::regex(R"(\bcreateDevice(Ex)?\b)")},
    {"beginScene", std::regex(R"(\bbeginScene\b)")},
    {"setViewPort", std::regex(R"(\bsetViewPort\b)")},
    {"setRenderTarget", std::regex(R"(\bsetRenderTarget\b)")},
    {"drawMeshBuffer", std::regex(R"(\bdrawMeshBuffer\b)")},
    {"addHighLevelShaderMaterial", std::regex(R"(\baddHighLevelShaderMaterial)")},
    {"createScreenShot", std::regex(R"(\bcreateScreenShot\b)")},
    {"removeTexture", std::regex(R"([dD]river\w*(\(\))?\s*(\.|->)\s*removeTexture\b)")},
    {"render", std::regex(R"([nN]ode\w*(\(\))?\s*(\.|->)\s*render\s*\(\s*\))")},
    {"OnRegisterSceneNode", std::regex(R"(\bOnRegisterSceneNode\b)")},
};
// Kept apart from the calls because it binds the engine layer as well.
const Rule include = {"#include", std::regex(R"(#include\s*<irr)")};

/// The first use that breaks a rule, or nothing.
std::string offence(const std::string& source, const Rule& rule) {
    const std::string code = withoutComments(source);
    // Goes through all places of the word, since a harmless one may come before an offending one.
    for (std::size_t at = code.find(rule.word); at != std::string::npos; at = code.find(rule.word, at + 1)) {
        // Without an earlier line break rfind() gives npos, and npos + 1 wraps to 0, the start of
        // the text. On the last line the count is too large instead, which substr() cuts to the
        // end.
        const std::size_t begin = code.rfind('\n', at) + 1;
        const std::string line = code.substr(begin, code.find('\n', at) - begin);
        if (std::regex_search(line, rule.use)) return line;
    }
    return {};
}

TEST(EngineOnly, FindsCallsButNotTheirLikes) {
    const auto any = [](const std::string& source) {
        for (const Rule& rule : calls)
            if (!offence(source, rule).empty()) return true;
        return !offence(source, include).empty();
    };
    for (const char* line :
         {"x;\n  driver->setViewPort(area);", "context.getVideoDriver()->removeTexture(t);",
          "node_->render();", "createDeviceEx(p)", "/* */ driver_.beginScene();",
          "#include <irrlicht/irrlicht.h>"})
        EXPECT_TRUE(any(line)) << line;
    // Near misses: commented code, another object's render(), the engine's own function and a
    // quoted include.
    for (const char* line : {"// driver->setViewPort(area);\n", "/* drawMeshBuffer\n beginScene",
                             "panel->render(area);", "engine::removeTexture(driver, t);",
                             "drawer.draw2DMeshBuffer(b);", "#include \"foundation/irrlicht.h\""})
        EXPECT_FALSE(any(line)) << line;
}

TEST(EngineOnly, HoldsInAllSources) {
    const std::filesystem::path sources = AURILON_SOURCE "/src";
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
        const std::string name = entry.path().lexically_relative(sources).string();
        if (!name.ends_with(".h") && !name.ends_with(".cpp")) continue;
        ++files;
        std::ifstream file(entry.path());
        const std::string source(std::istreambuf_iterator<char>(file), {});
        // The one header that may include Irrlicht itself; everything else has to go through it.
        if (name != "foundation/irrlicht.h") {
            EXPECT_EQ(offence(source, include), "") << name << " takes Irrlicht from elsewhere";
        }
        // Comes after the include check, so engine files skip only the rules for calls.
        if (name.starts_with("graphics/engine")) continue;
        for (const Rule& rule : calls)
            EXPECT_EQ(offence(source, rule), "") << name << " passes by the engine layer";
    }
    // A nearly empty directory would otherwise pass with nothing checked.
    EXPECT_GT(files, 5);
}

}  // namespace
