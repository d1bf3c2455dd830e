/*
 * Shapes the ground of a made-up island around the first airport it is given, and writes it as
 * height tiles. fitTo turns chart elements into spots, and getTiles works out from the centre
 * which tiles the island touches. fill then takes a natural height from seeded noise and bends it
 * towards the spots nearby. An airport must have gone through fitTo before fill, because locate
 * reads the centre without a test. The order of the spots counts: where two overlap, the later one
 * has the last word.
 */
#include "packager/InventedIsland.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

namespace {

// Metres from the centre
constexpr double plainRadius = 9000, mountainRadius = 24000, slopeRadius = 38000, seaRadius = 62000;

/// 0 up to `from`, 1 from `to` on, and smooth in between.
double fade(double from, double to, double value) {
    // Level at both ends, so that slopes join without a crease. Between 9000 and 24000, a value of
    // 12750 has a share of 0.25 and gives 0.0625 * 2.5 = 0.156. The two limits must differ, or
    // this divides by zero.
    const double share = std::clamp((value - from) / (to - from), 0.0, 1.0);
    return share * share * (3 - 2 * share);
}

double getNumber(const IniFile& element, const char* key, const std::string& section = "") {
    return convertStringTo<double>(element.get(section, key));
}

ChartPosition getPosition(const IniFile& element, const std::string& section = "") {
    return {getNumber(element, "Long", section), getNumber(element, "Lat", section)};
}

}  // namespace

void InventedIsland::fitTo(const IniFile& element) {
    const auto getMetres = [&element](const char* key) { return getNumber(element, key) * metresPerFoot; };
    const std::string& type = element.get("", "Type");
    if (type == "AIRPORT") {
        // Before the centre is set, since both lines ask whether there is one: the other way
        // round, the plain would stay at 0.
        if (!centre_) plainElevation_ = getMetres("Ele");
        if (!centre_) centre_ = getPosition(element);
        spots_.push_back({getPosition(element), getMetres("Ele"), 1300, 4000});
    } else if (type == "OBSTRUCTION") {
        spots_.push_back({getPosition(element), getMetres("MSL") - getMetres("AGL"), 100, 1500});
    } else if (type == "POI" && element.get("", "type") == "peak") {
        spots_.push_back({getPosition(element), getMetres("Alt"), 0, 3500});
    } else if (type == "GROUNDGEOMETRY") {
        fitToWater(element);
    }
}

// Takes every second point: a posCount of 5 gives p0, p2 and p4. Having no elevation, these spots
// let fill lower the land to the plain, but never raise it.
void InventedIsland::fitToWater(const IniFile& ground) {
    const std::string& kind = ground.get("", "kind");
    if (kind != "Lake" && kind != "River") return;
    // First, so that what has an elevation of its own keeps it.
    for (int i = 0; i < getNumber(ground, "posCount"); i += 2)
        spots_.insert(spots_.begin(), {getPosition(ground, "p" + std::to_string(i)), std::nullopt,
                                       kind == "Lake" ? 1200.0 : 300.0, 4000});
}

std::vector<ChartPosition> InventedIsland::getTiles() const {
    std::vector<ChartPosition> tiles;
    if (!centre_) return tiles;
    const double halfHeightDeg = seaRadius / metresPerDegree;
    // Degrees of longitude shrink towards the poles: at 60 degrees the island spans twice as many
    // of them as of latitude. The limit of 0.2 keeps that to five times near a pole, where the
    // cosine nears 0.
    const double halfWidthDeg = halfHeightDeg / std::max(0.2, std::cos(centre_->latitude / degreesPerRadian));
    for (double south = std::floor(centre_->latitude - halfHeightDeg);
         south < centre_->latitude + halfHeightDeg; ++south)
        for (double west = std::floor(centre_->longitude - halfWidthDeg);
             west < centre_->longitude + halfWidthDeg; ++west)
            if (south >= -90 && south < 90) tiles.push_back({Angle0to360(west), south});
    return tiles;
}

InventedIsland::Place InventedIsland::locate(ChartPosition position) const {
    const auto place = ChartPosition2Vector3df64(*centre_, position);
    return {place.X, place.Z};
}

