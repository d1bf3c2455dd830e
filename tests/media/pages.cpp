// The help pages as the program finds them.

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <sstream>

#include "foundation/Counted.h"
#include "foundation/text/strings.h"
#include "gui/hypertext/Document.h"
#include "support/TestWindow.h"

namespace {

// The literal after the macro is joined to it by the compiler, so the path ends in a slash.
const std::string folder = AURILON_HOME "/media/doc/";

class HelpPages : public testing::Test {
protected:
    /// Page files that the page links to. Fails when the page is broken or lacks a picture.
    std::set<std::string> readLinks(const std::string& file) {
        Document page(window.device);
        page.gotoFile(file, folder.c_str());
        std::ostringstream elements;
        page.print(elements);
        // A failed check here doesn't stop the method; the links of a broken page are still
        // followed.
        EXPECT_TRUE(elements.str().starts_with("Divide: Row?:1\n")) << file << " is broken";

        std::set<std::string> links;
        for (const std::string& line : parseSeparatedString(elements.str(), '\n')) {
            // Leading dashes show the depth of an element. On a line of nothing but dashes the
            // search gives npos, and the cap at the line's size keeps substr from throwing.
            std::istringstream words(line.substr(std::min(line.find_first_not_of('-'), line.size())));
            std::string kind, name;
            // The rest of the line is the name, so names with spaces stay whole: "--Link: a b.hti"
            // gives "Link:" and "a b.hti".
            std::getline(words >> kind >> std::ws, name);
            if (kind == "Link:") links.insert(name);
            if (kind == "Figure:") {
                name.resize(name.find(" hspace:"));
                EXPECT_TRUE(Counted<irr::video::IImage>(window.driver.createImageFromFile(name.c_str())))
                    << file << ": " << name;
            }
            EXPECT_NE(kind, "Style:") << file << ": texts take the colors of the skin";
        }
        return links;
    }

    TestWindow window;
};

}  // namespace

TEST_F(HelpPages, CanAllBeReachedFromTheStartPage) {
    std::set<std::string> read, found{"index.hti"};
    // Each round walks a copy, because merging new links changes the found set. A page is read
    // once, when its insertion succeeds, so pages that link to each other don't loop. The sets are
    // equal again when a round meets no new name.
    while (read != found)
        for (const std::string& file : std::set(found))
            if (read.insert(file).second) found.merge(readLinks(file));

    std::set<std::string> installed;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".hti") installed.insert(entry.path().filename());
    // Equality works both ways: an installed page that no link reaches fails, and so does a link
    // to a file that isn't in the folder.
    EXPECT_EQ(read, installed);
}
