/*
 * Tests how the panel manager of the running program builds panels from a layout, shares out the
 * area that the menu leaves, and passes on frames, events and page changes. A test describes
 * panels with addPanel(), builds them with load(), then acts on the manager or the screen and
 * compares the notes of the panels, in their order. Notes pile up until takeNotes() empties them,
 * so it is often called just before the step that matters. On the wide screen the panels share 800
 * x 449 pixels, from which the coordinates in the expected notes derive.
 */
#include "panels/PanelManager.h"

#include <gmock/gmock.h>

#include "app/menu/Menu.h"
#include "foundation/clock.h"
#include "graphics/fonts/FlexibleFont.h"
#include "panels/TestPanels.h"

using namespace irr;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class Panels : public TestPanels {};

TEST_F(Panels, LieBetweenTheBandsOfTheMenu) {
    addPanel("whole", 0, "0 0 1 1");
    addPanel("part", 0, "0.25 0.5 0.7071 1");
    addPanel("flat", 0, "0 0.5 1 0.5");
    load();
    frame();
    // Fractions are cut to pixels, not rounded: 0.7071 * 800 = 565.68 gives 565, and 0.5 * 449 =
    // 224.5 gives 224. "flat" has no height and isn't drawn at all. All panels render before the
    // first one draws on top.
    EXPECT_THAT(takeNotes(), ElementsAre("whole render 0 0 800 449", "part render 200 224 565 449",
                                         "whole on top 1", "part on top 1"));
}

TEST_F(Panels, BelongToOneOrientationAndAPage) {
    addPanel("left", 0, "0 0 0.5 1");
    addPanel("high", 2, "0 0 1 1", true);
    addPanel("right", 1, "0.5 0 1 1");
    addPanel("unknown", 1, "0 0 1 1");
    layout.set("P3", "FactoryIndex", "99");
    addPanel("unbuilt", 1, "0 0 1 1");
    layout.set("P4", "FactoryIndex", "1");
    load();

    const char* const shown[] = {"left", "right", ""};  // the last page has panels only on high screens
    // Page 2 counts although nothing on it fits this screen, and page 0 follows it.
    for (const int page : {0, 1, 2, 0}) {
        EXPECT_EQ(panels.getCurrentPage(), page);
        takeNotes();
        frame();
        const auto notes = takeNotes();
        EXPECT_EQ(notes.empty() ? "" : notes[0].substr(0, notes[0].find(' ')), shown[page]);
        panels.nextPage();
        // A turn is told to the built panels of all pages, not just to those that come or go.
        // "high", "unknown" and "unbuilt" hear nothing.
        EXPECT_THAT(takeNotes(), ElementsAre("left page", "right page"));
    }
    // The loop ended on page 1, so two steps back lead by way of page 0 to the last one.
    panels.previousPage();
    panels.previousPage();
    EXPECT_EQ(panels.getCurrentPage(), 2);
}

TEST_F(Panels, DrawOnTopUntilAllAgree) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("b", 0, "0 0 1 1");
    addPanel("c", 0, "0 0 1 1");
    passes = {{"b", 2}};
    load();
    frame();
    // The first three notes are those of rendering.
    notes.erase(notes.begin(), notes.begin() + 3);
    // A pass ends at the first panel that refuses. "b" wants 2, so "c" isn't asked in pass 1, and
    // pass 2 starts again from "a".
    EXPECT_THAT(takeNotes(),
                ElementsAre("a on top 1", "b on top 1", "a on top 2", "b on top 2", "c on top 2"));
}

TEST_F(Panels, FillTheScreenOneAtATime) {
    addPanel("a", 0, "0 0 0.5 1");
    addPanel("above", 0, "0 0 0.5 1");
    addPanel("b", 1, "0 0 1 1");
    load();
    IPanel* panel = nullptr;
    // The manager creates the panels itself, so the test gets hold of one through an event.
    onEvent["a"] = [&](Panel& a) {
        panel = &a;
        return true;
    };
    move({300, 200});
    takeNotes();

    panels.setFullScreenPanel(panel);
    // All panels have to hide, including the chosen one and those of other pages. After that "a"
    // gets the whole area instead of its left half.
    EXPECT_THAT(takeNotes(), ElementsAre("a hide", "above hide", "b hide"));
    frame();
    EXPECT_THAT(takeNotes(), ElementsAre("a render 0 0 800 449", "a on top 1"));
    tap({300, 200});
    EXPECT_THAT(takeNotes(), Not(Contains("above event"))) << "nobody can see it";
    panels.nextPage();
    EXPECT_EQ(panels.getFullScreenPanel(), nullptr);
}