/// From -1 to 1.
double InventedIsland::getNoise(Place place, double wavelength) const {
    const double x = place.east / wavelength, y = place.north / wavelength;
    const double left = std::floor(x), bottom = std::floor(y);
    const auto getCorner = [&](int right, int up) {
        // Unsigned numbers wrap, so corners west and south of the centre work as well. The
        // wavelength takes part so that the layers of noise do not repeat one another.
        auto bits = static_cast<std::uint32_t>(static_cast<int>(left) + right) * 0x9E3779B1u ^
                    static_cast<std::uint32_t>(static_cast<int>(bottom) + up) * 0x85EBCA77u ^
                    (seed_ + static_cast<std::uint32_t>(wavelength)) * 0xC2B2AE3Du;
        bits = (bits ^ bits >> 15) * 0x2C1B3C6Du;
        return (bits ^ bits >> 13) / 2147483648.0 - 1;
    };
    const auto mix = [](double one, double other, double share) {
        return one + (other - one) * fade(0, 1, share);
    };
    return mix(mix(getCorner(0, 0), getCorner(1, 0), x - left),
               mix(getCorner(0, 1), getCorner(1, 1), x - left), y - bottom);
}

double InventedIsland::getNaturalHeight(Place place) const {
    constexpr double hillHeight = 45, mountainHeight = 1150, coastPlay = 6000;
    const double distance = std::sqrt(place.east * place.east + place.north * place.north);
    if (distance >= seaRadius) return 0;
    constexpr double lowlandShare = 0.15;  // of the mountains' height
    const double southEast = (0.6 * place.east - 0.8 * place.north) / std::max(distance, 1.0);
    const double highland = std::lerp(lowlandShare, 1.0, fade(0.1, 0.8, southEast));
    double ridges = 0, weight = 1;
    // Five layers, from 11000 down to about 566 metres. A crest runs where the noise crosses 0.
    // Direction and distance are taken before this loop, because it turns the place.
    for (double wavelength = 11000; wavelength > 300; wavelength /= 2.1) {
        const double ridge = 1 - std::abs(getNoise(place, wavelength));
        ridges += weight * ridge * ridge;
        weight *= 0.3 + 0.25 * ridge;  // valleys are smoother than crests
        place = {0.8 * place.east - 0.6 * place.north,
                 0.6 * place.east + 0.8 * place.north};  // hides the lattice
    }
    const double height = plainElevation_ + hillHeight * getNoise(place, 2200) +
                          mountainHeight * highland * ridges * fade(plainRadius, mountainRadius, distance);
    // The coast wanders by up to 6000 metres. At seaRadius even a noise of -1 leaves 56000, where
    // the fade has reached 1, so the land is down at 0 there and the early return above makes no
    // step.
    return height *
           (1 - fade(slopeRadius, seaRadius - coastPlay, distance + coastPlay * getNoise(place, 15000)));
}

void InventedIsland::fill(HeightGrid& heights, ChartPosition southWest) const {
    // The north-west corner, and below it the south-east one: rows run from north to south.
    const Place first = locate({southWest.longitude, southWest.latitude + 1});
    const Place last = locate({southWest.longitude + 1, southWest.latitude});
    std::vector<std::pair<const Spot*, Place>> spotsOfRow;
    for (int row = 0; row < tileSide; ++row) {
        Place place{0, first.north + (last.north - first.north) * row / tileSteps};
        spotsOfRow.clear();
        for (const Spot& spot : spots_) {
            const Place middle = locate(spot.position);
            if (std::abs(middle.north - place.north) < spot.flatRadius + spot.slopeWidth)
                spotsOfRow.emplace_back(&spot, middle);
        }
        for (int column = 0; column < tileSide; ++column) {
            place.east = first.east + (last.east - first.east) * column / tileSteps;
            double height = getNaturalHeight(place);
            for (const auto& [spot, middle] : spotsOfRow) {
                const double reach = spot->flatRadius + spot->slopeWidth;
                // This leaves a square. In its corners, beyond the reach, both shapes below give 1
                // and so keep the height.
                if (std::abs(place.east - middle.east) >= reach) continue;
                const double distance = std::hypot(place.east - middle.east, place.north - middle.north);
                const double wanted = spot->elevation.value_or(std::min(height, plainElevation_));
                // A peak is pointed, all else has a round shoulder.
                const double away = spot->flatRadius > 0
                                        ? fade(spot->flatRadius, reach, distance)
                                        : 1 - std::pow(std::max(0.0, 1 - distance / reach), 1.6);
                // At 0 the spot wins, at 1 the land. Halfway down a peak of 1000 metres in land at
                // 400, away is 1 - 0.5^1.6 = 0.67, which gives 598.
                height = wanted + (height - wanted) * away;
            }
            heights[row * tileSide + column] = static_cast<std::int16_t>(std::lround(height));
        }
    }
}
