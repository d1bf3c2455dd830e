/*
 * Works out the light that leaves a spot of land or water towards the eye. The constructor carves
 * the heights once, then marches over them towards the sun, so that later calls only look up both
 * in repeating tiles. lightFrom sends low spots to the lake unless fields are on; elsewhere it
 * bends the slope with finer folds, weighs sun, cloud and sky, multiplies them by the ground's
 * colour and adds the lamps. Scene and air are kept by reference and must outlive the object.
 */
#include "Ground.h"

#include <cmath>
#include <iterator>
#include <limits>

#include "relief.h"

// castShadows reads land_ through heightAt, so the class has to declare land_ before sunlit_:
// members are built in the order of their declaration.
Ground::Ground(const Scene& scene, const Air& air)
    : scene_(scene),
      air_(air),
      land_(carveRelief(std::uint32_t(scene.land), scene.water, scene.peaks)),
      sunlit_(castShadows()) {}

float Ground::heightAt(float x, float z) const { return land_.quick(x / TileMetres, z / TileMetres); }

// The pattern repeats after the given metres, and its largest hills are an eighth of that wide:
// 1125 m for 9000.
float Ground::grainAt(const Vector& place, float metres) const {
    return air_.grain.quick(place.X / metres, place.Z / metres);
}

Tile Ground::castShadows() const {
    constexpr float Reach = 15000;
    const float across = std::hypot(air_.toSun.X, air_.toSun.Z);
    // Scaled to a horizontal length of 1, so that way counts metres over the ground and Y is the
    // climb for each of them. The limit of 0.02 keeps the ray climbing when the sun is at the
    // horizon or below.
    const Vector toSun(air_.toSun.X / across, std::max(air_.toSun.Y, 0.02F) / across, air_.toSun.Z / across);
    Tile light(512);
    const float cellMetres = TileMetres / float(light.side());
    for (int row = 0; row < light.side(); ++row) {
        for (int column = 0; column < light.side(); ++column) {
            const float x = (float(column) + 0.5F) * cellMetres;
            const float z = (float(row) + 0.5F) * cellMetres;
            const float height = heightAt(x, z) + 15;
            float free = 1;
            for (float way = cellMetres; free > 0 && way < Reach; way *= 1.08F) {
                const float ray = height + way * toSun.Y;
                if (ray > scene_.peaks) break;
                // Dividing the clearance by the way softens the edge of far shadows: 2800 m away,
                // a ray 100 m above the land gives 1, one that just touches it 0.5, and one 100 m
                // below it 0.
                free =
                    std::min(free, 0.5F + 14 * (ray - heightAt(x + way * toSun.X, z + way * toSun.Z)) / way);
            }
            light[light.cell(column, row)] = std::max(free, 0.0F);
        }
    }
    return light;
}

/// How the land rises towards the east (X) and the north (Z).
Vector Ground::slopeAt(const Vector& place) const {
    constexpr float Step = 40;
    return Vector(heightAt(place.X + Step, place.Z) - heightAt(place.X - Step, place.Z), 0,
                  heightAt(place.X, place.Z + Step) - heightAt(place.X, place.Z - Step)) /
           (2 * Step);
}

/// Adds finer folds to a slope than the land has cells, as far as they can be told apart.
Vector Ground::withFolds(const Vector& slope, const Spot& spot) const {
    Vector result = slope;
    // Level ground gets no folds; they reach full strength at a slope of about 0.58.
    const float steepness = clamped(slope.getLengthSQ() * 3);
    for (const float metres : {3000.0F, 900.0F, 270.0F}) {
        const float step = metres / 200;
        // Small folds fade first: those of 270 m weaken beyond 3780 m, those of 3000 m only beyond
        // 42 km.
        const float strength = 16 * steepness * clamped(metres * 14 / spot.distance);
        const float here = grainAt(spot.place, metres);
        result.X += strength * (grainAt(spot.place + Vector(step, 0, 0), metres) - here);
        result.Z += strength * (grainAt(spot.place + Vector(0, 0, step), metres) - here);
    }
    return result;
}