TEST_F(Panels, GetEventsFromTheTopDown) {
    addPanel("below", 0, "0 0 1 1");
    addPanel("elsewhere", 1, "0 0 1 1");
    addPanel("above", 0, "0 0 1 1");
    load();
    move({300, 200});
    // The panel added last lies on top and is asked first. True passes the event on to the next
    // one below, false ends its way.
    EXPECT_THAT(takeNotes(), ElementsAre("above event", "above back", "below event", "below back"));
    onEvent["above"] = [](Panel&) { return false; };
    move({301, 200});
    EXPECT_THAT(takeNotes(), ElementsAre("above event", "above back"));
}

TEST_F(Panels, KeepTheFingerWhosePressTheyKept) {
    addPanel("below", 0, "0 0 1 1");
    addPanel("above", 0, "0 0 1 1");
    load();
    // Makes a whole stroke, whose release at row 470 is below the 449 rows of the panels, and
    // returns who got an event, without the "back" notes.
    const auto touch = [&] {
        takeNotes();
        press({300, 200});
        move({310, 200});
        lift({10, 470});  // on the menu
        std::vector<std::string> notes = takeNotes();
        std::erase_if(notes, [](const std::string& note) { return !note.ends_with("event"); });
        return notes;
    };
    // When nobody keeps the press, the move and the release reach no panel.
    EXPECT_THAT(touch(), ElementsAre("above event", "below event")) << "nobody wants it";
    onEvent["below"] = [](Panel&) { return false; };
    // Only the press is offered from the top down. "below" keeps it by returning false, so the
    // move and even the release on the menu go straight to it, past "above".
    EXPECT_THAT(touch(), ElementsAre("above event", "below event", "below event", "below event"));
    panels.setLock(true);
    EXPECT_THAT(touch(), IsEmpty());
}

TEST_F(Panels, GetNoFingerThatSomethingCoversOrTheLockKeepsAway) {
    addPanel("map", 0, "0 0 1 1");
    load();
    gui::IGUIWindow* window = this->window.gui.addWindow({100, 100, 200, 200});
    takeNotes();
    const auto reaches = [this](s32 x) {
        move({x, 150});
        return !takeNotes().empty();
    };
    // The right border at 200 still belongs to the window; 201 is the first free column.
    EXPECT_FALSE(reaches(200));
    EXPECT_TRUE(reaches(201));
    EXPECT_FALSE(reaches(150));
    window->setVisible(false);
    EXPECT_TRUE(reaches(150));

    const SEvent touch = engine::touchEvent({1, engine::Touch::Down, {150, 150}});
    panels.setLock(true);
    EXPECT_FALSE(reaches(300));
    panels.processEvent(touch);
    EXPECT_THAT(takeNotes(), IsEmpty());
    type(KEY_KEY_A);
    // The lock holds back fingers but not keys: the key goes down and up, and each gives an
    // "event" and a "back".
    EXPECT_EQ(takeNotes().size(), 4u);
    panels.setLock(false);
    panels.processEvent(touch);
    EXPECT_EQ(takeNotes().size(), 2u);
}

TEST_F(Panels, MayReplaceTheLayoutThatTheyBelongTo) {
    addPanel("old", 0, "0 0 1 1");
    addPanel("spare", 1, "0 0 1 1");
    load();
    panels.nextPage();
    panels.nextPage();
    takeNotes();

    IniFile next = layout;
    next.set("P0", "name", "new");
    bool asked = false;
    // The panel asks for a new layout while its own event runs, and then another event comes in,
    // nested. Neither may delete the panel yet: it is replaced only after the outer event has
    // returned, so both "back" notes come before "old deleted". The layout counts as it was at the
    // time of the call, which is why the later name doesn't show up.
    onEvent["old"] = [&](Panel&) {
        if (std::exchange(asked, true)) return true;
        panels.OnScreenChanged(next);
        next.set("P0", "name", "too late");
        panels.processEvent(engine::zeroEvent(EET_USER_EVENT));  // as a dialog's loop does
        return false;
    };
    move({300, 200});
    EXPECT_THAT(takeNotes(), ElementsAre("old event", "old event", "old back", "old back", "old deleted",
                                         "spare deleted", "new settings 0", "spare settings 0"));
    move({301, 200});
    EXPECT_THAT(takeNotes(), ElementsAre("new event", "new back"));

    onEvent["new"] = [&](Panel&) {
        context.reloadAllSettings(next, false);
        return false;
    };
    move({302, 200});
    // By now "next" bears the name that was set later, so this second move reaches the panel "too
    // late".
    move({303, 200});
    EXPECT_THAT(takeNotes(),
                ElementsAre("new event", "new back", "new deleted", "spare deleted", "too late settings 0",
                            "spare settings 0", "too late event", "too late back"));
}

