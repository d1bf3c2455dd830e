#include "devices/serial/SerialSensorFactory.h"

#include "foundation/text/IniFile.h"
#include "sensors/core/ISensorHost.h"

SerialSensorFactory::SerialSensorFactory(ISensorHost& host, const SensorManager& sensors,
                                         std::vector<ISensorData::Type> types, std::string name,
                                         std::wstring proposedDevice)
    : NamedSensorFactory(std::move(types), std::move(name)),
      sensors_(sensors),
      host_(host),
      proposedDevice_(std::move(proposedDevice)) {}

void SerialSensorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    settings_ = {.device = ini.get(section, "device"),
                 .bufferSize = ini.getInt(section, "bufferSize"),
                 .timeoutMs = ini.getInt(section, "timeoutMs"),
                 .baudRate = ini.getInt(section, "baudRate")};
}

bool SerialSensorFactory::setup(IniFile& ini, const std::string& section) {
    return host_.editSettings(ini, section,
                              L"device,Device: ," + proposedDevice_ +
                                  L",STRING;"
                                  L"bufferSize,BufferSize: ,256,INT;"
                                  L"timeoutMs,Timeout (milliseconds): ,1100,INT;"
                                  L"baudRate,BaudRate: ,4800,INT;",
                              "CustomSensorSetup.hti", {});
}
