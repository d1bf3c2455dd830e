#include "devices/forwarding/UDPForwarderFactory.h"

#include "devices/SensorRecords.h"
#include "devices/forwarding/UDPForwarder.h"
#include "devices/networkFaults.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/allDataTypes.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"
#include "shell/WifiControl.h"

bool UDPForwarderFactory::setup() {
    constexpr wchar_t description[] =
        L"Ipv6,Use Ipv6,0,BOOLEAN;"
        L"Broadcast,Use broadcast address,1,BOOLEAN;"
        L"TargetAddress,Target address (if no broadcast): ,255.255.255.255,STRING;"
        L"TargetPort,Target port: ,1991,INT;";
    IniEditor editor(context_, "", description, "Forwarding.hti");
    editor.setCheck([this](const IniFile& wanted) {
        loadSetupFromIni(wanted, "");
        const std::wstring fault = findPortFault(targetPort_);
        return fault.empty() && !broadcast_ ? findAddressFault(targetAddress_, ipv6_) : fault;
    });
    IniFile entered;
    return editor.run(entered) && loadSetupFromIni(entered, "");
}

bool UDPForwarderFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    recalculateTypeMapping();
    ipv6_ = ini.getFlag(section, "Ipv6");
    broadcast_ = ini.getFlag(section, "Broadcast");
    targetAddress_ = ini.get(section, "TargetAddress");
    targetPort_ = ini.getInt(section, "TargetPort");
    return true;
}

bool UDPForwarderFactory::saveSetupToIni(IniFile& ini, const std::string& section) {
    ini.set(section, "Ipv6", ipv6_ ? "1" : "0");
    ini.set(section, "Broadcast", broadcast_ ? "1" : "0");
    ini.set(section, "TargetAddress", targetAddress_);
    ini.set(section, "TargetPort", convertToString(targetPort_));
    return true;
}

std::unique_ptr<ISensorForwarder> UDPForwarderFactory::Create() {
    return std::make_unique<UDPForwarder>(
        host_, UDPForwarder::Target{ipv6_, getFinalTargetAddress(), targetPort_}, sources_);
}

void UDPForwarderFactory::recalculateTypeMapping() {
    const SensorManager& sensors = *context_.sensorManager;
    sources_.clear();
    for (const ISensorData::Type type : getAllDataTypes()) {
        ISensor* const source = sensors.getDefaultSensor(type);
        if (source && source != &sensors.getSensorInterface(0)) sources_[type] = source;
    }
}

std::string UDPForwarderFactory::getFinalTargetAddress() const {
    constexpr char allNodes[] = "FF02::1";
    if (!broadcast_) return targetAddress_;
    return ipv6_ ? allNodes : WifiControl(*context_.device).getIpv4WifiBroadcastAddress();
}
