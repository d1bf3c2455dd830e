/*
 * Draws a mostly transparent picture once with draw() and once with drawCutOut() and compares the
 * two frames pixel by pixel. A second test checks that the colour is not kept from an earlier
 * drawing of the same picture.
 */
#include "graphics/drawing/CutOut.h"

#include <cmath>

#include "graphics/Canvas.h"

using namespace irr;

class CutOutDrawing : public Canvas {
protected:
    /// Half clear: a ring, a hand and a spot at the edge.
    CutOutDrawing() {
        std::vector<u32> pixels;
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const double radius = std::hypot(x - size / 2, y - size / 2);
                // The spot is a single pixel at the left edge, easily lost when the clear parts
                // are cut away.
                const bool visible = (radius > 0.4 * size && radius < 0.48 * size) ||
                                     (std::abs(x - size / 2) < 3 && y < size / 2) || (x == 0 && y == 77);
                // Clear pixels are white too, so that filtering does not darken the edges.
                pixels.push_back(visible ? 0xFFFFFFFF : 0x00FFFFFF);
            }
        picture = texture("ring", {size, size}, pixels);
        // Repeating would let the spot at the left edge bleed into the right one.
        drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    }

    std::vector<u8> getPixels() const {
        std::vector<u8> pixels(size_t{1280} * 720);
        // One byte per pixel is enough, as white is drawn on black.
        glReadPixels(0, 0, 1280, 720, GL_RED, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    }

    static constexpr int size = 256;
    video::ITexture* picture;
};

TEST_F(CutOutDrawing, LooksLikeTheWholePicture) {
    // Smaller than the picture, as large, and larger.
    for (const float extent : {60.f, 256.f, 611.f})
        for (const float angle : {0.f, 33.f, 180.f}) {
            clear();
            drawer.draw(picture, core::vector2df(640, 360), {extent, extent}, angle, {0.5f, 0.5f});
            const std::vector<u8> whole = getPixels();
            clear();
            drawer.drawCutOut(picture, {640, 360}, {extent, extent}, angle, {0.5f, 0.5f});
            const std::vector<u8> cutOut = getPixels();
            int different = 0;
            for (std::size_t i = 0; i < whole.size(); ++i) different += std::abs(whole[i] - cutOut[i]) > 8;
            EXPECT_EQ(different, 0) << extent << " pixels, turned by " << angle;
        }
}

TEST_F(CutOutDrawing, TakesTheColourOfEachDrawing) {
    for (const video::SColor color : {0xFFFF0000, 0xFF00FF00}) {
        drawer.setColor(color);
        drawer.drawCutOut(picture, {0, 0}, {256, 256}, 0, {0, 0});
        // This point lies on the hand, 68 pixels above the centre and well inside the ring.
        EXPECT_TRUE(isNear(window.pixel(128, 60), color));
    }
}
