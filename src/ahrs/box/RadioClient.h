#pragma once

#include <bitset>
#include <functional>

#include "ahrs/box/BoxLink.h"
#include "foundation/clock.h"
#include "sensors/records/LocGs_Data.h"

/// The localizer and glideslope receivers of the radio box. Opens no port until there is a box. Main thread
/// only.
class RadioClient {
public:
    RadioClient(const std::string& address, int tcpPort, int udpPort,
                std::function<double()> getSecs = ::getSecs);

    void setIPAddress(const std::string& address) { link_.connect(address); }

    /// Once a frame.
    void Update();

    /// One for each receiver that is heard, to be read until the next Update().
    const std::vector<ISensorData*>& getRecords() const { return records_; }

    /// Whether the last Update() brought a record, or one of the type.
    bool hasNews() const { return news_.any(); }
    bool isNew(ISensorData::Type type) const { return news_[type]; }

private:
    void takeRecord(std::string_view payload);

    const std::function<double()> getSecs_;
    LocGs_Data localizer_{true};
    LocGs_Data glideslope_{false};
    std::vector<ISensorData*> records_;
    std::bitset<ISensorData::typeCount> news_;
    double lastRecordTime_ = 0;
    BoxLink link_;
};
