/*
 * Polls the capacity and status files of up to four batteries, and turns them into a fill, a power
 * state, a smoothed charging speed and two warnings. update() keeps the old fill and state before
 * it reads new ones, since the warnings react to the change between them. The addresses of fill_
 * and state_ serve as owners of the messages, so that neither warning replaces the other.
 */
#include "sensors/core/BatteryWatch.h"

#include <fcntl.h>
#include <unistd.h>

#include <charconv>
#include <cmath>
#include <optional>

#include "foundation/text/strings.h"
#include "sensors/core/ISensorHost.h"

namespace {

constexpr SampleListSettings smoothing = {.resolution = 1, .sigma = 3};
// A reading of 15 percent thus counts as low, and 16 doesn't.
constexpr double lowFill = 0.15F;  // a little above 15 %
constexpr int forever = -1;

/// The first line of a small file. So short a text needs no allocation.
std::optional<std::string> readLine(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    char bytes[64];
    const ssize_t size = read(file, bytes, sizeof bytes);
    close(file);
    const std::string_view text(bytes, size > 0 ? size : 0);
    // The line break has to go, because readState() compares the whole line with a word.
    return std::string(text.substr(0, text.find('\n')));
}

std::optional<std::string> readFirst(const std::array<std::string, 4>& paths) {
    for (const std::string& path : paths) {
        if (auto line = readLine(path)) return line;
    }
    return {};
}

}  // namespace

// chargeSpeeds_ is obtained from fills_, which therefore has to be declared before it.
BatteryWatch::BatteryWatch(ISensorHost& host, double now, const std::string& folder)
    : host_(host),
      lastReading_(now),
      fills_(smoothing, 1, 0),
      chargeSpeeds_(fills_.addDerivative(smoothing, 0, 0)) {
    // The order decides which battery gives the fill: the first whose file opens. The state takes
    // all of them into account.
    constexpr const char* names[] = {"/BAT0", "/BAT1", "/CMB1", "/CMB0"};
    for (std::size_t i = 0; i < std::size(names); ++i) {
        fillFiles_[i] = folder + names[i] + "/capacity";
        stateFiles_[i] = folder + names[i] + "/status";
    }
}

void BatteryWatch::update(double now) {
    if (now - lastReading_ <= 1) return;
    lastReading_ = now;
    const double previousFill = fill_;
    const State previousState = state_;
    readFill(now);
    readState();
    warnOfLostPower(previousState);
    warnOfLowFill(previousFill);
}

void BatteryWatch::readFill(double now) {
    const auto line = readFirst(fillFiles_);
    if (!line) return;
    double percent = 0;
    std::from_chars(line->data(), line->data() + line->size(), percent);
    fill_ = percent / 100;

    // Only a changed fill becomes a sample, which is why the newest sample tells the time of the
    // last change. A step of one percent is 0.01, far above this tolerance.
    if (std::abs(fill_ - fills_.newest().value) <= 0.0001) return;
    ++changes_;
    fills_.addSample(fill_, now);
}

/// Without external power, two batteries are mostly emptied one after the other.
void BatteryWatch::readState() {
    bool isFound = false, isDischarging = false;
    for (const std::string& path : stateFiles_) {
        const auto line = readLine(path);
        isFound = isFound || line;
        isDischarging = isDischarging || line == "Discharging";
    }
    // When no status file opens, the former state stays, so a failed reading raises no alarm.
    if (isFound) state_ = isDischarging ? DISCHARGING : POWERED;
}

void BatteryWatch::warnOfLostPower(State previous) {
    // The first reading comes from NO_BATTERY, so starting on battery gives no warning.
    if (previous == POWERED && state_ != POWERED)
        host_.setMessage(&state_, L"\nExternal power lost.\n", ISensorHost::RED, forever);
    if (previous != POWERED && state_ == POWERED) host_.removeMessage(&state_);
}

void BatteryWatch::warnOfLowFill(double previous) {
    // Falling from 16 to 15 percent shows the message, each further percent renews it with the new
    // number, and rising from 15 to 16 removes it.
    if (fill_ > lowFill) {
        if (previous <= lowFill) host_.removeMessage(&fill_);
    } else if (state_ != NO_BATTERY && std::abs(fill_ - previous) > 0.005) {
        const int percent = static_cast<int>(fill_ * 100 + 0.5);
        host_.setMessage(&fill_, L"\nLow Battery: " + convertToWString(percent) + L"%\n", ISensorHost::RED,
                         forever);
    }
}

bool BatteryWatch::getChargeSpeed(double& perSecond) {
    // A single change gives a level but no speed yet.
    if (changes_ < 2) return false;
    perSecond = chargeSpeeds_.calcLastValueBlured();
    return true;
}
