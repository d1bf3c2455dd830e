#pragma once

#include <array>
#include <limits>
#include <optional>

#include "procedures/course/CourseElement.h"

/// When a leg is over, so that the next one takes over. How far its pilot has come outlives the course, which
/// is calculated anew whenever he leaves it.
class LegEnd {
public:
    struct Aircraft {
        ChartPosition position;
        double altitudeMetres;
        double groundSpeedKnots;  // not a number when it is unknown: it may be flying
        double headingDegrees;
    };
    /// Where the guidance sees it.
    struct Place {
        const ChartPosition& target;
        const CourseElement* threshold;  // of an approach, or a holding's fix; else null
        bool isOnFinal;                  // close to its line, and not too high
        bool isPastThreshold;            // on the line beyond it
        bool isBesideRunway;             // on the final, but too far aside to land
        bool isAtEnd;                    // of the course
        double besideMetres;             // off the course
    };

    struct Airport {
        ChartPosition position;
        std::optional<double> elevationMetres;
        double longestRunwayMetres = 0;
    };
    /// Those to which this leg and the next one lead, where they do.
    using Airports = std::array<std::optional<Airport>, 2>;

    /// The leg begins, maybe once more. Behind another one its pilot may already be landing.
    void restart(const LegEnd* flown = nullptr);
    /// The pilot has put it in as the one to fly now, maybe because he has to land.
    void setChosenNow() { isChosenNow_ = true; }
    /// The target of the next leg, if there is one.
    void setNext(const std::optional<ChartPosition>& target) { next_ = target; }
    /// Only there a landing ends a leg without a threshold.
    void setAirports(const Airports& airports) { airports_ = airports; }
    /// Whether nobody can stand there: in a strong wind one may fly as slowly as one taxies.
    void setHighAboveGround(bool isHigh) { isHighAboveGround_ = isHigh; }
    /// Once a frame. Whether the leg is over.
    bool update(const Place& place, const Aircraft& aircraft);

    /// He has flown down to the runway, though he may go around, or about to the target of another leg.
    bool hasReachedTarget() const { return stage_ >= Stage::AtTarget; }

private:
    /// Low: the leg before has led him down to the runway. He may land, or only look at it.
    enum class Stage { Begun, Low, Flying, AtTarget, Landed, UpAgain };

    bool mayStand(double heightMetres, double mostMetres) const;
    bool isAtAirport(const Aircraft& aircraft) const;
    bool isToLand(const Aircraft& aircraft) const;
    double findCircuitMetres() const;
    bool hasPassedTarget(const Place& place, const Aircraft& aircraft);
    bool hasCutCorner(const ChartPosition& target, double metres, const Aircraft& aircraft);
    void watchTarget(const Place& place, const Aircraft& aircraft);
    void watchLanding(const Place& place, const Aircraft& aircraft);
    bool hasLeftRunway(const Place& place, const Aircraft& aircraft) const;
    bool hasGoneOn(const Place& place, const Aircraft& aircraft);

    std::optional<ChartPosition> next_;
    Stage stage_ = Stage::Begun;
    bool isChosenNow_ = false;
    std::optional<ChartPosition> begunAt_;  // where the aircraft was when the leg began
    std::optional<ChartPosition> visited_;  // the target that he has reached
    std::optional<ChartPosition> corner_;   // the target beside which he has been, maybe to turn
    bool hasFlownOn_ = false;  // from a field where he might have landed; when a leg begins: the one before
    Airports airports_;
    bool isHighAboveGround_ = false;
    // In flight, on a leg without a threshold
    double highestMetres_ = std::numeric_limits<double>::lowest();
    bool isComingDown_ = false;               // well below that; when a leg begins: on the one before
    double flyingKnots_ = 0;                  // over the ground, when he was last well above the runway
    std::optional<ChartPosition> onWayFrom_;  // the last step began there; he heads for the next target
    double onWaySecs_ = 0;                    // in all steps
};
