#pragma once

#include <string>

#include "map2d/MapScene.h"
#include "panels/PanelText.h"

/// What helps to read a free map: the cross in its middle, how far that is from the aircraft, and a scale.
class FreeModeTools {
public:
    explicit FreeModeTools(const MapScene& scene);

    void render(bool overElement);
    /// Of the readout and the scale at the panel's lower edge, in pixels.
    int getHeight() const;

private:
    irr::core::dimension2di drawDistance();
    void drawScaleBar(irr::core::dimension2di readout);

    const MapScene& scene_;
    PanelText text_;
    irr::video::ITexture* const cross_;
    irr::video::ITexture* const greenCross_;
    std::wstring line_;  // kept for its storage
};

/// The round length from 0.1 to 1000 that is nearest; of two as near, the smaller.
double chooseScaleLength(double wanted);
