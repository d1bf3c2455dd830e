#include "landscape.h"

#include <cmath>
#include <vector>

#include "Ground.h"

namespace {

using irr::u32;

/// Rays of one column of the picture. From the lowest to the highest they meet the land ever further away.
class RayColumn {
public:
    /// step: the way over the ground for each metre ahead
    RayColumn(const Air& air, const Ground& ground, const Vector& step)
        : air_(air), ground_(ground), step_(step) {}

    /// climb: metres that the ray climbs for each metre ahead, more than the ray before
    Light lightOf(float climb) {
        const Vector way = step_ + Vector(0, climb, 0);
        const Vector direction = Vector(way).normalize();
        while (air_.eye.Y + climb * ahead_ > height_) {
            if (ahead_ > Farthest) return air_.sky(direction);
            goAhead();
        }
        const float above = air_.eye.Y + climb * lastAhead_ - lastHeight_;
        const float below = height_ - air_.eye.Y - climb * ahead_;
        const float hit = mix(lastAhead_, ahead_, clamped(above / std::max(above + below, 0.001F)));
        const Vector place = air_.eye + way * hit + Vector(0, sunkAt(hit), 0);
        const Spot spot{place, direction, hit * way.getLength()};
        return air_.through(ground_.lightFrom(spot), spot);
    }

private:
    static constexpr float Farthest = 160000;

    void goAhead() {
        lastAhead_ = ahead_;
        lastHeight_ = height_;
        ahead_ *= 1.002F;
        const Vector place = air_.eye + step_ * ahead_;
        height_ = ground_.heightAt(place.X, place.Z) - sunkAt(ahead_);
    }

    /// How far the curved earth has sunk below the level of the eye's foot.
    float sunkAt(float ahead) const {
        constexpr float EarthRadius = 6371000;
        return ahead * ahead * step_.getLengthSQ() / 2 / EarthRadius;
    }

    const Air& air_;
    const Ground& ground_;
    const Vector step_;
    float ahead_ = 300;
    float height_ = -1000;
    float lastAhead_ = 0;
    float lastHeight_ = 0;
};

/// Bright light fades out slowly, as on film.
float exposed(float light) {
    const float developed = light * (2.51F * light + 0.03F) / (light * (2.43F * light + 0.59F) + 0.14F);
    return 255 * std::pow(clamped(developed), 1 / 2.2F);
}

}  // namespace

void paintLandscape(const Scene& scene, irr::video::IImage& image) {
    const Air air(scene);
    const Ground ground(scene, air);
    const int width = int(image.getDimension().Width);
    const int height = int(image.getDimension().Height);
    const float focal = float(width) / 2 / std::tan(scene.view / 2 * irr::core::DEGTORAD);
    const Vector ahead = pointTo(scene.bearing, 0);
    const Vector right = pointTo(scene.bearing + 90, 0);

    std::vector<Light> light(std::size_t(width) * std::size_t(height));
    for (int column = 0; column < width; ++column) {
        for (const float off : {0.25F, 0.75F}) {  // two rays for each pixel, at opposite corners
            const float x = float(column) + off - float(width) / 2;
            RayColumn rays(air, ground, ahead + right * (x / focal));
            for (int row = height - 1; row >= 0; --row) {
                const float y = scene.horizon * float(height) - float(row) - off;
                light[std::size_t(row * width + column)] += rays.lightOf(y / focal);
            }
        }
    }

    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const Light pixel = light[std::size_t(y * width + x)] * (scene.exposure / 2);
            const float grain = randomAt(x, y, 9);  // hides the steps from one shade to the next
            const auto byte = [grain](float value) { return u32(std::min(exposed(value) + grain, 255.0F)); };
            image.setPixel(u32(x), u32(y), {255, byte(pixel.X), byte(pixel.Y), byte(pixel.Z)});
        }
    }
}
