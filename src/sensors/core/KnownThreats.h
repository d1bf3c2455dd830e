#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <optional>

#include "sensors/core/trafficWarning.h"

/// The aircraft of which the pilot has been warned lately.
class KnownThreats {
public:
    /// Whether anybody is new among them, or nearer than lately, in distance or in height. Whoever circles
    /// or flies beside the own aircraft stays known.
    bool add(const Threats& threats, double nowSecs);

    /// The key of who has been such news in the last ten seconds. The closest of all is left out, since every
    /// warning names it; of others the nearest.
    std::optional<std::uint32_t> findNews(const Threats& threats, double nowSecs) const;

private:
    static constexpr double never = -std::numeric_limits<double>::infinity();

    /// The greatest value lately.
    struct Most {
        int value = 0;
        double secs = never;  // when it was last that great
        bool update(int now, double nowSecs);
    };
    struct Known {
        Most level, atOwnHeight;
        double climbSecs = never;  // when its height was last known
        double newsSecs = never;
        /// Whether it is nearer than lately.
        bool update(const Threat& threat, double nowSecs);
    };

    std::map<std::uint32_t, Known> known_;
};
