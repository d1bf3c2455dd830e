#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class Aircraft;

/// The texts of the glide computer: how the aircraft glides, and how high it would arrive if it went on so.
/// A sink ratio is the height lost per distance flown. Steady updates allocate nothing.
class GlideComputer {
public:
    enum UNITS { FeetAndKnots = 0, Metric = 1 };

    /// What is missing isn't known.
    struct Inputs {
        std::optional<double> altitudeMetres = {};
        std::optional<double> groundSpeedKnots = {};
        std::optional<double> verticalSpeed = {};  // metres per second
        const Aircraft* aircraft = nullptr;
        std::wstring_view destination = L"n/A";
        std::optional<double> distanceNm = {};
        std::optional<double> elevationFt = {};  // of the destination
    };

    static constexpr int rowCount = 9, columnCount = 4;
    /// A value that is missing for so long begins its average anew.
    static constexpr int longGapMs = 10'000;

    GlideComputer(UNITS units, int averageTimeSpanMs);

    void update(const Inputs& inputs, std::uint32_t nowMs);

    /// Empty for the cells that the one to their left reaches over.
    const std::wstring& getText(int row, int column) const { return cells_[row][column]; }

private:
    struct Sample {
        double value;
        std::uint32_t timeMs;
    };
    struct Window {
        std::vector<Sample> samples;  // oldest first, a second apart or more
        std::optional<std::uint32_t> missingSinceMs;
    };

    /// Nothing without a value. Begins anew after a long gap, but the time on other pages is none.
    std::optional<double> updateAverage(Window& window, std::optional<double> value,
                                        std::uint32_t nowMs) const;

    void showVerticalSpeed(std::wstring& cell, const wchar_t* label, std::optional<double> speed) const;
    void showAirspeed(std::wstring& cell, const wchar_t* label, int knots) const;
    void showArrivals(int column, const Inputs& inputs, std::optional<double> sinkRatio);
    void calcAltAboveString(std::wstring& cell, std::optional<double> metres) const;

    const UNITS units_;
    const int averageTimeSpanMs_;
    Window verticalSpeeds_, groundSpeeds_;
    std::array<std::array<std::wstring, columnCount>, rowCount> cells_;
};
