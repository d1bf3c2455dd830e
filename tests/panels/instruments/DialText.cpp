/*
 * Compares drawn numbers by the count of their bright pixels, which tells a minus sign without
 * reading the text.
 */
#include "panels/instruments/DialText.h"

#include <cmath>

#include "panels/instruments/InstrumentWindow.h"

class DialTextWindow : public InstrumentWindow {
protected:
    /// How many points of the drawn number have another colour than the ground.
    int countInk(double value) {
        DialText text;
        text.set(value, 1);
        engine::beginFrame(window.driver, 0xFF000000);
        text.draw(*context.getFlexibleFont(), {0, 0, 120, 40}, 0xFFFFFFFF);
        window.driver.endScene();
        int ink = 0;
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 120; ++x) ink += window.pixel(x, y).getGreen() > 128;
        return ink;
    }
};

TEST_F(DialTextWindow, WritesNoSignToZero) {
    EXPECT_GT(countInk(0), 0);
    // With one decimal -0.04 rounds to zero and loses its sign, while -0.06 becomes -0.1 and keeps
    // it. Not a number draws nothing.
    EXPECT_EQ(countInk(-0.04), countInk(0));
    EXPECT_NE(countInk(-0.06), countInk(0.06));
    EXPECT_EQ(countInk(std::nan("")), 0);
}
