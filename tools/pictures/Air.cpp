/*
 * Works out the light of the sky in a direction, and what the air makes of the light of a spot on
 * its way to the eye. sky() blends glow() into the zenith's colour and adds stars and sun before
 * withClouds() covers them. through() lays first mist and then haze over a spot, both by the
 * density that thickness() averages along the way. What the haze takes is replaced by glow(), so
 * far land fades into the colour of the horizon.
 */
#include "Air.h"

#include <cmath>

#include "relief.h"

// Gives a vector of length 1 with X east, Y up and Z north, from angles in degrees. Bearing 90 at
// height 0 is (1, 0, 0).
Vector pointTo(float bearing, float height) {
    const float east = std::sin(bearing * irr::core::DEGTORAD);
    const float north = std::cos(bearing * irr::core::DEGTORAD);
    const float level = std::cos(height * irr::core::DEGTORAD);
    return {level * east, std::sin(height * irr::core::DEGTORAD), level * north};
}

Air::Air(const Scene& scene)
    : toSun(pointTo(scene.sunBearing, scene.sunHeight)),
      eye(scene.east * TileMetres, scene.altitude, scene.north * TileMetres),
      scene_(scene) {}

/// The haze at the horizon, which also lies over all that is far away.
Light Air::glow(const Vector& direction) const {
    // Cut off at 0, because the even powers below would otherwise make a second halo opposite the
    // sun.
    const float sunwards = std::max(direction.dotProduct(toSun), 0.0F);
    const float halo = 0.2F * std::pow(sunwards, 6.0F) + 0.5F * std::pow(sunwards, 60.0F);
    return scene_.haze + scene_.sun * (halo * scene_.glow);
}

Light Air::sky(const Vector& direction) const {
    const float up = std::max(direction.Y, 0.0F);
    const float sunwards = std::max(direction.dotProduct(toSun), 0.0F);
    // The bounds are cosines, of about 0.36° and 0.28° away from the middle of the sun.
    const float disc = rising(0.99998F, 0.999988F, sunwards);
    const Light light = mix(glow(direction), scene_.zenith, 1 - std::exp(-up * 6.5F)) + stars(direction) +
                        scene_.sun * (12 * disc + 0.8F * std::pow(sunwards, 3000.0F));
    return withClouds(light, direction);
}

Light Air::stars(const Vector& direction) const {
    if (scene_.stars <= 0) return {};
    const float x = direction.X / (1 + direction.Y) * 700;
    const float z = direction.Z / (1 + direction.Y) * 700;
    const float magnitude = randomAt(int(std::floor(x)), int(std::floor(z)), 3) - 0.994F;
    if (magnitude <= 0) return {};
    // The light reaches 0 at about 0.45 from the middle of the cell, so a star isn't cut off at
    // the cell's edge.
    const float off = std::hypot(x - std::floor(x) - 0.5F, z - std::floor(z) - 0.5F);
    return Light(0.9F, 0.95F, 1) * (scene_.stars * magnitude * 320 * clamped(1 - 2.2F * off) * direction.Y);
}

Light Air::withClouds(const Light& sky, const Vector& direction) const {
    if (scene_.clouds <= 0 || direction.Y < 0.005F) return sky;
    const auto density = [&](float east, float north) {
        const float shape =
            0.7F * grain.quick(east * 0.03F, north * 0.03F) + 0.3F * grain.quick(east * 0.11F, north * 0.11F);
        return rising(1 - scene_.clouds, 1.25F - scene_.clouds, shape * 1.25F - 0.1F);
    };
    // Where the view meets a flat layer overhead. The 0.03 keeps the places near the horizon from
    // running off without end.
    const float x = direction.X / (direction.Y + 0.03F);
    const float z = direction.Z / (direction.Y + 0.03F);
    // Cloud that lies a step towards the sun shades this one.
    const float shade = 0.6F * density(x + toSun.X * 0.7F, z + toSun.Z * 0.7F);
    const float sunwards = std::max(direction.dotProduct(toSun), 0.0F);
    const Light cloud =
        scene_.sun * (0.55F + 0.5F * std::pow(sunwards, 8.0F)) * (1 - shade) + scene_.zenith * 0.6F;
    return mix(sky, mix(cloud, glow(direction), std::exp(-direction.Y * 12)),
               0.85F * density(x, z) * clamped(direction.Y * 25));
}

/// How dense a layer that thins out upwards is on average between the eye and a height; 1 at its top.
float Air::thickness(float height, float top, float depth) const {
    // The cap keeps exp() from overflowing far below the top.
    const auto at = [&](float y) { return std::exp(std::min((top - y) / depth, 20.0F)); };
    const float way = (eye.Y - height) / depth;
    // The exact mean of the curve between both heights: from the top to one depth above it, 1 -
    // 1/e or about 0.63. A nearly level view would come to 0 / 0 and takes the density at its
    // height.
    return std::abs(way) < 0.001F ? at(height) : (at(height) - at(eye.Y)) / way;
}

/// The upper side of the mist has soft hills, which the sun lights from one side.
Light Air::withMist(const Light& light, const Spot& spot) const {
    if (scene_.mist <= 0) return light;
    // The share of the way that lies above the mist: from 3000 over mist at 1000 down to 0, two
    // thirds.
    const float reach = clamped((eye.Y - scene_.mist) / std::max(eye.Y - spot.place.Y, 1.0F));
    const Vector surface = eye + spot.direction * (reach * spot.distance);
    const auto hill = [&](float sunwards) {
        return grain.quick((surface.X + toSun.X * sunwards) / 14000,
                           (surface.Z + toSun.Z * sunwards) / 14000);
    };
    const float height = hill(0) - 0.5F;
    // A slope that falls towards the sun has a lower point 260 m that way, and so gets more light.
    const float lit = clamped(0.6F + height + 2.5F * (hill(0) - hill(260)));
    const Light white = scene_.sun * (0.55F * lit) + scene_.haze * 0.45F + scene_.zenith * 0.3F;
    const float top = scene_.mist + height * scene_.mistDepth * 3;
    const float way = spot.distance / 900 * thickness(spot.place.Y, top, scene_.mistDepth);
    return mix(light, white, 1 - std::exp(-way));
}

Light Air::through(const Light& light, const Spot& spot) const {
    const float way = spot.distance / scene_.sight * thickness(spot.place.Y, 0, 2500);
    // The three parts fade at different rates, which tints what is far away: at a way of 1, about
    // 45, 33 and 20 per cent pass.
    const Light passing(std::exp(-way * 0.8F), std::exp(-way * 1.1F), std::exp(-way * 1.6F));
    return withMist(light, spot) * passing + glow(spot.direction) * (Light(1, 1, 1) - passing);
}
