// Finishes the pictures that the build draws from media/art.
//   pictures bleed IN.png OUT.png

#include <cstdio>
#include <limits>
#include <memory>
#include <string_view>
#include <vector>

#include "foundation/irrlicht.h"

namespace {

using irr::u32;

// Irrlicht counts references, so its objects are given back with drop() and not deleted.
struct Drop {
    void operator()(irr::IReferenceCounted* object) const { object->drop(); }
};
using Device = std::unique_ptr<irr::IrrlichtDevice, Drop>;
using Image = std::unique_ptr<irr::video::IImage, Drop>;

// The null driver needs no window, so this runs on a build machine without a display. The pointer
// is empty when no device can be made.
Device openWithoutDisplay() {
    irr::SIrrlichtCreationParameters parameters;
    parameters.DriverType = irr::video::EDT_NULL;
    parameters.LoggingLevel = irr::ELL_ERROR;
    return Device(irr::createDeviceEx(parameters));
}

/// Gives each transparent pixel the colour of the nearest visible one; it stays transparent.
/// Without this, smaller versions of a texture get a rim in the colour that nobody was meant to see.
void bleed(irr::video::IImage& image) {
    constexpr int None = -1;
    const int width = int(image.getDimension().Width);
    const int height = int(image.getDimension().Height);
    const auto visible = [&](int x, int y) { return image.getPixel(u32(x), u32(y)).getAlpha() != 0; };

    // The nearest visible row within the pixel's own column.
    std::vector<int> nearestRow(std::size_t(width) * std::size_t(height), None);
    const auto row = [&](int x, int y) -> int& { return nearestRow[std::size_t(y * width + x)]; };
    // Going down finds the nearest visible row above, going up replaces it where the one below is
    // nearer. With rows 2 and 8 visible, row 5 is as far from both and keeps 2, while row 6 takes
    // 8. A visible pixel gets its own row, and a column without any stays None.
    for (int x = 0; x < width; ++x) {
        for (int y = 0, last = None; y < height; ++y) {
            if (visible(x, y)) last = y;
            row(x, y) = last;
        }
        for (int y = height - 1, last = None; y >= 0; --y) {
            if (visible(x, y)) last = y;
            if (last != None && (row(x, y) == None || last - y < y - row(x, y))) row(x, y) = last;
        }
    }

    // Writes only transparent pixels and takes colours only from visible ones, so the order of the
    // pixels doesn't matter.
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (row(x, y) == y) continue;
            int nearest = std::numeric_limits<int>::max();
            irr::video::SColor colour(0);
            // Goes outwards and stops when the sideways distance alone is no better than the best
            // hit. After one at 3 across and 4 down, 25 when squared, dx ends at 4.
            for (int dx = 0; dx < width && dx * dx < nearest; ++dx) {
                for (const int column : {x - dx, x + dx}) {
                    if (column < 0 || column >= width || row(column, y) == None) continue;
                    const int dy = row(column, y) - y;
                    if (dx * dx + dy * dy >= nearest) continue;
                    nearest = dx * dx + dy * dy;
                    colour = image.getPixel(u32(column), u32(row(column, y)));
                }
            }
            // Without any visible pixel the colour is still 0 here, and the whole image becomes
            // transparent black.
            colour.setAlpha(0);
            image.setPixel(u32(x), u32(y), colour);
        }
    }
}

bool bleedFile(const char* from, const char* to) {
    // Declared before the image, so that the image is dropped first.
    const Device device = openWithoutDisplay();
    if (!device) return false;
    irr::video::IVideoDriver& driver = *device->getVideoDriver();
    const Image image(driver.createImageFromFile(from));
    if (!image) return false;
    // A picture in another format is written as it was read.
    if (image->getColorFormat() == irr::video::ECF_A8R8G8B8) bleed(*image);
    return driver.writeImageToFile(image.get(), to);
}

}  // namespace

int main(int count, char** arguments) {
    // The count includes the program's own name. A picture that fails gives 1, a call that isn't
    // understood 2.
    if (count == 4 && std::string_view(arguments[1]) == "bleed") {
        if (bleedFile(arguments[2], arguments[3])) return 0;
        std::fprintf(stderr, "pictures: cannot turn %s into %s\n", arguments[2], arguments[3]);
        return 1;
    }
    std::fputs("usage: pictures bleed IN.png OUT.png\n", stderr);
    return 2;
}
