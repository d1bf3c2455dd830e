// Finishes the drawings of media/art and paints landscapes, for the build.

#include <cstdio>
#include <string_view>
#include <vector>

#include "Tile.h"
#include "foundation/Counted.h"
#include "landscape.h"

namespace {

constexpr const char* Usage =
    "pictures bleed DRAWING.png PICTURE      makes it fit for textures\n"
    "pictures landscape SCENE PICTURE        paints 1920 x 1080 pixels\n"
    "pictures landscape SCENE FRONT PICTURE  paints what lies behind the drawing FRONT\n"
    "pictures grain PICTURE                  paints light grains that repeat without a seam\n";

constexpr irr::u32 JpegQuality = 90;

using irr::u32;

using Device = Counted<irr::IrrlichtDevice>;
using Image = Counted<irr::video::IImage>;

// The null driver needs no window, yet still loads, creates and writes images, which is all that
// the tasks ask of it.
Device openWithoutDisplay() {
    irr::SIrrlichtCreationParameters parameters;
    parameters.DriverType = irr::video::EDT_NULL;
    parameters.LoggingLevel = irr::ELL_ERROR;
    return Device(irr::createDeviceEx(parameters));
}

/// Gives each transparent pixel the colour of a visible one nearby; it stays transparent.
/// Without this, smaller versions of a texture get a rim in the colour that nobody was meant to see.
void bleed(irr::video::IImage& image) {
    using Point = irr::core::position2di;
    // Lies so far outside that, in pictures of up to 10000 pixels each way, any visible pixel is
    // nearer.
    const Point None(-10000, -10000);
    const int width = int(image.getDimension().Width);
    const int height = int(image.getDimension().Height);

    // Pixels hand on which visible one they know: first down the picture, then up.
    std::vector<Point> nearest;
    // Filled row by row, as the index in known expects.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            nearest.push_back(image.getPixel(u32(x), u32(y)).getAlpha() != 0 ? Point(x, y) : None);
    const auto known = [&](int x, int y) -> Point& { return nearest[std::size_t(y * width + x)]; };
    const auto ask = [&](int x, int y, int right, int down) {
        if (x + right < 0 || x + right >= width || y + down < 0 || y + down >= height) return;
        const Point here(x, y);
        const Point other = known(x + right, y + down);
        // A visible pixel knows itself at distance 0, and nothing is less than that, so it never
        // takes over another.
        if (here.getDistanceFromSQ(other) < here.getDistanceFromSQ(known(x, y))) known(x, y) = other;
    };
    // Each row first asks the one finished before it, above on the way down and below on the way
    // up. The sweeps to the right and to the left then carry an answer along the whole row, which
    // a single sweep could do in one direction only.
    for (const int step : {1, -1}) {
        for (int i = 0; i < height; ++i) {
            const int y = step > 0 ? i : height - 1 - i;
            for (int x = 0; x < width; ++x)
                for (const int right : {-1, 0, 1}) ask(x, y, right, -step);
            for (int x = 0; x < width; ++x) ask(x, y, -1, 0);
            for (int x = width - 1; x >= 0; --x) ask(x, y, 1, 0);
        }
    }

    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Point source = known(x, y);
            // Visible pixels keep their colour, which also means that no source changes while
            // others still copy from it. None is left only when the whole picture is transparent.
            if (source == Point(x, y) || source == None) continue;
            irr::video::SColor colour = image.getPixel(u32(source.X), u32(source.Y));
            // The copied colour brings the alpha of its visible source, which would make this
            // pixel appear.
            colour.setAlpha(0);
            image.setPixel(u32(x), u32(y), colour);
        }
    }
}

bool bleedFile(irr::video::IVideoDriver& driver, const char* from, const char* to) {
    const Image image(driver.createImageFromFile(from));
    if (!image) return false;
    // Pictures in any other format are written out without this step.
    if (image->getColorFormat() == irr::video::ECF_A8R8G8B8) bleed(*image);
    return driver.writeImageToFile(image.get(), to);
}

// Without a front, the picture gets 1920 x 1080 pixels; with one, it takes the size of the
// drawing, so that both can be laid over each other pixel by pixel. Nothing is written when the
// scene or the drawing cannot be read.
bool paintFile(irr::video::IVideoDriver& driver, const char* from, const char* front, const char* to) {
    Scene scene;
    const Image drawing(front ? driver.createImageFromFile(front) : nullptr);
    if (!readScene(from, scene) || (front && !drawing)) return false;
    const irr::core::dimension2du size =
        drawing ? drawing->getDimension() : irr::core::dimension2du(1920, 1080);
    const Image image(driver.createImage(irr::video::ECF_R8G8B8, size));
    paintLandscape(scene, *image);
    for (u32 y = 0; drawing && y < size.Height; ++y) {
        for (u32 x = 0; x < size.Width; ++x) {
            const irr::video::SColor colour = drawing->getPixel(x, y);
            const float share = float(colour.getAlpha()) / 255;
            // The share belongs to the drawing: an alpha of 255 hides the landscape, 0 shows it
            // alone, and 51 mixes a fifth of the drawing with four fifths of the landscape.
            image->setPixel(x, y, colour.getInterpolated(image->getPixel(x, y), share));
        }
    }
    return driver.writeImageToFile(image.get(), to, JpegQuality);
}

bool paintGrain(irr::video::IVideoDriver& driver, const char* to) {
    // With 32 hills to a side of 512, the largest grains are 16 pixels wide.
    const Tile grain = fractalTile(512, 32, 4, 1);
    const auto side = u32(grain.side());
    const Image image(driver.createImage(irr::video::ECF_R8G8B8, {side, side}));
    for (u32 y = 0; y < side; ++y) {
        for (u32 x = 0; x < side; ++x) {
            // The 0.3 lifts the darkest grey from 150 to 181, and grain from 0.7 upwards becomes
            // plain white.
            const auto grey = u32(mix(150, 255, clamped(0.3F + grain[grain.cell(int(x), int(y))])));
            image->setPixel(x, y, {255, grey, grey, grey});
        }
    }
    return driver.writeImageToFile(image.get(), to, JpegQuality);
}

}  // namespace

// Returns 0 when the picture was written, 1 when the device or the task failed, and 2 for a call
// that fits no task. The device is opened before the task is looked at, so without one even a
// wrong call ends with 1.
int main(int count, char** arguments) {
    const std::string_view task = count > 1 ? arguments[1] : "";
    const Device device = openWithoutDisplay();
    if (!device) return 1;
    irr::video::IVideoDriver& driver = *device->getVideoDriver();
    bool done = false;
    if (task == "bleed" && count == 4) {
        done = bleedFile(driver, arguments[2], arguments[3]);
    } else if (task == "landscape" && (count == 4 || count == 5)) {
        // The picture is always the last argument; a fifth one moves it back and puts the front in
        // its former place.
        done = paintFile(driver, arguments[2], count == 5 ? arguments[3] : nullptr, arguments[count - 1]);
    } else if (task == "grain" && count == 3) {
        done = paintGrain(driver, arguments[2]);
    } else {
        std::fputs(Usage, stderr);
        return 2;
    }
    if (!done) std::fprintf(stderr, "pictures: cannot make %s\n", arguments[count - 1]);
    return done ? 0 : 1;
}
