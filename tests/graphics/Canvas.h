#pragma once

#include <GL/gl.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <ostream>
#include <vector>

#include "graphics/drawing/Drawer2D.h"
#include "support/TestWindow.h"

/// The smallest rectangle around pixels, and how many of its pixels they are.
struct Lit {
    int left = 0, top = 0, right = 0, bottom = 0;  // right and bottom are the first dark ones
    int pixels = 0;

    bool operator==(const Lit&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Lit& lit) {
        return out << lit.pixels << " pixels in x " << lit.left << " to " << lit.right << ", y " << lit.top
                   << " to " << lit.bottom;
    }
};

/// All pixels of the rectangle.
inline Lit filled(int left, int top, int right, int bottom) {
    return {left, top, right, bottom, (right - left) * (bottom - top)};
}

/// A black frame of 1280 × 720 to draw on.
class Canvas : public testing::Test {
protected:
    Canvas() {
        clear();
        clear();  // the frame after a resize still has the old size
    }
    ~Canvas() override { window.driver.endScene(); }

    void clear() {
        if (begun_) window.driver.endScene();
        begun_ = true;
        engine::beginFrame(window.driver, irr::video::SColor(255, 0, 0, 0));
    }

    /// The pixels of the frame that are not black.
    Lit lit() {
        const int width = 1280, height = 720;
        std::vector<irr::u32> pixels(size_t{width} * height);
        glReadPixels(0, 0, width, height, GL_BGRA, GL_UNSIGNED_BYTE, pixels.data());
        Lit lit{width, height, 0, 0, 0};
        for (int row = 0; row < height; ++row)
            for (int x = 0; x < width; ++x)
                if (pixels[size_t(row) * width + x] & 0xFFFFFF) {
                    const int y = height - 1 - row;
                    lit = {std::min(lit.left, x), std::min(lit.top, y), std::max(lit.right, x + 1),
                           std::max(lit.bottom, y + 1), lit.pixels + 1};
                }
        return lit.pixels ? lit : Lit{};
    }

    /// A texture of the given pixels, row by row.
    irr::video::ITexture* texture(const char* name, irr::core::dimension2du size,
                                  std::vector<irr::u32> pixels) {
        irr::video::IImage* image =
            window.driver.createImageFromData(irr::video::ECF_A8R8G8B8, size, pixels.data(), true, false);
        irr::video::ITexture* texture = window.driver.addTexture(name, image);
        image->drop();
        return texture;
    }

    TestWindow window{{1280, 720}};
    Drawer2D drawer{window.device};

private:
    bool begun_ = false;
};
