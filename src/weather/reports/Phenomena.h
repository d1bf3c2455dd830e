#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

/// The codes of which a group such as +TSRA consists.
struct Phenomena {
    enum Kind { IntensityProximity, Descriptor, Precipitation, Obscuration, Other };

    struct Data {
        int index = 0;  // among those of its kind
        int kind = IntensityProximity;

        /// Empty for what is no phenomenon.
        std::string_view getTranslation() const;
        bool isOneOf(std::initializer_list<std::string_view> codes) const;
        bool operator==(const Data&) const = default;
    };

    /// The code is a sign or two letters.
    static std::optional<Data> find(std::string_view code);
};
