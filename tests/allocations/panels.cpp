// A frame with a message that stays the same allocates nothing, apart from Irrlicht's own elements and
// lights.

#include "bench/support.h"
#include "support/RunningProgram.h"

class PanelFrame : public RunningProgram {
protected:
    long countAllocations() {
        const auto draw = [this] {
            engine::beginFrame(window.driver, context.skin->getBackgroundColor());
            panels.Render();
            panels.renderInMenuPreview();
            panels.RenderAfterGUI();
            window.driver.endScene();
        };
        for (int i = 0; i < 3; ++i) draw();
        // The first results of the terrain thread come when they are ready, and are taken up only once.
        long count = 1;
        for (int attempt = 0; attempt < 5 && count > 0; ++attempt) {
            const long before = allocations - irrlichtAllocations;
            for (int i = 0; i < 10; ++i) draw();
            count = allocations - irrlichtAllocations - before;
        }
        return count;
    }
};

TEST_F(PanelFrame, AllocatesNothing) {
    EXPECT_EQ(countAllocations(), 0);
    panels.setMessage(this, L"TRAFFIC WARNING:\n<0.5NM +250ft  ADS-B 1x", PanelManager::RED, -1);
    EXPECT_EQ(countAllocations(), 0);
    panels.removeMessage(this);  // and fades
    EXPECT_EQ(countAllocations(), 0);
}
