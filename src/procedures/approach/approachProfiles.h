#pragma once

#include <memory>
#include <string>
#include <vector>

#include "procedures/approach/AppRunway.h"

class Context;
class IProcedure;
class IProcedureFactory;

/// The final as the pilot sets it up, from the final approach fix (FAF) down to the airport's elevation.
struct Descent {
    int elevationFt = 0;
    int distanceNm = 0;
    int altitudeFt = 0;   // of the FAF
    int descentRate = 0;  // feet per nautical mile
};

/// A way to land that the pilot can choose.
class IApproachProfile {
public:
    virtual ~IApproachProfile() = default;

    virtual std::wstring getLabel() const = 0;
    /// What it proposes.
    virtual int getFafDistanceNm() const = 0;
    /// From higher up the way would lead down to the circuit and up again to the FAF.
    virtual int getHighestFafFt(int elevationFt) const = 0;
    virtual std::unique_ptr<IProcedure> create(Context& context, const AppRunway& runway,
                                               const Descent& descent, IProcedureFactory* factory) const = 0;
};

using ApproachProfiles = std::vector<std::unique_ptr<IApproachProfile>>;

/// Two long finals, then the left and the right traffic pattern.
ApproachProfiles makeApproachProfiles();
