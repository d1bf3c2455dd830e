#pragma once

#include "procedures/course/CourseElement.h"

/// When a leg is over, and the next one takes over. How far its pilot has come with his landing outlives the
/// course, which is calculated anew when he leaves it.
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
        const CourseElement* threshold;  // null on a leg without a landing
        bool isOnFinal;                  // close to its line, and not too high
        bool isPastThreshold;            // on the line beyond it
        bool isBesideRunway;             // on the final, but too far aside to land
        bool isAtEnd;                    // of the course
        double besideMetres;             // off the course
    };

    /// The leg begins, maybe once more: nobody has come down to its runway yet.
    void restart() { landing_ = Landing::Ahead; }
    /// Once a frame.
    void update(const Place& place, const Aircraft& aircraft);

    bool hasComeDown() const { return landing_ >= Landing::Down; }
    bool isOver() const { return isOver_; }

private:
    /// Whoever has come down may go around; who has landed is done with the leg.
    enum class Landing { Ahead, HasFlown, Down, OnGround, Taxiing, UpAgain };

    void watchLanding(const Place& place, const Aircraft& aircraft);

    Landing landing_ = Landing::Ahead;
    double flyingKnots_ = 0;  // over the ground, when he was last well above it
    bool isOver_ = false;
};
