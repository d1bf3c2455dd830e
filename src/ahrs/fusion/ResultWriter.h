#pragma once

#include "ahrs/fusion/FusionExchange.h"
#include "ahrs/fusion/InertialLists.h"
#include "ahrs/fusion/ReferenceChooser.h"
#include "ahrs/gnss/GnssPath.h"
#include "foundation/math/SmoothingFilter.h"

/// Makes the records and warning levels of a pass. A record that the pass can't fill keeps its value and
/// time.
class ResultWriter {
public:
    ResultWriter(const FusionSettings& settings, double now);

    const FusionResults& write(const RawSample& sample, const GnssPath& gnss, const InertialLists& lists,
                               const References& references, double time);

private:
    bool isAttitudeKnown(const RawSample& sample, const GnssPath& gnss, const References& references) const;
    /// All levels of the pass, once its records are written.
    void judge(const RawSample& sample, const GnssPath& gnss, const References& references);
    void writeGnss(const GnssPath& gnss);
    void writeAttitude(const RawSample& sample, const InertialLists& lists, const References& references,
                       double time);
    void writeTrack(const GnssPath& gnss, double time);
    void writeRaw(const RawSample& sample);
    void writeSensors(const RawSample& sample, const InertialLists& lists, double time);

    const FusionSettings settings_;
    FusionResults results_;
    // Until a fix has told them, these records hold their defaults.
    bool hasPosition_ = false;
    bool hasAltitude_ = false;
    bool hasGroundSpeed_ = false;
    SmoothingFilter<double> pressure_{1, 0.2};
    TrackHistory track_;
};
