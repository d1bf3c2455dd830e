/*
 * Draws a complete loading screen each time a step of the start is done. nextStep() adds to the
 * progress and draws at once, because no other loop is needed to show it. Layout derives all
 * places from the current screen size, then background, logo, bar and hints are painted in that
 * order within one frame. The hint is chosen once, in the constructor, so it stays the same from
 * step to step.
 */
#include "shell/LoadingProgressCallback.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/FlexibleFont.h"

using namespace irr;
using video::SColor;

constexpr std::array tips{
    L"Light and dark user interface modes can be selected in the General Setup",
    L"Download \"Terrain\" packages to get terrain visualizations (mountains, etc..).",
    L"Calibrate your sensors and don't move them during flight for best accuracy.",
    L"Arbitrary flight plans can be created as a sequence of procedures (Direct, Approach, etc..).",
    L"Worldwide terrain data needs ~30GB. Download only data for your area to save memory.",
    L"Download \"OSM\" (OpenStreetMap) packages to get Taxiways, Lakes, Rivers, Highways, etc..",
    L"Switch between North Up and Track Up by pressing the compass icon in the Moving Map.",
    L"Move the cross inside the Moving Map to select elements. It's distance is indicated at the bottom.",
    L"Calibrate for the installation error (difference of the aircraft vs sensor orientation).",
    L"Calibrate for the gyroscope bias (error in gyroscope measurements).",
    L"Zoom in to see more details in the Moving Map (Taxiways, POIs, Ground Geometry, ...).",
    L"Download \"POI\" packages to get Points of Interest (e.g. Cities, Peaks, Villages, ...).",
};
constexpr wchar_t rotationHint[] =
    L"Hint: Rotate your screen via \"General Setup\" or by restarting in the desired orientation.";

// The remainder picks the tip: with 12 tips, a time of 1000 ms gives 1000 % 12 = 4, the fifth one.
LoadingProgressCallback::LoadingProgressCallback(IrrlichtDevice& device, video::ITexture* logo,
                                                 video::ITexture* photo, float step, std::uint64_t timeMs)
    : device_(device),
      logo_(logo),
      photo_(photo),
      step_(step),
      hint_(std::wstring(L"Hint: ") + tips[timeMs % tips.size()]) {}

// On 1920 x 1080 the logo is min(1920, 2160) = 1920 wide and half as high, from y 60 to 1020. The
// bar runs from x 480 to 1440 and from y 945 to 978. The hints start at 60 + 0.68 * 960, cut to
// 712, and end where the bar begins, so they overlap only the empty part of the logo.
LoadingProgressCallback::Layout::Layout(core::dimension2du screen) {
    const core::dimension2di size(screen);
    const s32 middle = size.Width / 2;
    const s32 logoWidth = std::min(size.Width, 2 * size.Height);
    logo = {middle - logoWidth / 2, size.Height / 2 - logoWidth / 4, middle + logoWidth / 2,
            size.Height / 2 + logoWidth / 4};
    bar = {middle - size.Width / 4, 7 * size.Height / 8, middle + size.Width / 4,
           static_cast<s32>(size.Height * 7.25 * 0.125)};
    constexpr double emptyPartOfLogo = 0.68;  // the lettering ends above
    const double hintsTop = logo.UpperLeftCorner.Y + emptyPartOfLogo * logoWidth / 2;
    hints = {0, static_cast<s32>(hintsTop), size.Width, bar.UpperLeftCorner.Y};
}

core::recti LoadingProgressCallback::cover(core::dimension2du screen, core::dimension2du picture) {
    const core::dimension2d<f64> area(screen), original(picture);
    // The larger of the two scales leaves no strip uncovered. A 400 x 400 picture on a 1000 x 500
    // screen has scales of 2.5 and 1.25; with 2.5 it becomes 1000 x 1000 and reaches from y -250
    // to 750. Neither side of the picture may be 0.
    const core::dimension2d<f64> size =
        original * std::max(area.Width / original.Width, area.Height / original.Height);
    const auto round = [](f64 value) { return static_cast<s32>(std::lround(value)); };
    return {round((area.Width - size.Width) / 2), round((area.Height - size.Height) / 2),
            round((area.Width + size.Width) / 2), round((area.Height + size.Height) / 2)};
}

void LoadingProgressCallback::nextStep() {
    progress_ += step_;
    drawLoadingScreen();
}

