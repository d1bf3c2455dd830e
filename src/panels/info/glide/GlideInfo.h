#pragma once

#include <optional>
#include <string>
#include <vector>

namespace units {
class UnitConverter;
}

/// The texts of the glide info panel, in the user's units. Steady updates allocate nothing.
class GlideInfo {
public:
    /// Metres and metres per second; 0 or none for what isn't known.
    struct Inputs {
        double altitude = 0;
        double distance = 0;                   // to the target
        std::optional<double> elevation = {};  // there
        std::optional<double> groundSpeed = {};
        std::optional<double> verticalSpeed = {};
        int inverseGlideRatio = 0;  // that the pilot reckons with
    };

    /// An altitude above mean sea level.
    struct Arrival {
        std::wstring text;
        bool isBelowGround = false;
    };
    struct Texts {
        std::wstring setRatio, measuredRatio;
        Arrival arrivalAtSetRatio, arrivalAtMeasuredRatio;
        std::wstring verticalSpeed;
    };

    void update(const Inputs& inputs, const units::UnitConverter& converter, double nowSecs);
    const Texts& getTexts() const { return texts_; }

private:
    /// The mean of a value over the last 30 seconds, each sample weighted by how long it held.
    class Average {
    public:
        Average();
        /// Nothing without a value. Begins anew after a long gap.
        std::optional<double> update(std::optional<double> value, double nowSecs);

    private:
        struct Sample {
            double value, secs;
        };
        std::vector<Sample> samples_;  // oldest first
        std::optional<double> missingSinceSecs_;
    };

    Average groundSpeed_, verticalSpeed_;
    Texts texts_;
};
