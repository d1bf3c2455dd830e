// Runs a flight through the fusion engine in each of its modes and tells how far off the attitude is, in
// degrees.
//   attitude          the model flight: the worst roll/pitch of each phase
//   attitude FOLDER   a recorded flight: median and 95th percentile of the difference to its own estimate
// The table goes to the standard error stream, apart from the engine's own lines.

#include <cstdio>

#include "Replay.h"
#include "recordedFlight.h"

namespace {

struct Mode {
    std::string name;
    FusionSettings settings;
};

constexpr double slowestFlightKnots = 10;

/// The median while it moves, as a pilot would set it for the estimators that assume a speed.
double findCruisingKnots(const std::vector<FlightSample>& flight) {
    std::vector<double> speeds;
    for (const FlightSample& sample : flight)
        if (sample.newFix && sample.newFix->groundSpeed > slowestFlightKnots)
            speeds.push_back(sample.newFix->groundSpeed);
    std::ranges::sort(speeds);
    return speeds.empty() ? 0 : speeds[speeds.size() / 2];
}

std::vector<Mode> listModes(const std::vector<FlightSample>& flight) {
    std::vector<Mode> modes = {{"automatic", {}}};
    for (const auto& factory : createRotationEstimationFactories())
        modes.push_back(
            {"gyro+(" + factory->getName() + ")",
             {.estimationMode = EstimationMode::GyroAndEstimator, .estimatorType = factory->getType()}});
    modes.push_back({"speed particles", {.estimationMode = EstimationMode::SpeedParticles}});
    modes.push_back({"particle grid", {.estimationMode = EstimationMode::ParticleGrid}});
    const double cruisingKnots = findCruisingKnots(flight);
    for (Mode& mode : modes) mode.settings.fallbackSpeedKnots = cruisingKnots;
    return modes;
}

void printModelFlight(double fixesPerSec) {
    const std::vector<FlightSample> flight = computeModelFlight(fixesPerSec);
    for (const FlightPhase& each : phase::all) std::fprintf(stderr, "%10s ", each.name);
    std::fprintf(stderr, " with GNSS at %g Hz\n", fixesPerSec);
    for (const Mode& mode : listModes(flight)) {
        const std::vector<AttitudeError> errors = Replay(mode.settings).fly(flight);
        for (const FlightPhase& each : phase::all) {
            const AttitudeError worst = findWorst(flight, errors, each);
            std::fprintf(stderr, "%5.1f/%-4.1f ", worst.roll, worst.pitch);
        }
        std::fprintf(stderr, " %s\n", mode.name.c_str());
    }
}

/// Only while the aircraft moves: any estimator is right on the ground.
void printRecordedFlight(const std::vector<FlightSample>& flight) {
    std::fprintf(stderr, "%12s %12s %12s\n", "roll", "pitch", "heading");
    for (const Mode& mode : listModes(flight)) {
        const std::vector<AttitudeError> errors = Replay(mode.settings).fly(flight);
        std::vector<AttitudeError> moving;
        bool isMoving = false;
        for (std::size_t i = 0; i < flight.size(); ++i) {
            if (flight[i].newFix) isMoving = flight[i].newFix->groundSpeed > slowestFlightKnots;
            if (isMoving) moving.push_back(errors[i]);
        }
        if (moving.empty()) return;
        for (const auto angle : {&AttitudeError::roll, &AttitudeError::pitch, &AttitudeError::heading}) {
            std::ranges::sort(moving, {}, angle);
            std::fprintf(stderr, "%6.1f/%-5.1f ", moving[moving.size() / 2].*angle,
                         moving[moving.size() * 95 / 100].*angle);
        }
        std::fprintf(stderr, " %s\n", mode.name.c_str());
    }
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2) {
        for (const double fixesPerSec : {1, 5}) printModelFlight(fixesPerSec);
        return 0;
    }
    const std::vector<FlightSample> flight = readRecordedFlight(arguments[1]);
    if (flight.empty()) std::fprintf(stderr, "No recorded flight in %s\n", arguments[1]);
    printRecordedFlight(flight);
    return flight.empty();
}
