#pragma once

#include "gui/toolkit/BeautifulGUIImage.h"

/// A picture that turns about its middle, to show that something is being done.
class SpinningGUIImage : public BeautifulGUIImage {
public:
    /// `frequency` is in turns per second; negative ones turn clockwise.
    SpinningGUIImage(irr::gui::IGUIEnvironment* environment, Drawer2D& drawer, irr::video::ITexture* texture,
                     double frequency, const ElementOptions& options, irr::video::SColor color = 0xFFFFFFFF)
        : BeautifulGUIImage(environment, drawer, texture, options, color), frequency_(frequency) {}

    void setFrequency(double frequency) { frequency_ = frequency; }

protected:
    void drawPicture(Drawer2D& drawer, irr::video::ITexture* texture, const irr::core::recti& place) override;

private:
    double frequency_;
};
