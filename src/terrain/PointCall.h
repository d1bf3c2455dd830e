#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <optional>
#include <set>
#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class IProcedure;
class ITerrainNode;
class ITerrainPointCallback;

/// A height profile along the flight path. Its requester describes the path, the terrain thread adds the
/// ground, and sideview/AirspaceFill the airspaces. One thread at a time owns it. Lengths are in metres.
struct PointCall {
    /// A handle for the altitude of a procedure.
    struct AltitudeMarker {
        static constexpr double automatic = std::numeric_limits<double>::max();
        std::uint32_t sample = 0;
        IProcedure* procedure = nullptr;
        double altitude = automatic;
    };
    /// A procedure that ends at an element of the chart.
    struct TargetLabel {
        double distance = 0;  // from the start of the path
        int elementId = 0;
    };
    struct CrossedAirspace {
        int elementId = 0;
        std::uint32_t firstSample = 0;  // inside
        std::uint32_t endSample = 0;    // the first one outside again, or the last of the path
        friend bool operator==(const CrossedAirspace&, const CrossedAirspace&) = default;
    };

    /// How far the examination of one airspace has come. Points are in the metre frame of its first vertex.
    struct Examination {
        int elementId = 0;
        std::vector<irr::core::vector2d<double>> polygon = {};  // the vertices converted so far
        irr::core::vector2d<double> polyMin = {}, polyMax = {};
        std::uint32_t pointCursor = 0;  // the next sample
        bool pointInside = false;       // the one before it
    };
    /// Where an airspace fill goes on.
    struct FillProgress {
        std::set<int> areaIds;  // leaf areas that are still to do, the current one first
        std::size_t elementCursor = 0;
        std::set<int> examinedElementIds;
        std::optional<Examination> examination;  // cut off by the end of a time slice
    };

    /// Makes room for `count` samples.
    PointCall(ITerrainPointCallback* callback, std::uint32_t count, double squaredHalfSpacing,
              double pathLength);

    void fillHeights(ITerrainNode& terrain);

    std::uint32_t findNearestSample(const ChartPosition& position) const;

    // The airspace fill

    /// It has been started.
    bool isFilled() const { return filled; }
    bool isFilling() const { return filled && !filledFinished; }
    bool isFillingFinished() const { return filled && filledFinished; }
    bool isFilledFinished() const { return filledFinished; }
    /// Frees its working memory and keeps its results.
    void finishAirspaceFill() { fillProgress = {}; }
    /// Takes over results and progress of a request with the same positions, which is left finished.
    void spliceFilledAirspaces(PointCall& other);

    // From the requester

    ITerrainPointCallback* const callback;
    const std::uint32_t count;
    const double squaredHalfSpacing;  // of the samples, in km²
    const double pathLength;
    std::vector<ChartPosition> positions;  // evenly spaced, from the start of the path to its end
    std::vector<std::uint8_t> flags;       // of the course element at the start of each sample's segment
    std::vector<float> altitudes;          // planned
    std::vector<AltitudeMarker> altitudeMarkers;
    std::vector<TargetLabel> targetLabels;

    // From the terrain thread

    std::vector<float> heights;  // the highest ground on each sample's share of the path
    float maxHeight = 0;
    float minHeight = 0;

    // From the airspace fill

    std::vector<CrossedAirspace> crossedAirspaces;  // one entry each time that the path enters one
    FillProgress fillProgress;
    bool filled = false;
    bool filledFinished = false;
};
