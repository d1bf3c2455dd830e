/*
 * Simulates an aircraft that steers along the legs of a closed route in small time steps. Each
 * step finds the current leg, then adjusts speed, bank, climb and pitch towards wanted values at
 * limited rates, moves the aircraft and may go on to the next leg. The order matters: the load
 * needs the new bank, and the pitch needs the new load and climb.
 */
#include "SampleAircraft.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/geo/units.h"

namespace {

constexpr double degree = std::numbers::pi / 180;
constexpr double usualBank = 20 * degree;
// More than usualBank, with which chooseLeg() plans its turns, so steer() has some in reserve to
// get back to the line.
constexpr double greatestBank = 28 * degree;
constexpr double liftOffSpeed = 28;
constexpr double turnRadiusOnGround = 8;

/// -π to π.
double wrap(double angle) { return std::remainder(angle, 2 * std::numbers::pi); }

/// Brings a value nearer to another one, but not faster than `rate`.
void approach(double& value, double wanted, double rate, double seconds) {
    // Neither rate nor seconds may be negative, as clamp needs its bounds in order.
    value += std::clamp(wanted - value, -rate * seconds, rate * seconds);
}

}  // namespace

SampleAircraft::SampleAircraft(std::vector<RoutePoint> route, std::size_t begin)
    : route_(std::move(route)), leg_(begin) {
    const Leg leg = findLeg(leg_);
    forward = leg.from.forward;
    right = leg.from.right;
    height = leg.from.height;
    speed = height > 0 ? leg.to.speed : 0;
    heading = leg.course;
}

// Any number will do, as the route closes on itself. Progress and aside are the position turned
// into the direction of the leg: on a leg at 90 degrees, 10 m forward and 3 m right gives progress
// 3 and aside -10, so left of the line.
SampleAircraft::Leg SampleAircraft::findLeg(std::size_t number) const {
    const RoutePoint& from = route_[number % route_.size()];
    const RoutePoint& to = route_[(number + 1) % route_.size()];
    const double length = std::hypot(to.forward - from.forward, to.right - from.right);
    const double course = std::atan2(to.right - from.right, to.forward - from.forward);
    const double x = forward - from.forward, y = right - from.right;
    return {from,
            to,
            length,
            course,
            x * std::cos(course) + y * std::sin(course),
            y * std::cos(course) - x * std::sin(course)};
}

void SampleAircraft::fly(double seconds) {
    const Leg leg = findLeg(leg_);
    approach(speed, leg.to.speed, isOnGround() ? 2 : 0.8, seconds);
    steer(leg, seconds);
    adjustHeight(leg, seconds);
    adjustPitch(seconds);
    forward += speed * std::cos(heading) * seconds;
    right += speed * std::sin(heading) * seconds;
    chooseLeg();
}

void SampleAircraft::steer(const Leg& leg, double seconds) {
    const double ahead = std::max(8 * speed, 15.0);
    const double error = wrap(leg.course - std::atan(leg.aside / ahead) - heading);
    if (isOnGround()) {
        bank = 0;
        // Keeps the radius at 8 m or more, and a standing aircraft from turning.
        const double greatest = speed / turnRadiusOnGround;
        turnRate = std::clamp(error, -greatest, greatest);
    } else {
        constexpr double timeToTurn = 4;
        // The bank of a balanced turn that would close the error in 4 seconds: 30 degrees at 30
        // m/s need about 22.
        const double wanted = std::atan(error / timeToTurn * speed / oneG);
        approach(bank, std::clamp(wanted, -greatestBank, greatestBank), 12 * degree, seconds);
        turnRate = oneG * std::tan(bank) / speed;
    }
    heading = wrap(heading + turnRate * seconds);
}

void SampleAircraft::adjustHeight(const Leg& leg, double seconds) {
    double wanted = 0;
    if (leg.to.height > leg.from.height) {
        constexpr double greatestClimb = 4;
        wanted = std::clamp((leg.to.height - height) / 4, 0.0, greatestClimb);
        if (isOnGround() && speed < liftOffSpeed) wanted = 0;
    } else {
        // Down a straight line
        const double slope = (leg.to.height - leg.from.height) / leg.length;
        // The sink rate of the slope, plus a correction over 4 seconds: at 30 m/s on a slope of
        // -0.05, 4 m too high gives -1.5 - 1 = -2.5 m/s.
        wanted = slope * speed + (leg.from.height + slope * leg.progress - height) / 4;
        wanted = std::clamp(wanted, -4.0, 2.0);
    }
    const double before = climb;
    approach(climb, wanted, 1, seconds);
    height += climb * seconds;
    if (isOnGround()) {
        height = 0;
        climb = std::max(climb, 0.0);
    }
    load = 1 / std::cos(bank) + (climb - before) / seconds / oneG;
}

void SampleAircraft::adjustPitch(double seconds) {
    // Lift grows with the angle of attack and with the square of the speed.
    const double angleOfAttack = 7 * degree * load * std::pow(30 / std::max(speed, 20.0), 2) - 2 * degree;
    const double wanted = isOnGround() ? 0 : std::atan(climb / speed) + angleOfAttack;
    approach(pitch, wanted, 3 * degree, seconds);
}

/// Begins the turn to the next leg early enough to end it on that.
void SampleAircraft::chooseLeg() {
    const Leg leg = findLeg(leg_), next = findLeg(leg_ + 1);
    const double radius = isOnGround() ? turnRadiusOnGround : speed * speed / oneG / std::tan(usualBank);
    // The tangent would grow without limit towards 180 degrees; capped, the turn begins at most
    // 1.73 radii early. At 30 m/s the radius is about 250 m, and a right angle begins that far
    // ahead.
    const double turn = std::min(std::abs(wrap(next.course - leg.course)), 120 * degree);
    if (leg.progress > leg.length - radius * std::tan(turn / 2)) ++leg_;
}
