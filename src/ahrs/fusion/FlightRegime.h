/*
 * Derives the phase of flight from the quality of GNSS and the speed, and lets what it remembers
 * run out when good fixes stay away. update measures the age of the phase before it may restart
 * entryTime_.
 */
#pragma once

/// What GNSS tells of the phase of flight. It is remembered for some hours without a good fix.
class FlightRegime {
public:
    enum Regime { Unknown, Moving, MovingWithoutGnss, Slow };

    explicit FlightRegime(double now) : entryTime_(now) {}

    Regime update(bool isGnssGood, bool isSlow, double time) {
        const Regime next = chooseNext(isGnssGood, isSlow, time - entryTime_);
        const bool isSlowAnew = next == Slow && (regime_ != Slow || isGnssGood);
        // While slow, each good fix restarts the time. A flight that loses good GNSS at 1000 s
        // stays MovingWithoutGnss until 19000 s, then becomes Unknown.
        if (isSlowAnew || (regime_ == Moving && next == MovingWithoutGnss)) entryTime_ = time;
        return regime_ = next;
    }

private:
    static constexpr double longestFlightSecs = 18000;
    static constexpr double longestStopSecs = 10800;

    Regime chooseNext(bool isGnssGood, bool isSlow, double secsSinceEntry) const {
        if (isGnssGood) return isSlow ? Slow : Moving;
        // Only a good fix leads out of Unknown.
        if (regime_ == Unknown) return Unknown;
        if (isSlow) return regime_ == Slow && secsSinceEntry > longestStopSecs ? Unknown : Slow;
        return regime_ == MovingWithoutGnss && secsSinceEntry > longestFlightSecs ? Unknown
                                                                                  : MovingWithoutGnss;
    }

    Regime regime_ = Unknown;
    double entryTime_;
};
