#pragma once

#include <optional>

/// How many feet more an altimeter reads than the satellites measure. The air below changes that slowly; what
/// changes it faster is an error of the satellites. That is disbelieved for as long as the difference had
/// been steady before, but not for ever.
class AltitudeDifference {
public:
    /// With each fix. The altimeter's setting is the standard pressure: a new one would look like an error.
    void measure(double nowSecs, double altimeterFt, double satellitesFt);
    /// Takes over all of the last measurement, unless that is disbelieved.
    void catchUp();

    double get() const { return believedFt_; }
    /// With the error that is disbelieved, if there is one.
    double getWithError() const { return doubtedSinceSecs_ ? last_->differenceFt : believedFt_; }

private:
    struct Fix {
        double secs;
        double altimeterFt;
        double differenceFt;
    };

    bool isDisbelieved(double nowSecs);

    std::optional<Fix> last_;
    double believedFt_ = 0;
    std::optional<double> formerFt_;  // what was believed for long, until an error of some length counted
    double steadySinceSecs_ = 0;
    std::optional<double> doubtedSinceSecs_;
};
