#pragma once

#include "map2d/MapScene.h"
#include "sensors/core/ISensor.h"

class MapMotion;

/// The own aircraft: takes its place and track from the sensors, and draws it with its line ahead.
class Ownship {
public:
    explicit Ownship(MapScene& scene);

    /// Without a position the map stays where it is.
    void readSensors(MapMotion& motion);
    /// The line ahead, if the user wants it.
    void renderNose() const;
    void render() const;
    /// Once more over those nearby, who stay in sight.
    void renderFaintly() const;
    /// Of its symbol, in pixels of the panel.
    irr::core::recti getPlace() const;

private:
    void draw(irr::u32 alpha) const;
    irr::core::vector2df getPoint() const;
    double getAngleDeg() const { return scene_.view.getTrack() - scene_.view.getTopTrack(); }

    MapScene& scene_;
    irr::video::ITexture* const plane_;
    irr::video::ITexture* const nose_;
    irr::video::ITexture* const mark_;
    irr::video::ITexture* const bigMark_;
    ISensor::WarningLevel warning_ = ISensor::WRONG;
};