Light Ground::lightFrom(const Spot& spot) const {
    // With fields, low ground is not water but goes on to plants, which lays crops on it.
    if (spot.place.Y < 1 && scene_.fields == 0) return lake(spot);
    const Vector slope = slopeAt(spot.place);
    const Vector folds = withFolds(slope, spot);
    const Vector normal = Vector(-folds.X, 1, -folds.Z).normalize();
    const float steepness = mix(slope.getLength(), folds.getLength(), 0.35F);

    const float cloud = clamped(scene_.clouds * 2) * rising(0.5F, 0.6F, grainAt(spot.place, 21000));
    const float sun = std::max(normal.dotProduct(air_.toSun), 0.0F) * (1 - 0.7F * cloud) *
                      sunlit_.quick(spot.place.X / TileMetres, spot.place.Z / TileMetres);
    const Light fromSky = (scene_.zenith * 0.7F + scene_.haze * 0.5F) * (0.55F + 0.45F * normal.Y);
    return plants(spot, steepness) * (scene_.sun * (2.6F * sun) + fromSky) + lamps(spot, steepness);
}

/// The colour of what covers the ground: plants, rock or snow.
Light Ground::plants(const Spot& spot, float steepness) const {
    const Light meadow(0.075F, 0.1F, 0.03F);
    const Light forest(0.016F, 0.03F, 0.013F);
    const Light heath(0.1F, 0.09F, 0.05F);
    const Light rock(0.15F, 0.135F, 0.12F);
    const Light snow(0.82F, 0.86F, 0.92F);

    const float large = grainAt(spot.place, 9000);
    const float small = grainAt(spot.place, 1300);
    const float fine = mix(0.5F, grainAt(spot.place, 160), clamped(6000 / spot.distance));
    const float steep = steepness + 0.5F * (small - 0.5F);
    // Shifting the height by up to 380 m either way keeps the borders of trees and snow from
    // following a level line.
    const float height = spot.place.Y + 500 * (large - 0.5F) + 260 * (small - 0.5F);

    Light colour = mix(meadow, forest, rising(0.4F, 0.5F, (small + large) / 2 + 0.35F * (steep - 0.25F)));
    colour = mix(colour, heath, rising(scene_.trees - 250, scene_.trees + 100, height));
    // Rock starts at a steepness of 0.75, but from the snow line upwards already at 0.5. Each
    // layer covers those mixed in before it, so the order matters.
    colour = mix(colour, rock * (0.7F + 0.6F * fine),
                 rising(0.75F, 1, steep + 0.25F * rising(scene_.trees, scene_.snow, height)));
    // The limits are reversed: snow lies fully up to a steepness of 0.85 and not at all from 1.25.
    colour = mix(colour, snow, rising(scene_.snow, scene_.snow + 350, height) * rising(1.25F, 0.85F, steep));
    colour *= 0.8F + 0.4F * fine;
    return scene_.fields > 0 ? mix(fields(spot), colour, rising(0.05F, 0.12F, steep)) : colour;
}

