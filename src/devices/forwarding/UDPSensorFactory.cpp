#include "devices/forwarding/UDPSensorFactory.h"

#include "devices/networkFaults.h"
#include "foundation/text/IniFile.h"
#include "sensors/core/ISensorHost.h"

void UDPSensorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    constexpr int formerTimeOutMs = 500;  // was the standard
    const int timeOutMs = ini.getInt(section, "timeOut");
    settings_ = {.ipv6 = ini.getFlag(section, "ipv6"),
                 .bindPort = ini.getInt(section, "bindPort"),
                 .bufferSize = ini.getInt(section, "bufferSize"),
                 .timeOutMs = timeOutMs == formerTimeOutMs ? UDPSensor::Settings().timeOutMs : timeOutMs};
}

bool UDPSensorFactory::setup(IniFile& ini, const std::string& section) {
    constexpr wchar_t description[] =
        L"ipv6,Use IPv6,0,BOOLEAN;"
        L"bindPort,Bind to port:,1991,INT;"
        L"bufferSize,Buffer Size:,1048576,INT;"
        L"timeOut,Timeout (milliseconds):,2500,INT;";
    const auto check = [&section](const IniFile& wanted) {
        return findPortFault(wanted.getInt(section, "bindPort"));
    };
    return host_.editSettings(ini, section, description, "Forwarding.hti", check);
}

std::unique_ptr<ISensor> UDPSensorFactory::Create() {
    return std::make_unique<UDPSensor>(host_, sensors_, settings_);
}
