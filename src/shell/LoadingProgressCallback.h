#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/clock.h"
#include "foundation/irrlicht.h"
#include "shell/IProgressCallback.h"

/// The screen that the user sees while the program starts: a photo, the logo, how far it has come and a hint.
class LoadingProgressCallback : public IProgressCallback {
public:
    /// `step` is the part of the whole that each step does. Without a logo nothing is drawn, without a photo
    /// a plain background. The time chooses the hint.
    LoadingProgressCallback(irr::IrrlichtDevice& device, irr::video::ITexture* logo,
                            irr::video::ITexture* photo, float step, std::uint64_t timeMs = getMilliSecs());

    /// Draws the whole screen at once.
    void nextStep() override;

    const std::wstring& getHint() const { return hint_; }

    /// Where things are on a screen of that size.
    struct Layout {
        explicit Layout(irr::core::dimension2du screen);
        irr::core::recti logo, bar, hints;
    };

    /// The picture scaled to cover the screen, beyond which two of its sides may reach.
    static irr::core::recti cover(irr::core::dimension2du screen, irr::core::dimension2du picture);

    /// Halves each line that is too wide at the blank nearest to its middle, as long as there is one.
    static std::vector<std::wstring> wrap(const std::vector<std::wstring>& lines, irr::u32 maxWidth,
                                          const irr::gui::IGUIFont& font);

private:
    void drawLoadingScreen();
    void drawPictures(irr::core::dimension2du screen, const irr::core::recti& logoArea);
    void drawHints(irr::core::recti area);

    irr::IrrlichtDevice& device_;
    irr::video::ITexture* const logo_;  // the driver's, as is the photo
    irr::video::ITexture* const photo_;
    const float step_;
    float progress_ = 0;
    const std::wstring hint_;
};
