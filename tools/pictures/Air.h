#pragma once

#include "Scene.h"
#include "Tile.h"

/// A direction, from degrees clockwise from north and above the horizon.
Vector pointTo(float bearing, float height);

/// The sky, and what lies between the eye and the ground.
class Air {
public:
    /// Keeps the scene.
    explicit Air(const Scene& scene);

    Light sky(const Vector& direction) const;

    /// What arrives of the light that leaves a spot, with that of the haze and mist before it.
    Light through(const Light& light, const Spot& spot) const;

    const Vector toSun;
    const Vector eye;
    const Tile grain = fractalTile(512, 8, 6, 5);  // gives clouds, plants and rocks their shapes

private:
    Light glow(const Vector& direction) const;
    Light stars(const Vector& direction) const;
    Light withClouds(const Light& sky, const Vector& direction) const;
    float thickness(float height, float top, float depth) const;
    Light withMist(const Light& light, const Spot& spot) const;

    const Scene& scene_;
};
