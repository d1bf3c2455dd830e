/*
 * Simulates a flight in small steps and derives from it what sensors would read. Key tables give
 * thrust, path angle and bank over time; State::advanced() turns them into speed, track, position
 * and attitude. Sensors::measure() compares two successive states, so its rates and accelerations
 * are means over the step, while locate() makes a fix from one state. computeModelFlight() runs
 * the loop and holds fixes back until their delay is over.
 */
#include "modelFlight.h"

#include <deque>
#include <random>
#include <span>

#include "foundation/geo/geodesy.h"

namespace {

struct Key {
    double time;
    double value;
};

// What the pilot does. Between two keys the value changes smoothly.
constexpr Key thrust[] = {{40, 0}, {43, 2}, {54, 2},   {58, 0.5},  {74, 0.5},
                          {76, 0}, {88, 0}, {90, 0.9}, {101, 0.9}, {103, 0}};  // m/s²
constexpr Key pathAngleDeg[] = {{56, 0},  {62, 6},    {86, 6},    {92, 0},
                                {250, 0}, {253, -10}, {258, -10}, {264, 0}};
constexpr Key bankDeg[] = {{115, 0}, {118, 30},  {238, 30},  {241, 0},
                           {280, 0}, {283, -20}, {297, -20}, {300, 0}};
constexpr Key airborne[] = {{54, 0}, {58, 1}};

// Expects keys in ascending order of time and holds the outer values beyond them. Thrust at 41.5 s
// is halfway from 0 to 2: part is 0.5, the weight 0.25 * 2 = 0.5, the result 1 m/s². The slope is
// zero at the keys, so nothing jerks there.
double follow(std::span<const Key> keys, double time) {
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const Key& last = *std::prev(next);
    const double part = (time - last.time) / (next->time - last.time);
    return last.value + (next->value - last.value) * part * part * (3 - 2 * part);
}

/// A point mass whose lift stands at right angles to its wings.
struct State {
    State advanced(double step) const {
        State next = *this;
        next.time += step;
        next.speed += follow(thrust, time) * step;
        next.pathAngle = follow(pathAngleDeg, next.time) / degreesPerRadian;
        const double bank = follow(bankDeg, next.time) / degreesPerRadian;
        // Per unit of mass: it carries the weight and bends the path up or down. Dividing by the
        // cosine keeps that share upright in a bank: level at 30° it takes 9.8 / 0.87, about 11.3
        // m/s².
        const double lift =
            (oneG * std::cos(pathAngle) + speed * (next.pathAngle - pathAngle) / step) / std::cos(bank);
        double angleOfAttack = 0;
        // Also keeps the divisions by speed away from standstill: flying begins after 54 s, when
        // thrust has brought about 25 m/s.
        if (const double flying = follow(airborne, next.time); flying > 0) {
            // At 30° of bank and 50 m/s this is 11.3 * 0.5 / 50 = 0.113 rad/s, or 6.5° per second.
            next.track += lift * std::sin(bank) / (speed * std::cos(pathAngle)) * step;
            angleOfAttack =
                flying * 2 / degreesPerRadian * lift / oneG * std::pow(50 / speed, 2);  // 2° in cruise
        }
        const Matrix3x3 path = createYawMatrix(next.track) * createPitchMatrix(-next.pathAngle);
        // The angle of attack comes after the roll, so it tilts the nose about the banked wings.
        // The velocity below follows the path, not the nose.
        next.attitude = path * createRollMatrix(-bank) * createPitchMatrix(-angleOfAttack);
        next.velocity = path.getForwardVector() * next.speed;
        next.position += (velocity + next.velocity) * (step / 2);
        return next;
    }

    double time = 0;
    double speed = 0;
    double track = 70 / degreesPerRadian;
    double pathAngle = 0;
    Vector3d position{0, 320, 0};
    Vector3d velocity;
    Matrix3x3 attitude = createYawMatrix(track);
};

class Sensors {
public:
    FlightSample measure(const State& before, const State& now) {
        const double step = now.time - before.time;
        const Matrix3x3 toBody = now.attitude.getTranspose();
        const auto turn = (before.attitude.getTranspose() * now.attitude).elements;
        // Half the difference of opposite elements is the sine of the angle times the axis. For
        // the small turn of one step, the sine is as good as the angle.
        const Vector3d rates = Vector3d(turn[7] - turn[5], turn[2] - turn[6], turn[3] - turn[1]) / (2 * step);
        // Grows by a thousandth of its first value per second: 0.2°/s become 0.26°/s after 300 s.
        const Vector3d bias = modelGyroBias * (1 + now.time / 1000);
        const double vibration = now.speed > 0 ? 10 : 1;
        const Vector3d awayFromNorth(0, 43, -20);  // the field dips by 65°
        return {
            .time = now.time,
            .acc = toBody * (accAtRest - (now.velocity - before.velocity) / step) + noise(0.02 * vibration),
            .gyro = rates + bias + noise(0.04 * vibration / degreesPerRadian),
            .mag = toBody * awayFromNorth + noise(0.3),
            .newFix = {},
            .attitude = now.attitude};
    }

    GPS_Data locate(const State& state) {
        const Vector3d place = state.position + noise(0.2);
        const Vector3d velocity = state.velocity + noise(0.05);
        const ChartPosition position = Vector3df642ChartPosition({11.08, 49.5}, place);
        return makeFix(state.time, Angle180(position.longitude), position.latitude, place.Y,
                       std::hypot(velocity.X, velocity.Z),
                       std::atan2(velocity.X, velocity.Z) * degreesPerRadian);
    }

private:
    Vector3d noise(double sigma) {
        // Braces fix the order of the three draws; in parentheses it would be unspecified. With
        // the constant seed, each run of the model gets the same noise.
        return Vector3d{normal_(random_), normal_(random_), normal_(random_)} * sigma;
    }

    std::mt19937 random_{1};
    std::normal_distribution<double> normal_;
};

}  // namespace

std::vector<FlightSample> computeModelFlight(double fixesPerSec, double stepSecs, double end) {
    constexpr double fixDelaySecs = 0.1;
    std::vector<FlightSample> samples;
    std::deque<GPS_Data> underWay;
    Sensors sensors;
    int fixes = 0;
    for (State state; state.time < end;) {
        const State next = state.advanced(stepSecs);
        samples.push_back(sensors.measure(state, next));
        state = next;

        // Fixes are counted in the outage too. Otherwise the count would lag behind afterwards,
        // and every step would make a fix until it had caught up.
        if (state.time * fixesPerSec >= fixes) {
            ++fixes;
            if (state.time < phase::noGnss.start || state.time >= phase::noGnss.end)
                underWay.push_back(sensors.locate(state));
        }
        // The stamp, in ms, stays that of the measurement: a fix taken at 1 s comes with a sample
        // at about 1.1 s.
        if (!underWay.empty() && state.time >= underWay.front().timeStamp / 1000.0 + fixDelaySecs) {
            samples.back().newFix = underWay.front();
            underWay.pop_front();
        }
    }
    return samples;
}
