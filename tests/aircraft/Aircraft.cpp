/*
 * Reads aircraft from INI text and writes them back, to pin the stored format and what becomes of
 * missing, odd or excessive values. The helpers read and write both use section A0, so the tests
 * deal only with its keys and with the checklists behind them.
 */
#include "aircraft/Aircraft.h"

#include <gtest/gtest.h>

#include "foundation/text/IniFile.h"

static Aircraft read(const std::string& text) {
    IniFile ini;
    ini.setFromString("[A0]\n" + text);
    return {ini, "A0"};
}

static std::string write(const Aircraft& aircraft) {
    IniFile ini;
    aircraft.writeToIni(ini, "A0");
    return ini.toString();
}

TEST(Aircraft, IsStoredAsASection) {
    Aircraft aircraft;
    aircraft.Name = "D = 2 seats";
    aircraft.inverseGlideRatio = 1 / 30.;
    CheckList& landing = *aircraft.getCheckList(aircraft.createCheckList());
    landing = {"Landing", {"Gear", "Flaps"}};
    aircraft.createCheckList();

    const std::string text = write(aircraft);
    // Keys are sorted by their bytes, so capitals come first. In values a space becomes a
    // backslash and a space, and an equals sign becomes \2.
    EXPECT_EQ(text,
              "[A0]\n"
              "L0 = Gear|Flaps\n"
              "L0.Name = Landing\n"
              "L1 = \n"
              "L1.Name = \n"
              "ListCount = 2\n"
              "Name = D\\ \\2\\ 2\\ seats\n"
              "Vbe = -1\nVbg = -1\nVfe = 105\nVne = 200\nVno = 145\nVs = 58\nVso = 55\nVsse = -1\n"
              "callsign = \n"
              "icaoAddress = -1\n"
              "inverseGlideRatio = 0.0333333\n\n");
    IniFile ini;
    ini.setFromString(text);
    // The texts are compared, not the values, as 1/30 is stored with six digits only.
    EXPECT_EQ(write(Aircraft(ini, "A0")), text);
}

TEST(Aircraft, HasNothingWhereTheFileIsSilent) {
    const Aircraft empty = read("");
    EXPECT_EQ(empty.Name, "");
    // A missing number is read as 0, although a new aircraft has -1 here.
    EXPECT_EQ(empty.Vsse, 0);
    EXPECT_EQ(empty.inverseGlideRatio, 0);
    EXPECT_EQ(empty.getCheckListCount(), 0);

    const Aircraft odd =
        read("Vso = \\ 45kt\nVs = fast\nVne = 99999999999\nicaoAddress = 0x3C\ninverseGlideRatio = 9.35:1\n");
    // Leading blanks and a trailing unit don't matter, too large a number is cut to the greatest
    // int, and 0x3C ends at the x.
    EXPECT_EQ(odd.Vso, 45);
    EXPECT_EQ(odd.Vs, 0);
    EXPECT_EQ(odd.Vne, 2147483647);
    EXPECT_EQ(odd.icaoAddress, 0);
    EXPECT_EQ(odd.inverseGlideRatio, 9.35);
    EXPECT_EQ(read("icaoAddress = 3949645").icaoAddress, 3949645);
}

TEST(Aircraft, SplitsItemsOfChecklists) {
    Aircraft aircraft = read("ListCount = 4\nL0 = \nL1 = Fuel|Trim\nL2 = Fuel|Trim|\n");
    ASSERT_EQ(aircraft.getCheckListCount(), 4);
    using Items = std::vector<std::string>;
    // Splitting gives at least one item, so an empty or missing list has a single empty one.
    EXPECT_EQ(aircraft.getCheckList(0)->items, Items({""}));
    EXPECT_EQ(aircraft.getCheckList(1)->items, Items({"Fuel", "Trim"}));
    EXPECT_EQ(aircraft.getCheckList(2)->items, Items({"Fuel", "Trim", ""}));
    EXPECT_EQ(aircraft.getCheckList(3)->items, Items({""}));

    EXPECT_EQ(read("ListCount = -1").getCheckListCount(), 0);
    EXPECT_LE(read("ListCount = 2000000000").getCheckListCount(), 1000);
}

TEST(Aircraft, RemovesChecklists) {
    Aircraft aircraft = read("ListCount = 2\nL0.Name = first\nL1.Name = second\n");
    EXPECT_EQ(aircraft.createCheckList(), 2);
    // There are three lists now, so 3 is the first index past the end. Removing it or -1 changes
    // nothing.
    EXPECT_EQ(aircraft.getCheckList(3), nullptr);
    EXPECT_EQ(aircraft.getCheckList(-1), nullptr);
    aircraft.removeCheckList(3);
    aircraft.removeCheckList(-1);
    aircraft.removeCheckList(0);
    ASSERT_EQ(aircraft.getCheckListCount(), 2);
    EXPECT_EQ(aircraft.getCheckList(0)->name, "second");
}
