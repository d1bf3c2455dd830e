#pragma once

#include <cstdint>
#include <optional>

#include "devices/gdl90/GDL90Flavor.h"
#include "devices/gdl90/GDL90Trim.h"
#include "devices/gdl90/messages/GDL90Messages.h"
#include "foundation/irrlicht.h"
#include "foundation/math/SmoothingFilter.h"
#include "sensors/core/ISensor.h"

class SensorRecords;

/// Works out the flight data of the own aircraft from what a receiver said last. Receivers differ widely in
/// what they send, so most records have several sources, of which the first one counts that is there. A
/// record changes only when its source has said something new; without a source only its warning does.
class GDL90FlightData {
public:
    /// `messages`, `records` and `trim` must outlive this.
    GDL90FlightData(const GDL90Messages& messages, SensorRecords& records, const GDL90Trim& trim,
                    GDL90Flavor flavor);

    /// Brings all records up to date but those of other aircraft and ground stations: once a frame, whether
    /// anything has come or not. `now` is that of getSecs(), as the new messages have it.
    void updateDataExceptTrafficAndUAT(double now);

private:
    struct Measurement {
        double value;
        double time;  // when it came
    };
    using Source = std::optional<Measurement>;

    template <class Message>
    const Message* get() const {
        return messages_.getMsgIfValid<Message>(now_);
    }
    template <class Message>
    double getTime(const Message&) const {
        return messages_.getTime<Message>();
    }
    template <class Message>
    Measurement measure(const Message& message, double value) const {
        return {value, getTime(message)};
    }
    const OwnShipGDL90Message* getOwnShip() const;
    /// In hPa.
    Source findStaticPressure() const;

    bool isNew(double time) const { return time == now_; }
    template <class Record>
    void set(const Record& record, double time, ISensor::WarningLevel warning = ISensor::GOOD);
    template <class Record>
    void set(const Source& source);

    void updateDirections();
    const Source* findHeading() const;
    void updateHeading();
    void updateAttitude();
    void updateExtendedHeading();
    void updateAcceleration();
    void updateTurnRate();
    void measureTurnRate();
    Source findAirSpeed() const;
    Source findVerticalSpeed();
    Source measureVerticalSpeed();
    void updatePressures();
    void updateTemperature();
    void updateAngleOfAttack();
    void updatePosition();
    Source findGroundSpeed() const;
    void updateAltitude();
    void updateGPS();

    const GDL90Messages& messages_;
    SensorRecords& records_;
    const GDL90Trim& trim_;
    const GDL90Flavor flavor_;

    double now_ = 0;
    std::uint32_t timeStamp_ = 0;

    // Degrees
    Source track_;
    Source trueHeading_;
    Source magneticHeading_;

    const Source* headingSource_ = nullptr;  // null: no reference
    Measurement headingReference_ = {};      // degrees
    Source turnRate_;                        // from the change of the heading
    Source pressureReference_;               // hPa
    Source climb_;                           // from the change of the pressure

    SmoothingFilter<double> headingRateFilter_{3};
    SmoothingFilter<double> gyroFilter_{2};
    SmoothingFilter<double> climbFilter_{3};
    SmoothingFilter<irr::core::vector3d<double>> accelerationFilter_{2};
};
