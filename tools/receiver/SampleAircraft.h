#pragma once

#include <cstddef>
#include <vector>

/// Where to fly, as seen from the beginning of a runway.
struct RoutePoint {
    double forward;  // along the runway, metres
    double right;    // metres
    double height;   // metres
    double speed;    // on the way there, m/s
};

/// A light aircraft that follows a route again and again, but only as one can: turns need bank, climbs and
/// slow flight a high nose, and everything takes its time.
class SampleAircraft {
public:
    /// Begins at a point of the route, on its way to the next one.
    explicit SampleAircraft(std::vector<RoutePoint> route, std::size_t begin = 0);

    void fly(double seconds);

    // Metres, metres per second and radians. The heading is that from the runway's, clockwise; bank is
    // positive with the right wing down, pitch with the nose up.
    double forward;
    double right;
    double height;
    double speed;
    double climb = 0;
    double heading;
    double turnRate = 0;
    double bank = 0;
    double pitch = 0;
    double load = 1;  // of the wings, 1 in level flight

private:
    /// The line between two points of the route, and where the aircraft is on it.
    struct Leg {
        const RoutePoint& from;
        const RoutePoint& to;
        double length;
        double course;
        double progress;
        double aside;  // to the right
    };

    Leg findLeg(std::size_t number) const;
    bool isOnGround() const { return height <= 0; }
    void steer(const Leg& leg, double seconds);
    void adjustHeight(const Leg& leg, double seconds);
    void adjustPitch(double seconds);
    void chooseLeg();

    std::vector<RoutePoint> route_;
    std::size_t leg_;
};