TEST_F(Panels, KeepTheirPageOnAnotherScreen) {
    addPanel("wide", 2, "0 0 1 1");
    addPanel("high", 1, "0 0 1 1", true);
    load();
    panels.previousPage();
    window.resize({480, 800});
    while (context.yieldAndUpdate() != 1) {
    }
    EXPECT_EQ(panels.getCurrentPage(), 2);  // from the configuration on disk, which has more pages
    panels.OnScreenChanged(layout);
    panels.previousPage();
    takeNotes();
    frame();
    EXPECT_THAT(takeNotes(), ElementsAre("high render 0 31 480 769", "high on top 1"));

    panels.nextPage();
    // With "wide" on page 0 the highest page is 1. The current page 2 no longer exists, and the
    // first one takes its place.
    layout.set("P0", "Page", "0");
    panels.OnScreenChanged(layout);
    EXPECT_EQ(panels.getCurrentPage(), 0);
}

TEST_F(Panels, KeepWhatThePilotHasChosenOnThem) {
    addPanel("map", 0, "0 0 1 1");
    addPanel("plain", 0, "0 0 1 1");
    addPanel("view", 0, "0 0 1 1");
    addPanel("map", 1, "0 0 1 1");
    load();
    std::string found;
    for (const char* name : {"map", "view"})
        onEvent[name] = [&](Panel& panel) {
            found += panel.choice + " ";
            if (panel.choice.empty()) panel.choice = panel.name + std::to_string(panels.getCurrentPage());
            return true;
        };
    const auto ask = [&] {
        found.clear();
        for (int page = 0; page < 2; ++page) {
            move({300, 200});
            panels.nextPage();
        }
        return found;
    };
    // The first round finds three empty choices, each followed by a space, and then sets view0,
    // map0 and map1.
    EXPECT_EQ(ask(), "   ");
    // ask() turned two pages and so ended on page 0. This leads to page 1, which the reload has to
    // keep.
    panels.nextPage();
    layout.set("P0", "ViewPortTX", "0.5");
    panels.reload(layout);
    EXPECT_EQ(panels.getCurrentPage(), 1);
    panels.nextPage();
    // Both panels called "map" get back their own choice and not that of the other page, though
    // the area of the first has changed.
    EXPECT_EQ(ask(), "view0 map0 map1 ");
}

TEST_F(Panels, KnowWhichRowsAreFree) {
    addPanel("below", 0, "0 0 1 1");
    addPanel("map", 0, "0 0 0.75 1");
    addPanel("beside", 0, "0.75 0 1 1");
    addPanel("elsewhere", 1, "0 0 1 1");
    addPanel("upper half", 0, "0.125 0.25 0.25 0.5");
    addPanel("lower half", 0, "0.375 0.5 0.5 0.75");
    addPanel("top", 0, "0.625 0 1 0.25");
    addPanel("bottom", 0, "0.625 0.75 1 1");
    load();
    const IPanel* map = nullptr;
    onEvent["map"] = [&](Panel& panel) {
        map = &panel;
        return true;
    };
    move({300, 200});

    struct Row {
        int x, top, bottom, coveredEnd;
    };
    // Only panels that lie over the map take rows from it. The covered rows count as one stretch,
    // and the larger rest wins: at x = 100 rows 112 to 224 are covered, which leaves 112 above and
    // 225 below, so 224 to 449 is free. At 550 "top" and "bottom" cover both ends, which counts as
    // 0 to 449 and leaves nothing. The result is the end of the stretch, or 0 without one.
    for (const Row& row : {Row{50, 0, 449, 0}, Row{100, 224, 449, 224}, Row{200, 224, 449, 224},
                           Row{201, 0, 449, 0}, Row{350, 0, 224, 336}, Row{550, 449, 449, 449}}) {
        int top = -1, bottom = -1;
        EXPECT_EQ(panels.getYOverlapFreeBoundaries(top, bottom, map, row.x), row.coveredEnd) << row.x;
        EXPECT_EQ(top, row.top) << row.x;
        EXPECT_EQ(bottom, row.bottom) << row.x;
    }
}

