// A frame that shows the same as the one before allocates nothing.

#include "bench/support.h"
#include "graphics/skin/ScrollBarSkinExtension.h"
#include "graphics/skin/SkinWindow.h"

using namespace irr;
using namespace gui;

// TEST_F names its suite after the fixture class, so an empty subclass is enough to give this test
// a suite of its own.
class SkinFrame : public SkinWindow {};

TEST_F(SkinFrame, AllocatesNothing) {
    // The clip begins at 110 and the place at 100, so the left 10 pixels are cut off and the
    // clipping code has work to do.
    const core::recti place(100, 100, 200, 130), clip(110, 100, 800, 480);
    std::vector<IGUIButton*> buttons;
    for (const char* style : {"confirmation", "blueRow", "gearNormal", "binTransparent"})
        buttons.push_back(window.gui.addButton(place, nullptr, skin->getButtonStyle(style), L"Ok"));

    const auto frame = [&] {
        engine::beginFrame(window.driver, skin->getColor("bg"));
        for (IGUIButton* button : buttons) {
            skin->draw3DButtonPaneStandard(button, place, &clip);
            skin->draw3DButtonPanePressed(button, place);
        }
        skin->draw3DSunkenPane(nullptr, 0xFFFFFFFF, false, true, place, &clip);
        skin->draw3DWindowBackground(nullptr, false, 0, place, &clip);
        skin->drawIcon(nullptr, EGDI_CHECK_BOX_CHECKED, place.getCenter(), 0, 0, false, &clip);
        // What a look can draw depends on its class, so the casts to a strip and a scroll bar may
        // give null. The highlight is drawn without such a check, hence each id from 0 to 11 must
        // have an extension.
        for (unsigned id = 0; id <= 11; ++id) {
            ISkinExtension* look = skin->getExtension(aggregatableSkinExtensionName, id);
            if (auto* strip = dynamic_cast<AggregateSkinExtension*>(look))
                strip->drawSunkenPane(nullptr, place, &clip);
            if (auto* bar = dynamic_cast<ScrollBarSkinExtension*>(look))
                bar->drawScrollbar(nullptr, place, place, &clip);
            static_cast<IAggregatableSkinExtension*>(look)->drawHighlight(nullptr, place, &clip);
        }
        window.driver.endScene();
    };
    for (int i = 0; i < 3; ++i) frame();
    const long before = allocations;
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_EQ(allocations - before, 0);
}