/// Each village has laid out its fields in another direction.
Light Ground::fields(const Spot& spot) const {
    constexpr float VillageMetres = 2600;
    constexpr float Length = 420;
    constexpr float Width = 130;
    const Light crops[] = {{0.06F, 0.1F, 0.025F}, {0.05F, 0.075F, 0.02F}, {0.11F, 0.12F, 0.04F},
                           {0.17F, 0.14F, 0.06F}, {0.09F, 0.065F, 0.04F}, {0.03F, 0.05F, 0.018F}};

    const int column = int(std::floor(spot.place.X / VillageMetres));
    const int row = int(std::floor(spot.place.Z / VillageMetres));
    float nearest = std::numeric_limits<float>::max();
    float direction = 0;
    for (int j = row - 1; j <= row + 1; ++j) {
        for (int i = column - 1; i <= column + 1; ++i) {
            // The village takes the height of the spot, so that only the distance over the ground
            // decides which one is nearest.
            const Vector village((float(i) + randomAt(i, j, 21)) * VillageMetres, spot.place.Y,
                                 (float(j) + randomAt(i, j, 22)) * VillageMetres);
            const float distance = village.getDistanceFromSQ(spot.place);
            if (distance >= nearest) continue;
            nearest = distance;
            direction = 3 * randomAt(i, j, 23);
        }
    }

    const float sine = std::sin(direction);
    const float cosine = std::cos(direction);
    const float across = (spot.place.Z * cosine - spot.place.X * sine) / Width;
    const int strip = int(std::floor(across));
    // Each strip is shifted by its own random part of a length, so that the ends of neighbouring
    // fields do not line up.
    const float along = (spot.place.X * cosine + spot.place.Z * sine) / Length + randomAt(strip, 0, 24);
    const int field = int(std::floor(along));
    const float crop = randomAt(strip, field, 25 + std::uint32_t(direction * 100));
    // Metres to the nearest edge: a spot a tenth of the way across a strip is 0.1 * 130 = 13 m
    // from its side. Hedges darken only the last 5 m.
    const float toEdge = std::min((0.5F - std::abs(across - float(strip) - 0.5F)) * Width,
                                  (0.5F - std::abs(along - float(field) - 0.5F)) * Length);
    const float hedge = 0.5F * rising(5, 0, toEdge) * clamped(7000 / spot.distance);
    // randomAt stays below 1, so the index is 5 at most.
    return crops[std::size_t(crop * float(std::size(crops)))] * (1 - hedge);
}

/// Towns lie in the valleys. Far away, one lamp stands for several.
Light Ground::lamps(const Spot& spot, float steepness) const {
    if (scene_.towns <= 0) return {};
    // The spacing doubles in steps so that lamps keep their places between them: 26 m up to a
    // distance of 7000 m, 52 m up to 14000 m, 104 m at 20000 m.
    const float spacing = 26 * std::exp2(std::ceil(std::log2(std::max(spot.distance / 7000, 1.0F))));
    const float x = spot.place.X / spacing;
    const float z = spot.place.Z / spacing;
    const int column = int(std::floor(x));
    const int row = int(std::floor(z));
    const float people = rising(0.52F, 0.75F, grainAt(spot.place, 22000) - spot.place.Y / 2500);
    if (randomAt(column, row, 31) > 0.6F * people * rising(0.45F, 0.1F, steepness)) return {};
    // The middle of a lamp keeps 0.2 away from the sides of its square and its light ends at 0.2,
    // so neighbouring squares need not be searched.
    const float off = std::hypot(x - float(column) - mix(0.2F, 0.8F, randomAt(column, row, 33)),
                                 z - float(row) - mix(0.2F, 0.8F, randomAt(column, row, 34)));
    const float strength = 2 * std::pow(randomAt(column, row, 32), 3.0F) * rising(0.2F, 0.06F, off);
    return Light(1, 0.62F, 0.28F) * (scene_.towns * strength);
}

Light Ground::lake(const Spot& spot) const {
    const float waves = 0.05F * clamped(5000 / spot.distance);
    Vector mirrored(spot.direction.X + waves * (grainAt(spot.place, 300) - 0.5F), -spot.direction.Y,
                    spot.direction.Z + waves * (grainAt(spot.place * 1.7F, 300) - 0.5F));
    mirrored.normalize();
    Light seen = air_.sky(mirrored);
    for (float way = 60; way < 12000; way *= 1.12F) {
        const Vector place = spot.place + mirrored * way;
        if (place.Y > scene_.peaks) break;
        // The ray counts as blocked only where the land stands at least 1 m above it; otherwise
        // the sky found before stays.
        if (heightAt(place.X, place.Z) < place.Y + 1) continue;
        seen = air_.through((scene_.zenith + scene_.haze) * 0.05F, {place, mirrored, way});
        break;
    }
    const Light depths = Light(0.004F, 0.014F, 0.02F) * (scene_.haze + scene_.sun).Y;
    // Water mirrors more at a flat angle: 3 % seen from straight above, about 6 % at a mirrored.Y
    // of 0.5, everything at 0.
    return mix(depths, seen, 0.03F + 0.97F * std::pow(1 - clamped(mirrored.Y), 5.0F));
}
