#pragma once

#include <optional>

#include "foundation/Member.h"

/// The last two positions of an aircraft whose coordinates come one at a time.
class XPlanePositionStack {
public:
    void OnNewLongitude(double longitude) { take(&Position::longitude, longitude); }
    void OnNewLatitude(double latitude) { take(&Position::latitude, latitude); }

    /// The bearing of the last move in degrees. None unless both positions are complete.
    std::optional<double> calculateHeading() const;

private:
    struct Position {
        std::optional<double> longitude;
        std::optional<double> latitude;

        bool isComplete() const { return longitude && latitude; }
    };

    void take(Member<Position, std::optional<double>> coordinate, double value);

    Position newest_;
    Position previous_;
};
