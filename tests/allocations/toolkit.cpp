/*
 * Fills a scrolling column with 30 rows of check boxes, images, spinning images and buttons, links
 * a scroll bar to it and drags it with the finger. The count starts at the third drag.
 */
#include "bench/support.h"
#include "gui/ToolkitWindow.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/ScrollBar.h"
#include "gui/toolkit/SpinningGUIImage.h"

using namespace irr;
using namespace gui;

TEST_F(ToolkitWindow, DrawsAndScrollsWithoutAllocating) {
    // The rows share this one texture, so it is loaded once and before the count.
    video::ITexture* picture = window.driver.getTexture(home("media/waiting.png").c_str());
    auto* list = new AggregateGUIElement(gui, Strip::ScrollingColumn,
                                         {.id = 3, .parent = dialog, .rectangle = {0, 0, 400, 480}});
    for (int i = 0; i < 30; ++i)
        list->addSubElement(new AggregateGUIElement(
            gui, Strip::Row, {.space = 0.1f, .id = 6},
            {new BeautifulCheckBox(gui, L"Terrain", {.centerV = true}, {}),
             new BeautifulGUIImage(gui, drawer, picture, {.maintainAspectRatio = true}),
             new SpinningGUIImage(gui, drawer, picture, 1, {}),
             new BeautifulGUIButton(gui, Strip::Row, {}, {new BeautifulGUIText(gui, L"Ok", {}, {})})}));
    (new ScrollBar(gui, Axis::Vertical, {.id = 10, .parent = dialog, .rectangle = {400, 0, 420, 480}}))
        ->linkToScrollable(list);

    const auto scrollAlong = [&] {
        // The finger moves from 400 to 120 in 15 steps, with a frame after each. It isn't lifted
        // between the drags, so the next one begins with a jump back to 400.
        for (int y = 400; y > 100; y -= 20) {
            move({200, y});
            frame();
        }
    };
    press({200, 400});
    scrollAlong();
    scrollAlong();  // every text has been seen by now
    const long before = allocations;
    scrollAlong();
    EXPECT_EQ(allocations - before, 0);
}
