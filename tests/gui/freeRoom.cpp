/*
 * Checks the two steps that find room for an element on a crowded screen. One collects the
 * rectangles that visible elements take up, each with a kind, and the other moves a rectangle of
 * fixed size to the nearest corner where it covers the least. The kinds have ranks: where nothing
 * is free, the place over the less important kind wins, even if it is further away. The first test
 * feeds the search with areas made by hand, the others collect them from a user interface.
 */
#include "gui/freeRoom.h"

#include "gui/CMBox.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "support/TestWindow.h"

using namespace irr;
using core::recti;
using Areas = std::vector<OccupiedArea>;

// GoogleTest finds this function by the argument's type and uses it to print areas in the messages
// of failed comparisons.
static void PrintTo(const OccupiedArea& area, std::ostream* out) {
    const recti& place = area.place;
    *out << area.kind << " at " << place.UpperLeftCorner.X << ' ' << place.UpperLeftCorner.Y << ' '
         << place.LowerRightCorner.X << ' ' << place.LowerRightCorner.Y;
}

TEST(FreeRoom, IsTheNearestPlaceThatCoversTheLeast) {
    // The usual place is 100 wide and 30 high and rests on the room's lower edge.
    const recti room(0, 0, 800, 420), usual(350, 390, 450, 420);
    const OccupiedArea row{{0, 380, 800, 420}, OccupiedArea::Button};
    struct Case {
        const char* what;
        Areas areas;
        core::position2di corner;
        bool isFree;
    };
    // Above the row that begins at 380, the place moves up to 380 - 30 = 350. Over the list, only
    // 20 rows are free at the top, too few for a height of 30, so it covers the text rather than
    // the buttons. Of the two panels, the right one ends at 410: at 500 the place covers 100 * 20
    // pixels, at its usual corner 100 * 30.
    const Case cases[] = {
        {"nothing", {}, {350, 390}, true},
        {"touching", {{{300, 300, 350, 420}, OccupiedArea::Button}}, {350, 390}, true},
        {"above a row", {row}, {350, 350}, true},
        {"beside a column", {{{360, 0, 380, 420}, OccupiedArea::Button}}, {380, 390}, true},
        {"between two",
         {row, {{0, 330, 390, 380}, OccupiedArea::Button}, {{500, 330, 800, 380}, OccupiedArea::Button}},
         {390, 350},
         true},
        {"over a list", {{{0, 20, 800, 380}, OccupiedArea::Text}, row}, {350, 350}, false},
        {"rather over a panel than a list",
         {{{0, 0, 390, 420}, OccupiedArea::Value}, {{390, 0, 800, 420}, OccupiedArea::Text}},
         {290, 390},
         false},
        {"over the least of panels",
         {{{0, 0, 500, 420}, OccupiedArea::Value}, {{500, 0, 800, 410}, OccupiedArea::Value}},
         {500, 390},
         false},
        {"rather over a field than a way out",
         {{{0, 0, 800, 380}, OccupiedArea::Field}, row},
         {350, 350},
         false},
    };
    for (const Case& it : cases) {
        const FreePlace place = findFreePlace(usual, room, it.areas);
        EXPECT_EQ(place.corner, it.corner) << it.what;
        // A default CoveredRoom stands for nothing covered at all.
        EXPECT_EQ(place.covered == CoveredRoom(), it.isFree) << it.what;
    }
}

TEST(FreeRoom, IsWhereTheUserInterfaceShowsNothing) {
    TestWindow window;
    const auto find = [&window](bool isAll) {
        Areas areas;
        EXPECT_EQ(findOccupiedAreas(window.gui, areas), isAll);
        return areas;
    };
    EXPECT_EQ(find(false), Areas());
    window.gui.addButton({0, 450, 100, 480});
    window.gui.addButton({100, 450, 200, 480})->setVisible(false);
    const OccupiedArea menu{{0, 450, 100, 480}, OccupiedArea::Button};
    EXPECT_EQ(find(false), Areas{menu});

    gui::IGUIElement* const popUp = window.gui.addWindow({200, 100, 400, 300});
    // An Irrlicht window brings its own title bar buttons as children. They are hidden here so
    // that they don't turn up among the areas.
    for (gui::IGUIElement* child : popUp->getChildren()) child->setVisible(false);
    window.gui.addStaticText(L"Which?", {10, 10, 60, 30}, false, false, popUp);
    window.gui.addStaticText(L"", {10, 30, 60, 50}, false, false, popUp);
    window.gui.addCheckBox(false, {10, 190, 60, 250}, popUp);  // reaches over its edge
    // The later pop-up comes before the menu's button, and its later child before the earlier one.
    // The check box would reach from 100 + 190 to 100 + 250 but is cut at the window's edge, 300.
    // The empty text is left out.
    EXPECT_EQ(find(false), (Areas{{{200, 100, 400, 300}, OccupiedArea::Text},
                                  {{210, 290, 260, 300}, OccupiedArea::Field},
                                  {{210, 110, 260, 130}, OccupiedArea::Text},
                                  menu}));

    gui::IGUIElement* const dialog = window.gui.addWindow({0, 0, 800, 480});
    for (gui::IGUIElement* child : dialog->getChildren()) child->setVisible(false);
    auto* const list = new AggregateGUIElement(&window.gui, Strip::ScrollingColumn,
                                               {.parent = dialog, .rectangle = {0, 0, 101, 101}});
    for (int i = 0; i < 4; ++i)
        list->addSubElement(
            new AggregateGUIElement(&window.gui, Strip::Row, {.space = 0.5, .activable = true}));
    // No frame is drawn in this test, so the list is told directly to place its rows.
    list->updateAbsolutePosition();
    // Rows half as high as the list begin at 0, 50 and 100 of its 101 pixels, and the fourth lies
    // outside. The dialog fills the window, so the menu and the pop-up behind it no longer count.
    EXPECT_EQ(find(true).size(), 3u) << "the rows that can be seen, of which one begins on the last pixel";

    new CMBox(window.device, L"Sure?", 0.75f, 0.75f, L"Yes", L"No");
    EXPECT_EQ(find(true).size(), 4u) << "the box, its text and its buttons";
}

TEST(FreeRoom, IsNotTheScrollBarOfAList) {
    TestWindow window;
    gui::IGUIListBox* const list = window.gui.addListBox({100, 100, 300, 200});
    // Twenty rows don't fit into 100 pixels, so the list needs its scroll bar.
    for (int i = 0; i < 20; ++i) list->addItem(L"Leg");
    Areas areas;
    findOccupiedAreas(window.gui, areas);
    EXPECT_EQ(std::ranges::count(areas, OccupiedArea::Field, &OccupiedArea::kind), 1);
}
