#include "panels/instruments/TurnAndSlip.h"

#include <algorithm>
#include <cmath>

#include "sensors/core/SensorManager.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/TurnRate_Data.h"

TurnAndSlip TurnAndSlip::read(const SensorManager& sensors) {
    TurnAndSlip result;
    if (const auto* data = sensors.getLastData<TurnRate_Data>(ISensorData::TURN_RATE);
        data && std::isfinite(data->turnRate))
        result.turnRate = {getTrust(sensors, ISensorData::TURN_RATE), data->turnRate};
    if (const auto* data = sensors.getLastData<Acceleration_Data>(ISensorData::ACCELERATION)) {
        const double all = std::hypot(data->X, data->Y, data->Z);
        if (std::isfinite(all))
            result.slip = {getTrust(sensors, ISensorData::ACCELERATION), all == 0 ? 0 : data->X / all};
    }
    return result;
}

Trust TurnAndSlip::dropWorse() {
    const Trust worstShown = std::max(std::min(turnRate.trust, slip.trust), Trust::Doubtful);
    Trust trust = Trust::Good;
    for (Value* part : {&turnRate, &slip}) {
        if (part->trust > worstShown)
            part->trust = Trust::None;
        else
            trust = std::max(trust, part->trust);
    }
    return turnRate.trust == Trust::None && slip.trust == Trust::None ? Trust::None : trust;
}

double getSlipDeflection(double slip) {
    return std::copysign(1 - std::exp(-1.732875 * std::abs(slip)), slip);
}
