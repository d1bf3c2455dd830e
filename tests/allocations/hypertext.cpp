/*
 * Loads a page of 40 long blocks and drags it with the finger. Two drags go uncounted, so that
 * texts can be prepared when they first come into view, and the third must allocate nothing.
 */
#include "bench/support.h"
#include "gui/ToolkitWindow.h"
#include "gui/hypertext/CHyperTextElement.h"
#include "gui/hypertext/hti.h"

using namespace irr;
using namespace gui;

class HypertextFrame : public ToolkitWindow {};

TEST_F(HypertextFrame, AllocatesNothing) {
    std::string page = "\\R\\H\\T\"Touch screen\"\\n\\n";
    for (int i = 0; i < 40; ++i)
        page += "\\" + makeHTIText(std::string(500, 'a')) + "\\\\Lnext.hti\\\\T\"Next\"\\n\\n" +
                "\\\\Fwaiting.png\\0.3\\0.1\\n\\\\C\\Tleft\\n\\\\Tright\\n\\n";
    page += "\\n";
    auto* viewer = new CHyperTextElement(window.device, {0, 0, 800, 480}, "", dialog);
    viewer->setFlexibleFont(static_cast<FlexibleFont*>(skin->getFont()));
    viewer->gotoFile("none", home("media").c_str());  // pictures are found there
    viewer->setHTI(page);

    const auto scrollAlong = [&] {
        // One drag makes 15 moves, from 400 to 120, with a frame drawn after each.
        for (int y = 400; y > 100; y -= 20) {
            move({200, y});
            frame();
        }
    };
    press({200, 400});
    scrollAlong();
    scrollAlong();
    const long before = allocations;
    scrollAlong();
    EXPECT_EQ(allocations - before, 0);
}
