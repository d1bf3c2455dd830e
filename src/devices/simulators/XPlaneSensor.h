#pragma once

#include <string_view>

#include "devices/RecordSensor.h"
#include "devices/simulators/XPlaneTraffic.h"
#include "net/sockets/SharedPort.h"

class GPS_Data;
class ISensorHost;

/// Takes the data output of the X-Plane flight simulator from UDP.
class XPlaneSensor final : public RecordSensor {
public:
    static std::vector<ISensorData::Type> getTypes();

    XPlaneSensor(ISensorHost& host, const SensorManager& sensors, int port, SensorClock clock = {});

    std::string getName() const override;
    bool Update() override;
    WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override;

private:
    using Values = XPlaneTraffic::Values;

    void readDatagram(std::string_view datagram);
    void readRecord(int index, const Values& values);
    void setTime(float utcHours);
    void setSpeeds(double airSpeed, double groundSpeed);
    void setAtmosphere(double pressureInHg, double temperature);
    void setYawRate(double radiansPerSecond);
    void setAttitude(double pitch, double roll, double heading);
    void setSideslip(double degrees);
    void setPosition(double latitude, double longitude, double altitudeFt);
    void setDeflection(bool isLocalizer, float dots);
    void updateAvailability();
    /// The fix, which counts as new from now on.
    GPS_Data& changeFix();

    ISensorHost& host_;
    SharedPort port_;
    std::vector<char> buffer_;
    XPlaneTraffic traffic_;
    SampleList<double> turnRates_{{.resolution = 0.001, .sigma = 2, .angles = true}, 0, 0};
    bool isNoticeShown_ = false;
    std::uint32_t lastDatagramMs_;
    std::uint32_t lastTimeOfDayMs_ = 0;

    // The time of the running Update()
    std::uint32_t nowMs_ = 0;
    double nowSecs_ = 0;
};