TEST_F(Panels, HearEachOther) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("b", 1, "0 0 1 1");
    load();
    // False reaches the panels of all pages, true only those of the current one.
    panels.emitPanelEvent("zoom", {{"value", "2"}}, false);
    panels.emitPanelEvent("zoom", {{"value", "3"}}, true);
    EXPECT_THAT(takeNotes(), ElementsAre("a zoom 2", "b zoom 2", "a zoom 3"));
}

TEST_F(Panels, AreSeenInSmallOnThePageButtons) {
    addPanel("a", 0, "0 0 1 1");
    addPanel("b", 1, "0 0 0.5 1");
    load();
    engine::beginFrame(window.driver, 0xFF000000);
    // Pages wrap round: with two of them, -1 leads to that of "b" and 2 to that of "a". The
    // preview leaves out the menu's share of the height: 100 * 449 / 480 = 93.5 rows, so row 142
    // is drawn and row 145 isn't.
    panels.renderPagePreview({100, 50, 300, 150}, -1);
    const auto isDrawn = [this](s32 x, s32 y) { return window.pixel(x, y) == previewColor; };
    EXPECT_TRUE(isDrawn(100, 50) && isDrawn(199, 142));
    EXPECT_FALSE(isDrawn(200, 100) || isDrawn(99, 100) || isDrawn(150, 145));
    panels.renderPagePreview({100, 50, 300, 150}, 2);
    EXPECT_TRUE(isDrawn(299, 142));
    window.driver.endScene();
}

TEST_F(Panels, FindTheirSettings) {
    // Escaped spaces are dropped at the ends of a name and kept inside it, so the second entry is
    // "CTA B". Names have to match as a whole and in case, while the detail level below is also
    // found in capitals.
    layout.setFromString("blacklist = AMA,\\ CTA\\ B\\ ,D\nterrainDetailLevel = medium\ndrawFPS = 1\n");
    load();
    for (const char* name : {"AMA", "CTA B", "D"}) EXPECT_TRUE(panels.isIrrelevantAirspace(name)) << name;
    for (const char* name : {"ama", " CTA B", "CTA", ""})
        EXPECT_FALSE(panels.isIrrelevantAirspace(name)) << name;
    EXPECT_EQ(panels.getTerrainDetailLevel(), 0);
    EXPECT_TRUE(panels.isFrameRateShown());

    const ChartPosition place{.longitude = 11, .latitude = 48};
    panels.setInterestingPoint(&place);
    EXPECT_EQ(panels.getInterestingPoint()->latitude, 48);
    layout.set("", "terrainDetailLevel", "HIGH");
    layout.set("", "blacklist", "");
    load();
    EXPECT_EQ(panels.getTerrainDetailLevel(), 2);
    EXPECT_FALSE(panels.isIrrelevantAirspace("AMA"));
    // Loading a layout also ends the interesting point.
    EXPECT_EQ(panels.getInterestingPoint(), nullptr);
}

TEST_F(Panels, ShareAFontThatFitsTheButtons) {
    const auto getScale = [this](const char* font, const char* offset) {
        layout.set("", "font", font);
        layout.set("", "fontOffset", offset);
        load();
        EXPECT_EQ(window.gui.getSkin()->getFont(), context.getFlexibleFont());
        return context.getFlexibleFont()->getDefaultScale().X;
    };
    const float fitting = getScale("Roboto", "");
    EXPECT_LE(context.getFlexibleFont()->getDimension(L"O_O_O_O_").Width, 78u);
    // Each step of the offset is a factor of 1.1, so 2 gives 1.21. Large offsets have to be
    // limited, as 1.1 to the power of 251 is more than ten billion.
    EXPECT_FLOAT_EQ(getScale("Roboto", "2"), fitting * 1.21f);
    EXPECT_FLOAT_EQ(getScale("Roboto", "-1"), fitting / 1.1f);
    EXPECT_LT(getScale("Roboto", "251"), fitting * 3);
    EXPECT_GT(getScale("Roboto", "-251"), fitting / 3);
    EXPECT_NE(getScale("Ubuntu (Regular)", "0"), fitting);
    const FlexibleFont* last = context.getFlexibleFont();
    getScale("no such font", "0");
    // A font that can't be found leaves the one in use.
    EXPECT_EQ(context.getFlexibleFont(), last);
}
