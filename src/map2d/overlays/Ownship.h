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
    void render() const;

private:
    void drawNose(irr::core::vector2df from, double angleDeg) const;

    MapScene& scene_;
    irr::video::ITexture* const plane_;
    irr::video::ITexture* const nose_;
    irr::video::ITexture* const mark_;
    irr::video::ITexture* const bigMark_;
    ISensor::WarningLevel warning_ = ISensor::WRONG;
};
