#include "devices/gdl90/GDL90SensorFactory.h"

#include <cerrno>

#include "devices/gdl90/ReceiverPort.h"
#include "devices/networkFaults.h"
#include "foundation/text/IniFile.h"
#include "net/sockets/IPv6UDPSocket.h"
#include "net/sockets/SharedPort.h"
#include "sensors/core/ISensorHost.h"

namespace {

constexpr wchar_t setupGUI[] =
    L"port,Port (UDP):,4000,INT;"
    L"flavor,Flavor:,Generic\\;Talos\\;Levil\\;PilotAware\\;uAvionix,ONE_OF;"
    L"useSerial,Use Serial Port instead of UDP,0,BOOLEAN;"
    L"deviceNode,Device Node: ,/dev/ttyUSB0,STRING;"
    L"baudRate,Baudrate: ,230400,INT;";

GDL90Flavor parseFlavor(const std::string& text) {
    if (text == "Talos") return GDL90Flavor::Talos;
    if (text == "Levil") return GDL90Flavor::Levil;
    if (text == "PilotAware") return GDL90Flavor::PilotAware;
    if (text == "uAvionix") return GDL90Flavor::uAvionix;
    return GDL90Flavor::Generic;
}

void listenToDatagrams(GDL90Links& links, int port) {
    const auto open = [&]() -> SharedPort::Receive {
        const auto socket = std::make_shared<IPv6UDPSocket>();
        if (socket->bind(port, true)) return SharedPort::from(socket);
        // After any other failure the sensor reports that nothing comes.
        if (errno == EADDRINUSE) links.portInUse = port;
        return nullptr;
    };
    links.endpoints.push_back(std::make_unique<SharedPort>("GDL90 " + std::to_string(port), open));
}

}  // namespace

void GDL90SensorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    flavor_ = parseFlavor(ini.get(section, "flavor"));
    useSerial_ = ini.getFlag(section, "useSerial");
    if (useSerial_) {
        deviceNode_ = ini.get(section, "deviceNode");
        baudRate_ = ini.getInt(section, "baudRate");
    } else {
        port_ = ini.getInt(section, "port");
    }
}

bool GDL90SensorFactory::setup(IniFile& ini, const std::string& section) {
    const auto check = [&section](const IniFile& wanted) {
        return wanted.getFlag(section, "useSerial") ? L"" : findPortFault(wanted.getInt(section, "port"));
    };
    return host_.editSettings(ini, section, setupGUI, "CustomSensorSetup.hti", check);
}

std::unique_ptr<ISensor> GDL90SensorFactory::Create() {
    return std::make_unique<GDL90Sensor>(host_, sensors_, openLinks(), flavor_);
}

GDL90Links GDL90SensorFactory::openLinks() const {
    GDL90Links links;
    if (useSerial_) {
        const auto open = [baudRate = baudRate_, device = deviceNode_](RS232& port) {
            port.open(baudRate, device, false, false);
        };
        const auto tellOfFailure = [&host = host_] {
            host.showError(L"Error while opening the device node.");
        };
        links.endpoints.push_back(std::make_unique<ReceiverPort>(deviceNode_, open, tellOfFailure));
        return links;
    }

    if (const std::wstring fault = findPortFault(port_); !fault.empty()) host_.showError(fault);
    listenToDatagrams(links, port_);
    if (flavor_ == GDL90Flavor::Talos) {
        constexpr int secondPort = 5001;
        constexpr int tcpPort = 8081;
        listenToDatagrams(links, secondPort);
        links.listener = std::make_unique<IPv4TCPSocket>();
        links.listener->bind(tcpPort, false);
        links.listener->listen(10);
    }
    return links;
}
