#pragma once

#include <cstdint>
#include <limits>
#include <optional>

#include "devices/SmoothingFilter.h"
#include "devices/gdl90/GDL90Flavor.h"
#include "devices/gdl90/GDL90Trim.h"
#include "devices/gdl90/messages/GDL90Messages.h"
#include "foundation/irrlicht.h"
#include "sensors/core/ISensor.h"

class SensorRecords;

/// Works out the flight data of the own aircraft from what a receiver said last. Receivers differ widely in
/// what they send, so most records have several sources, of which the first one counts that is there.
class GDL90FlightData {
public:
    /// `messages` and `records` must outlive this.
    GDL90FlightData(const GDL90Messages& messages, SensorRecords& records, GDL90Flavor flavor);

    /// Brings all records up to date but those of other aircraft and ground stations. `now` is that of
    /// getSecs().
    void updateDataExceptTrafficAndUAT(double now);
    /// For frames in which nothing came: data whose messages are too old lose their source.
    void expire(double now);

    GDL90Trim trim;

private:
    /// A direction in degrees that stays when its source is gone.
    struct Direction {
        float degrees = std::numeric_limits<float>::quiet_NaN();
        bool isLive = false;

        /// The first source of each update counts.
        void update(double newDegrees);
        bool isKnown() const;
    };
    /// Where a rate of change is measured from.
    struct Reference {
        double value;
        double time;
    };

    template <class Message>
    const Message* get() const {
        return messages_.getMsgIfValid<Message>(now_);
    }
    const OwnShipGDL90Message* getOwnShip() const;
    /// In hPa.
    std::optional<double> getStaticPressure() const;

    template <class Record>
    void set(std::optional<double> value);

    void updateRecords();
    void updateDirections();
    const Direction* findHeading() const;
    void updateAttitude();
    bool updateRollAndPitch();
    void updateExtendedHeading();
    void updateAcceleration();
    void updateTurnRate();
    std::optional<double> measureTurnRate();
    std::optional<double> findAirSpeed() const;
    std::optional<double> findVerticalSpeed();
    std::optional<double> measureVerticalSpeed();
    void updatePressures();
    void updateTemperature();
    void updateAngleOfAttack();
    bool updatePosition();
    std::optional<double> findGroundSpeed() const;
    std::optional<double> findAltitude() const;
    void updateGPS(bool isPositionNew);

    const GDL90Messages& messages_;
    SensorRecords& records_;
    const GDL90Flavor flavor_;

    double now_ = 0;
    std::uint32_t timeStamp_ = 0;

    // Radians, positive with the right wing up and with the nose down
    double roll_ = 0;
    double pitch_ = 0;

    Direction track_;
    Direction trueHeading_;
    Direction magneticHeading_;

    const Direction* headingSource_ = nullptr;    // null: no reference
    Reference headingReference_ = {};             // degrees
    std::optional<Reference> pressureReference_;  // hPa

    SmoothingFilter<double> headingRateFilter_{3};
    SmoothingFilter<double> gyroFilter_{2};
    SmoothingFilter<double> climbFilter_{3};
    SmoothingFilter<irr::core::vector3d<double>> accelerationFilter_{2};
};
