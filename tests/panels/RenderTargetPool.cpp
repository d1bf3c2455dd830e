/*
 * Requests render targets for several owners and checks when they get the same texture and when it
 * is freed. A user of a texture is known by an address and a number. Two users share a texture if
 * they want the same size and differ in both.
 */
#include "panels/RenderTargetPool.h"

#include <set>

#include "support/TestWindow.h"

using namespace irr;

class RenderTargets : public testing::Test {
protected:
    TestWindow window;
    RenderTargetPool pool{window.driver};
    const char panels[3] = {};  // whose addresses count
    const char &first = panels[0], &second = panels[1], &third = panels[2];
};

TEST_F(RenderTargets, AreSharedByThoseWhoCannotMixThemUp) {
    video::ITexture* const texture = pool.requestRTT(&first, 0, 256);
    ASSERT_TRUE(texture);
    EXPECT_TRUE(texture->isRenderTarget());
    EXPECT_EQ(texture->getOriginalSize(), core::dimension2du(256, 256));

    EXPECT_EQ(pool.requestRTT(&second, 1, 256), texture);
    EXPECT_NE(pool.requestRTT(&third, 0, 256), texture) << "the same number";
    EXPECT_NE(pool.requestRTT(&first, 2, 256), texture) << "the same owner";
    EXPECT_NE(pool.requestRTT(&third, 3, 512), texture) << "another size";
    EXPECT_EQ(pool.requestRTT(&third, 5, 0), nullptr);
}

TEST_F(RenderTargets, LastAsLongAsAnybodyUsesThem) {
    const u32 before = window.driver.getTextureCount();
    video::ITexture* const texture = pool.requestRTT(&first, 0, 128);
    EXPECT_EQ(pool.requestRTT(&second, 1, 128), texture);
    pool.removeRequest(texture, &first, 0);
    // Giving it back twice must not cost the second user its share, so the texture stays.
    pool.removeRequest(texture, &first, 0);
    pool.removeRequest(nullptr, &second, 1);
    EXPECT_EQ(window.driver.getTextureCount(), before + 1);
    pool.removeRequest(texture, &second, 1);
    EXPECT_EQ(window.driver.getTextureCount(), before);
    // The texture no longer exists here, so the pool may compare the pointer but must not follow
    // it.
    pool.removeRequest(texture, &second, 1);
}
