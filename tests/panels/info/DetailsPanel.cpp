/*
 * Drives the details panel through a running program with two fields on the chart, and reads back
 * the widgets it leaves in the GUI. Frequency lines stand in for the question of which element is
 * shown: EDTW fills the list and EDGR leaves it empty. Some tests call a panel directly, where a
 * change shows after the next render. Others go through the panel manager with taps and keys,
 * where a frame has to pass instead.
 */
#include "panels/info/details/DetailsPanel.h"

#include <gmock/gmock.h>

#include <set>

#include "gui/EditType.h"
#include "procedures/RouteProgram.h"

class Details : public RouteProgram {
protected:
    Details() {
        // EDTW becomes element 0 and EDGR element 1, the indexes that the tests pass to the chart,
        // the plan and showDetails.
        AirportElement towered = makeAirfield("EDTW", moveAlong(origin, 0, 20000), 90);
        towered.comFrequencies = {{"TWR", {{118, 100}, {121, 5}}}, {"UNICOM", {{0, 0}}}};
        install(towered, makeAirport("EDGR", moveAlong(origin, 90, 20000)));
    }

    /// The lines of the list that can be seen.
    std::vector<std::wstring> getFrequencies() const {
        std::vector<std::wstring> lines;
        for (const irr::gui::IGUIElement* child : window.gui.getRootGUIElement()->getChildren())
            if (const auto* list = dynamic_cast<const irr::gui::IGUIListBox*>(child);
                list && list->isVisible())
                for (irr::u32 i = 0; i < list->getItemCount(); ++i) lines.push_back(list->getListItem(i));
        return lines;
    }
};

TEST_F(Details, FollowTheNextTargetThatIsOnTheChart) {
    DetailsPanel panel(context, false);
    // The panel is told of the route before it draws, so each call also tests whether a chosen
    // element outlives a route update.
    const auto show = [&] {
        panel.OnProcedureChanged();
        panel.render({0, 0, 800, 440});
    };
    show();
    EXPECT_TRUE(findText(L"Select ChartElement"));
    EXPECT_FALSE(findText(L"Maps"));

    // The first leg ends at a bare position with no element, so the panel has to look past it to
    // EDTW on the second leg.
    planFlight(directTo(moveAlong(origin, 0, 5000)), directTo(0));
    show();
    EXPECT_TRUE(findText(L"Maps"));
    // The part after the point is padded to three digits, so {121, 5} reads 121.005. A frequency
    // of {0, 0} leaves just the name.
    EXPECT_THAT(getFrequencies(), testing::ElementsAre(L"COM FREQUENCIES " + std::wstring(64, L'-'),
                                                       L"TWR: 118.100, 121.005", L"UNICOM"));

    panel.setChartElement(true, *context.chart->getChartElement(1), 1);
    show();
    EXPECT_TRUE(getFrequencies().empty()) << "the chosen one stays";
    // A changed chart ends the manual choice and the panel follows the route again: heading, TWR
    // and UNICOM make three lines.
    panel.OnChartChanged();
    show();
    EXPECT_EQ(getFrequencies().size(), 3u);
    panel.OnPageChange();
    EXPECT_FALSE(findText(L"Maps"));
}

TEST_F(Details, ShowAnotherElementOnlyAfterAGoodOk) {
    planFlight(directTo(0));
    // Pages are turned until one has the details, with a limit of nine so that a missing page
    // cannot hang the test.
    for (int i = 0; i < 9 && !findText(L"Maps"); ++i) {
        type(irr::KEY_F1);
        frame();
    }
    // True while the panel follows the route to EDTW. A manually chosen EDGR survives the update
    // and keeps the list empty.
    const auto showsDestination = [&] {
        panels.OnProcedureChanged();
        frame();
        return !getFrequencies().empty();
    };
    const auto open = [&] { tap({100, 20}); };
    const auto search = [&](const wchar_t* text) {
        irr::SEvent event = engine::zeroEvent(irr::EET_GUI_EVENT);
        event.GUIEvent.EventType = irr::gui::EGET_EDITBOX_CHANGED;
        // The edit box is looked up through its neighbour on each call, because the dialog is
        // closed and opened again between searches.
        event.GUIEvent.Caller =
            findText(L"current destination")->getParent()->getElementFromId(DESTINATION_EDIT);
        event.GUIEvent.Caller->setText(text);
        panels.processEvent(event);
    };
    ASSERT_TRUE(showsDestination());

    open();
    EXPECT_FALSE(findText(L"Nrst"));
    tapText(L"current destination");
    EXPECT_TRUE(findText(L"Nrst"));
    search(L"NOWHERE");
    tapText(L"Ok");
    ASSERT_TRUE(findText(L"Error: No ChartElement selected."));
    tapText(L"OK");
    tapText(L"Cancel");
    EXPECT_TRUE(showsDestination());

    open();
    ASSERT_FALSE(findText(L"Nrst")) << "the tick is back";
    tapText(L"current destination");
    search(L"EDGR");
    tapText(L"Ok");
    EXPECT_FALSE(findText(L"current destination"));
    EXPECT_FALSE(showsDestination());
    EXPECT_TRUE(findText(L"Maps"));

    open();
    search(L"NOWHERE");
    tapText(L"current destination");
    tapText(L"Ok");
    EXPECT_TRUE(showsDestination());
}

TEST_F(Details, FillTheScreenUntilTheyAreLeftOrItTurns) {
    // The place of Ok is withheld until the list has lines, so the tap cannot come before the
    // details are drawn.
    tapPlacesInDialog(window, {[this] {
                          EXPECT_FALSE(findText(L"Setup"));
                          return getFrequencies().empty() ? std::nullopt : placeOf(window, L"Ok")();
                      }});
    panels.showDetails(0);
    ASSERT_TRUE(window.device.run());
    EXPECT_TRUE(findText(L"Setup"));
    EXPECT_FALSE(findText(L"Ok"));

    panels.showDetails(7);  // no element
    window.resize({480, 800});
    panels.showDetails(1);
    EXPECT_FALSE(context.isResizeLocked());
}

TEST_F(Details, WriteNoWeatherUnderTheInstruments) {
    const irr::core::recti instruments(560, 285, 790, 430);
    DetailsPanel panel(context, true);
    const auto countColoursThere = [&] {
        engine::beginFrame(window.driver, 0xFF000000);
        panel.render({0, 0, 800, 480});
        window.gui.drawAll();
        window.driver.endScene();
        std::set<irr::u32> colours;
        // Seven rows of 34 samples lie inside the instruments' rectangle. One colour means bare
        // background. The first count must exceed one, or the second would prove nothing.
        for (int y = 287; y < 300; y += 2)  // the first line
            for (int x = 560; x < 660; x += 3) colours.insert(window.pixel(x, y).color);
        return colours.size();
    };
    EXPECT_GT(countColoursThere(), 1u);
    panel.keepClearOf(instruments);
    EXPECT_EQ(countColoursThere(), 1u);
}
