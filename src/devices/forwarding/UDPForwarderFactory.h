#pragma once

#include "devices/forwarding/PeriodicForwarder.h"
#include "sensors/core/ISensorForwarderFactory.h"

class Context;
class ISensorHost;

/// Its forwarders send every type of data that has a source when they are set up or loaded.
class UDPForwarderFactory final : public ISensorForwarderFactory {
public:
    UDPForwarderFactory(Context& context, ISensorHost& host) : context_(context), host_(host) {}

    bool setup() override;
    bool loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool saveSetupToIni(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensorForwarder> Create() override;
    std::string getName() const override { return "UDP"; }

private:
    void recalculateTypeMapping();
    std::string getFinalTargetAddress() const;

    Context& context_;
    ISensorHost& host_;

    DataSources sources_;
    bool ipv6_ = false;
    bool broadcast_ = true;
    std::string targetAddress_ = "255.255.255.255";  // without broadcast
    int targetPort_ = 1991;
};
