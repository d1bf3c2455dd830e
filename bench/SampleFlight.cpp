/*
 * Runs the program against a simulated receiver in a temporary home, joined by a port that is
 * written into the settings before the program starts and is also given to the receiver.
 */
#include "SampleFlight.h"

#include <unistd.h>

#include <cstdlib>

#include "app/Application.h"
#include "foundation/text/IniFile.h"
#include "panels/PanelManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/sensorSettings.h"
#include "support/prepareHome.h"

// The members are built in the order of their declaration: the home needs port_, and the program
// needs the finished home. Process 41234 gets port 21234.
SampleFlight::SampleFlight(irr::IrrlichtDevice& device, Page page, bool withLand)
    : port_(20000 + getpid() % 20000),
      home_(prepareHome(withLand)),
      context_(std::make_unique<Application>(&device, (home_ / "aurilon").c_str(), true)),
      receiver_(port_) {
    constexpr int secondsToFirstTurn = 60;
    for (int i = 0; i < secondsToFirstTurn * Receiver::ticksPerSecond; ++i) receiver_.fly();
    for (int i = 0; i < page; ++i) context_->panelManager->nextPage();
}

SampleFlight::~SampleFlight() {
    // Fetched first, because the device is reached through the context, which goes next.
    irr::gui::IGUIEnvironment& gui = *context_->device->getGUIEnvironment();
    context_.reset();
    gui.clear();
    std::filesystem::remove_all(home_);
}

std::filesystem::path SampleFlight::prepareHome(bool withLand) const {
    const std::string home =
        std::filesystem::temp_directory_path() / ("aurilon-flight-" + std::to_string(port_));
    if (::prepareHome(home, withLand) != 0) std::abort();
    const std::string settingsPath = home + "/data/config.ini";
    IniFile settings(settingsPath);
    settings.set(getSensorSection(1), "port", std::to_string(port_));
    if (!settings.save(settingsPath)) std::abort();
    return home;
}

void SampleFlight::report() {
    receiver_.fly();
    receiver_.report();
}
