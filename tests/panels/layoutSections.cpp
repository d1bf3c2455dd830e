/*
 * Checks the functions that add, raise, move and remove the panels of a layout, which are numbered
 * sections of an IniFile. setPages builds a layout from a short text and getPages turns it back
 * into one, so most cases compare a text before with a text after. The remaining tests cover pages
 * of each orientation, damaged numbers and the conversion of rows.
 */
#include "panels/layoutSections.h"

#include <gmock/gmock.h>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

using testing::ElementsAre;

namespace {

/// A panel for each letter: its page, with a minus when it belongs to the upright screen.
class LayoutSections : public testing::Test {
protected:
    // "0 -0 2" makes a on page 0, b on page 0 of the upright screen and c on page 2.
    void setPages(const std::string& pages) {
        ini = IniFile();
        for (const std::string& page : parseSeparatedString(pages, ' ')) {
            // Read before appendPanel, this count is the number of the panel about to be made.
            const int panel = getPanelCount(ini);
            ini.set(getPanelSection(panel), "name", std::string(1, static_cast<char>('a' + panel)));
            appendPanel(ini, "Test", 3, page[0] == '-');
            // The flag serves as the offset: 1 skips the minus, 0 keeps the whole text. Set after
            // appendPanel, so that this page is the one that stands.
            ini.set(getPanelSection(panel), "Page", page.substr(page[0] == '-'));
        }
    }

    /// The panels in their order, with their pages.
    std::string getPages() const {
        std::string text;
        for (int i = 0; i < getPanelCount(ini); ++i)
            text += ini.get(getPanelSection(i), "name") + ini.get(getPanelSection(i), "Page") + " ";
        // Removing must not leave a section behind the last panel.
        EXPECT_FALSE(ini.isSectionAvailable(getPanelSection(getPanelCount(ini))));
        // Cuts the last space. Without panels the length wraps around to the largest value, and
        // the result is still empty.
        return text.substr(0, text.size() - 1);
    }

    IniFile ini;
};

}  // namespace

TEST_F(LayoutSections, KeepTheirNumbersWithoutGaps) {
    setPages("0 0 0 0 0");
    // The raised panel goes to the end and those after it move down by one number.
    raisePanel(ini, 1);
    EXPECT_EQ(getPages(), "a0 c0 d0 e0 b0");
    // Already the last, so nothing changes.
    raisePanel(ini, 4);
    EXPECT_EQ(getPages(), "a0 c0 d0 e0 b0");
    removePanel(ini, 0);
    // After the first removal the order is c d e b, so 3 is b.
    removePanel(ini, 3);
    EXPECT_EQ(getPages(), "c0 d0 e0");
}

TEST_F(LayoutSections, AreNotMadeWhereThereWereNone) {
    setPages("0 0 0 1");
    // Leaves a gap that the panel count still includes.
    ini.removeSection("P1");
    // Renumbers the pages of other panels too, and must not create P1 by writing to it.
    movePanelToPreviousPage(ini, 2);
    EXPECT_FALSE(ini.isSectionAvailable("P1"));
    removePanel(ini, 0);
    EXPECT_FALSE(ini.isSectionAvailable("P0"));
    // The gap has moved from P1 to P0, and c from P2 to P1.
    EXPECT_EQ(ini.get("P1", "name"), "c");
    EXPECT_THAT(settings_readCurrentPagePanels(ini, 0, false), ElementsAre(1));
}

TEST_F(LayoutSections, BelongToAPageOfOneOrientation) {
    setPages("0 -0 2 -0 1");
    // Both orientations use the same page numbers, but each shows its own panels.
    EXPECT_THAT(settings_readCurrentPagePanels(ini, 0, true), ElementsAre(1, 3));
    EXPECT_THAT(settings_readCurrentPagePanels(ini, 1, false), ElementsAre(4));
    // The highest page is 2, and pages count from 0. An empty layout still has one page.
    EXPECT_EQ(calcPageCountFromIni(ini), 3);
    setPages("");
    EXPECT_THAT(settings_readCurrentPagePanels(ini, 0, false), ElementsAre());
    EXPECT_EQ(calcPageCountFromIni(ini), 1);
    EXPECT_TRUE(cleanPage(ini, 0));
}

TEST_F(LayoutSections, SurviveDamagedNumbers) {
    setPages("0 0");
    // Too large for an int of 32 bits.
    ini.set("P1", "Page", "99999999999");
    // Promises far more panels than the two that have sections.
    ini.set("", "PanelCount", "2000000000");
    EXPECT_THAT(settings_readCurrentPagePanels(ini, 0, false), ElementsAre(0));
    EXPECT_GT(calcPageCountFromIni(ini), 1);
}

TEST_F(LayoutSections, MoveToOtherPages) {
    struct Row {
        const char* before;
        // Returns the page on which the panel is afterwards.
        int (*move)(IniFile&, int);
        int panel, page;
        const char* after;
    };
    // A page left empty disappears and the later ones close up: in "0 1 2" a moves to page 1, page
    // 0 is empty, and so a and b end on 0 and c on 1. A page that still has a panel of the other
    // orientation stays.
    for (const Row& row : {
             Row{"0 0 1", movePanelToNextPage, 0, 1, "a1 b0 c1"},
             Row{"0 1 1", movePanelToNextPage, 2, 2, "a0 b1 c2"},  // opens the last page
             Row{"0 1", movePanelToNextPage, 1, 1, "a0 b1"},       // was alone there
             Row{"0 1 2", movePanelToNextPage, 0, 0, "a0 b0 c1"},
             Row{"0 -0 1", movePanelToNextPage, 0, 1, "a1 b0 c1"},  // the upright screen needs the page
             Row{"0 1 2", movePanelToPreviousPage, 1, 0, "a0 b0 c1"},
             Row{"0 1 1", movePanelToPreviousPage, 1, 0, "a0 b0 c1"},
             Row{"0 -0 1", movePanelToPreviousPage, 0, 0, "a0 b1 c2"},  // opens the first page
             Row{"0 1", movePanelToPreviousPage, 0, 0, "a0 b1"},
         }) {
        setPages(row.before);
        EXPECT_EQ(row.move(ini, row.panel), row.page) << row.before;
        EXPECT_EQ(getPages(), row.after) << row.before;
    }
}

TEST_F(LayoutSections, StoreTheirRowsRelativeToThoseOfTheMenu) {
    setPages("0");
    ini.set("P0", "ViewPortSY", "0.2");
    ini.set("P0", "ViewPortTY", "1");
    const PanelRows rows(60, 740, 800);
    ScreenPart place = settings_readCurrentRectangles(ini, {0}, rows).at(0);
    // The panels have the rows 60 to 740 of 800. 0.2 of these 680 rows is 136, and (60 + 136) /
    // 800 = 0.245.
    EXPECT_DOUBLE_EQ(place.UpperLeftCorner.Y, 0.245);
    EXPECT_DOUBLE_EQ(place.LowerRightCorner.Y, 0.925);

    writePanelRectangle(ini, 0, place, rows);
    // Writing back what was read must not change the text by rounding.
    EXPECT_EQ(ini.get("P0", "ViewPortSY"), "0.2");
    EXPECT_EQ(ini.get("P0", "ViewPortTY"), "1");
    place += irr::core::vector2d<double>(0.00001, 80.0 / 800);
    writePanelRectangle(ini, 0, place, rows);
    EXPECT_EQ(ini.get("P0", "ViewPortSX"), "1e-05");
    // 80 pixels lower: (196 + 80 - 60) / 680 = 0.317647.
    EXPECT_EQ(ini.get("P0", "ViewPortSY"), "0.317647");
}
