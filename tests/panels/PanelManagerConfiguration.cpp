/*
 * Checks which sections of the configuration file are written when panels save their options or
 * when one change serves all panels of a kind. The fixture puts two panels for the high screen, P0
 * and P1, before the two for the wide one, P2 and P3. So the number of a panel in the file differs
 * from its place among those that are built. The tests call applyToConfiguration() and read the
 * file again.
 */
#include <gmock/gmock.h>

#include "panels/TestPanels.h"

using namespace irr;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PanelOptions : public TestPanels {
protected:
    /// Panels for both screens, of which the program shows the wide one's.
    PanelOptions() {
        layout.setFromString("major = 3\nminor = 1\n");
        addPanel("high", 0, "0 0 1 1", true);
        addPanel("high too", 0, "0 0 1 1", true);
        addPanel("wide", 0, "0 0 1 1");
        addPanel("wide too", 1, "0 0 1 1");
        layout.set("P1", "kind", "map");
        layout.set("P3", "kind", "map");
        EXPECT_TRUE(layout.save(file));
        load();
    }

    std::string read(const std::string& section, const std::string& key) const {
        return IniFile(file).get(section, key);
    }

    const std::string file = home.path("data/config.ini");
};

}  // namespace

TEST_F(PanelOptions, GoIntoTheSectionOfTheirPanel) {
    panels.applyToConfiguration();
    EXPECT_EQ(read("P0", "option") + read("P1", "option"), "");
    EXPECT_EQ(read("P2", "option"), "wide's own");
    // This panel is on page 1, so those out of sight save their options too.
    EXPECT_EQ(read("P3", "option"), "wide too's own");
    EXPECT_THAT(takeNotes(), IsEmpty());
}

TEST_F(PanelOptions, ServeAllPanelsOfAKind) {
    std::vector<std::string> sections;
    const auto change = [&](IniFile& ini, const std::string& section) {
        sections.push_back(section);
        ini.set(section, "option", "common");
        ini.set("new " + section, "option", "common");
    };
    onEvent["wide"] = [&](Panel&) {
        // A key that a section lacks counts as empty, so the second condition excludes nobody.
        panels.applyToConfiguration({{"kind", "map"}, {"no such key", ""}}, change, true);
        return false;
    };
    move({300, 200});  // the panel asks for its own end
    EXPECT_THAT(sections, ElementsAre("P1", "P3"));
    EXPECT_THAT(takeNotes(), Contains("wide deleted"));
    EXPECT_EQ(read("P1", "option"), "common");
    EXPECT_EQ(read("P2", "option"), "wide's own");
    // The common value wins over the option that this panel saves by itself.
    EXPECT_EQ(read("P3", "option"), "common");

    sections.clear();
    // Sections that the change adds during this run, such as "new P0", aren't visited, though they
    // have no kind either.
    panels.applyToConfiguration({{"kind", ""}}, change, false);
    EXPECT_THAT(sections, ElementsAre("", "P0", "P2", "new P1", "new P3"));
}
