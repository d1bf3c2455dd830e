#pragma once

#include <bitset>
#include <functional>

#include "ahrs/box/BoxLink.h"
#include "foundation/clock.h"
#include "sensors/core/IRadioManager.h"
#include "sensors/records/LocGs_Data.h"

/// The localizer and glideslope receivers of the radio box, each of which counts as a radio while it is
/// heard. Opens no port until there is a box. Main thread only.
class RadioClient final : public IRadioManager {
public:
    RadioClient(const std::string& address, int tcpPort, int udpPort,
                std::function<double()> getSecs = ::getSecs);

    void setIPAddress(const std::string& address) { link_.connect(address); }

    void Update() override;
    int getRadioCount() const override { return static_cast<int>(radios_.size()); }
    ISensorData* getReceiverData(int radio, int index) override;

    /// Whether the last Update() brought a record, or one of the type.
    bool hasNews() const { return news_.any(); }
    bool isNew(ISensorData::Type type) const { return news_[type]; }

private:
    void takeRecord(std::string_view payload);

    const std::function<double()> getSecs_;
    LocGs_Data localizer_{true};
    LocGs_Data glideslope_{false};
    std::vector<ISensorData*> radios_;
    std::bitset<ISensorData::typeCount> news_;
    double lastRecordTime_ = 0;
    BoxLink link_;
};
