/*
 * Takes samples through the fusion loop one by one and measures how far its attitude is from the
 * expected one. fly() gives one error per sample, and findWorst() pairs the two lists by index.
 */
#include "Replay.h"

// source is declared before loop, so it is bound before the pointer moves on.
Replay::Replay(const FusionSettings& settings, std::unique_ptr<IRawSource> receiver,
               std::unique_ptr<PlayedSource> sensors)
    : source(*sensors),
      estimators(createRotationEstimations(createRotationEstimationFactories(), 0)),
      loop(settings, {std::move(receiver), std::move(sensors)}, estimators, exchange, {}, 0) {}

void Replay::play(const FlightSample& sample) {
    source.play(sample);
    loop.runPass(sample.time);
}

std::vector<AttitudeError> Replay::fly(const std::vector<FlightSample>& flight) {
    std::vector<AttitudeError> errors;
    for (const FlightSample& sample : flight) {
        play(sample);
        errors.emplace_back(exchange.results.lock()->records.attitude.orientation, sample.attitude);
    }
    return errors;
}

AttitudeError findWorst(const std::vector<FlightSample>& flight, const std::vector<AttitudeError>& errors,
                        const FlightPhase& phase) {
    AttitudeError worst;
    for (std::size_t i = 0; i < flight.size(); ++i) {
        // The end is left out: a sample at 60 s belongs to the climb, not to the take-off.
        if (flight[i].time < phase.start || flight[i].time >= phase.end) continue;
        // std::max would drop a NaN and so hide a failed estimate; as infinity it stays the worst.
        for (const auto angle : {&AttitudeError::roll, &AttitudeError::pitch, &AttitudeError::heading})
            worst.*angle = std::isnan(errors[i].*angle) ? INFINITY : std::max(worst.*angle, errors[i].*angle);
    }
    return worst;
}