void LoadingProgressCallback::drawLoadingScreen() {
    // Lets the device handle waiting system events even when nothing is drawn, and before the
    // window is asked whether it is active.
    device_.run();
    if (!logo_ || !device_.isWindowActive()) return;

    video::IVideoDriver& driver = *device_.getVideoDriver();
    // Asked for anew at each step, so a screen that was turned or resized gets a fitting layout.
    const core::dimension2du screen = driver.getScreenSize();
    const Layout layout(screen);
    engine::beginFrame(driver, 0xFF2E465B);
    drawPictures(screen, layout.logo);
    drawLoadingBar(device_, 0xC8FFFFFF, layout.bar, progress_);
    drawHints(layout.hints);
    driver.endScene();
}

void LoadingProgressCallback::drawPictures(core::dimension2du screen, const core::recti& logoArea) {
    video::IVideoDriver& driver = *device_.getVideoDriver();
    const auto draw = [&driver](video::ITexture* picture, const core::recti& area, bool transparent) {
        // The source area is in pixels of the original picture, whatever size the texture has in
        // memory.
        const core::recti all({0, 0}, core::dimension2di(picture->getOriginalSize()));
        driver.draw2DImage(picture, area, all, nullptr, nullptr, transparent);
    };
    // The filters smooth the scaled pictures. They apply to 2D drawing only while this material is
    // enabled, so it is switched off again at the end.
    driver.getMaterial2D().TextureLayer[0].BilinearFilter = true;
    driver.getMaterial2D().TextureLayer[0].TrilinearFilter = true;
    driver.enableMaterial2D();
    if (photo_) {
        draw(photo_, cover(screen, photo_->getOriginalSize()), false);
    } else {
        const SColor top = 0xFF476C8C, bottom = 0xFF233445;
        driver.draw2DRectangle(core::recti({0, 0}, core::dimension2di(screen)), top, top, bottom, bottom);
    }
    // Drawn after the background, with its alpha channel, so that this shows through.
    draw(logo_, logoArea, true);
    driver.enableMaterial2D(false);
}

static bool isBlank(wchar_t c) { return c == L' ' || c == L'\t'; }

/// The blank nearest to the middle, of two the right one. 0 when there is none.
static std::size_t findSplit(const std::wstring& line) {
    const std::size_t middle = line.size() / 2;
    // In "one two three" the middle is 6 and the blank at 7 is found at distance 1. The bound
    // keeps both indices inside the line and the left one above 0, so 0 is free to mean that there
    // is no blank. An empty line skips the loop.
    for (std::size_t distance = 0; distance < middle; ++distance) {
        if (isBlank(line[middle + distance])) return middle + distance;
        if (isBlank(line[middle - distance])) return middle - distance;
    }
    return 0;
}

std::vector<std::wstring> LoadingProgressCallback::wrap(const std::vector<std::wstring>& lines, u32 maxWidth,
                                                        const gui::IGUIFont& font) {
    std::vector<std::wstring> wrapped;
    for (const std::wstring& line : lines) {
        const std::size_t split = font.getDimension(line.c_str()).Width > maxWidth ? findSplit(line) : 0;
        if (split == 0) {
            wrapped.push_back(line);
            continue;
        }
        // The blank itself is dropped, so both halves are shorter than the line and the recursion
        // ends. A single word that is too wide stays whole.
        const auto halves = wrap({line.substr(0, split), line.substr(split + 1)}, maxWidth, font);
        wrapped.insert(wrapped.end(), halves.begin(), halves.end());
    }
    return wrapped;
}

void LoadingProgressCallback::drawHints(core::recti area) {
    // Until the settings are read there is only a font too small for this.
    auto* font = dynamic_cast<FlexibleFont*>(device_.getGUIEnvironment()->getSkin()->getFont());
    if (!font) return;

    const auto lineHeight = static_cast<s32>(font->getDimension(hint_.c_str()).Height);
    const auto lines = wrap({rotationHint, L"", hint_}, static_cast<u32>(area.getWidth()), *font);
    // Centres the block: four lines of 30 in an area 233 high starting at 712 leave (233 - 120) /
    // 2 = 56 above them, so the first is at 768. The empty line between the two hints counts as
    // well.
    s32 top = area.UpperLeftCorner.Y + (area.getHeight() - static_cast<s32>(lines.size()) * lineHeight) / 2;

    // The font is the skin's, shared with the rest of the user interface, so its defaults are kept
    // here and put back after drawing.
    const f32 borderSize = font->getDefaultBorderSize(), fatness = font->getDefaultFatness();
    font->setDefaultBorderSize(0.1f);
    font->setDefaultFatness(0.6f * fatness);
    for (const std::wstring& line : lines) {
        font->draw(line.c_str(), {0, top, area.LowerRightCorner.X, top + lineHeight}, 0xFFFFFFFF, true, true);
        top += lineHeight;
    }
    font->setDefaultBorderSize(borderSize);
    font->setDefaultFatness(fatness);
}
