#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "sensors/records/GPS_Data.h"

class IGPS_Subfilter;

/// Holds back fixes that a subfilter doesn't believe, but never for longer than 3.5 s.
class GPS_Filter {
public:
    enum FilterResult { NEW_DATA, NO_NEW_DATA, REJECTED };
    enum QualityRating { RATING_BAD, RATING_DOUBTFUL, RATING_GOOD };

    /// They are asked in this order, up to the first that rejects.
    void addSubFilter(std::unique_ptr<IGPS_Subfilter> subfilter) {
        subfilters_.push_back(std::move(subfilter));
    }

    /// A fix at the position of the current one is always new data. The time is in seconds.
    FilterResult filter(const GPS_Data& fix, double time);

    /// The fix accepted last. Null before the first.
    const GPS_Data* getCurrentData() const { return current_ ? &*current_ : nullptr; }

    /// The worst of all subfilters.
    QualityRating getGPSQualityRating() const;

    void reset();

private:
    void resetSubfilters();

    std::optional<GPS_Data> current_;
    std::uint32_t lastAcceptedTick_ = 0;
    std::uint32_t rejectedTimeStamp_ = 0;
    std::vector<std::unique_ptr<IGPS_Subfilter>> subfilters_;
};

class IGPS_Subfilter {
public:
    virtual ~IGPS_Subfilter() = default;

    virtual bool accept(double time, const GPS_Data& fix) = 0;
    virtual GPS_Filter::QualityRating getGPSQualityRating() const = 0;

    /// Forgets the earlier fixes.
    virtual void reset() = 0;
};

bool isSamePlace(const GPS_Data& a, const GPS_Data& b);
