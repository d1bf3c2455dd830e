#pragma once

#include "PlayedSource.h"
#include "ahrs/fusion/FusionLoop.h"
#include "modelFlight.h"

/// The code of the fusion thread without the thread: one pass for each sample, as fast as it goes.
class Replay {
public:
    explicit Replay(const FusionSettings& settings = {}, std::unique_ptr<IRawSource> receiver = nullptr,
                    std::unique_ptr<PlayedSource> sensors = std::make_unique<PlayedSource>());

    void play(const FlightSample& sample);

    /// Plays them all, and gives the error of the attitude after each.
    std::vector<AttitudeError> fly(const std::vector<FlightSample>& flight);

    PlayedSource& source;
    FusionExchange exchange;
    const RotationEstimations estimators;
    FusionLoop loop;
};

/// The largest of the errors that a flight had in a phase.
AttitudeError findWorst(const std::vector<FlightSample>& flight, const std::vector<AttitudeError>& errors,
                        const FlightPhase& phase);
