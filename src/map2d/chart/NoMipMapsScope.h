#pragma once

#include "foundation/irrlicht.h"

/// Textures that are made while it lives get no mip-maps.
class NoMipMapsScope {
public:
    explicit NoMipMapsScope(irr::video::IVideoDriver& driver)
        : driver_(driver), former_(driver.getTextureCreationFlag(irr::video::ETCF_CREATE_MIP_MAPS)) {
        driver_.setTextureCreationFlag(irr::video::ETCF_CREATE_MIP_MAPS, false);
    }
    ~NoMipMapsScope() { driver_.setTextureCreationFlag(irr::video::ETCF_CREATE_MIP_MAPS, former_); }
    NoMipMapsScope(const NoMipMapsScope&) = delete;
    NoMipMapsScope& operator=(const NoMipMapsScope&) = delete;

private:
    irr::video::IVideoDriver& driver_;
    const bool former_;
};
