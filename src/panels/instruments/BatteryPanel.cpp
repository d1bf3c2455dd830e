#include "panels/instruments/BatteryPanel.h"

#include <algorithm>
#include <cmath>

#include "foundation/clock.h"
#include "foundation/math/rects.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "graphics/drawing/Drawer2D.h"
#include "gui/CMBox.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"

using namespace irr;

/// Red up to a fifth, over yellow to green from four fifths on.
static video::SColor getFillColor(double fill) {
    const auto part = [](double value) { return u32(std::lround(std::clamp(value, 0.0, 255.0))); };
    return {255, part(850 * (0.8 - fill)), part(850 * (fill - 0.2)), 0};
}

BatteryPanel::BatteryPanel(Context& context)
    : context_(context),
      drawer_(*context.drawer),
      shadow_(context.getPicture("media/battery2Shadow.png")),
      body_(context.getPicture("media/battery2Color.png")),
      light_(context.getPicture("media/battery2Light.png")),
      unknown_(context.getPicture("media/battery2Unknown.png")),
      charging_(context.getPicture("media/battery2Charging.png")) {}

void BatteryPanel::render(const core::recti& area) {
    const SensorManager& sensors = *context_.sensorManager;
    draw(area, {BatteryWatch::State(sensors.getBatteryState()), sensors.getBatteryFill()});
}

void BatteryPanel::draw(const core::recti& area, const Battery& battery) {
    area_ = makeXic(area, 256.0f / 119);
    const double fill = battery.state == BatteryWatch::NO_BATTERY ? 0 : std::clamp(battery.fill, 0.0, 1.0);
    const s32 end = area_.UpperLeftCorner.X + s32(std::lround(area_.getWidth() * fill));
    const auto drawBody = [&](s32 left, s32 right, double from, double to) {
        if (left == right) return;
        const f32 u1 = f32(from), u2 = f32(to);
        drawer_.setTextureCoordinates({{{u1, 0}, {u2, 0}, {u1, 1}, {u2, 1}}});
        drawer_.draw(body_, {left, area_.UpperLeftCorner.Y, right, area_.LowerRightCorner.Y});
    };
    drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer_.draw(shadow_, area_);
    drawer_.setColor(getFillColor(fill));
    drawBody(area_.UpperLeftCorner.X, end, 0, fill);
    drawer_.setColor(0xFFFFFFFF);
    drawBody(end, area_.LowerRightCorner.X, fill, 1);
    drawer_.setTextureCoordinates({{{0, 0}, {1, 0}, {0, 1}, {1, 1}}});
    drawer_.draw(light_, area_);
    if (battery.state == BatteryWatch::NO_BATTERY) drawer_.draw(unknown_, area_);
    if (battery.state == BatteryWatch::POWERED) drawer_.draw(charging_, area_);
    drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}

bool BatteryPanel::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT || event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN ||
        area_.getArea() == 0 || !area_.isPointInside({event.MouseInput.X, event.MouseInput.Y}))
        return true;
    showMessageBox(*context_.device, describe(getBattery()));
    return false;
}

BatteryPanel::Battery BatteryPanel::getBattery() const {
    SensorManager& sensors = *context_.sensorManager;
    Battery battery{BatteryWatch::State(sensors.getBatteryState()), sensors.getBatteryFill()};
    double speed;
    if (sensors.getBatteryChargeSpeed(speed)) {
        battery.chargePerSecond = speed;
        battery.measurementAge = getSecs() - sensors.getLastChargeSpeedMeasurementTime();
    }
    return battery;
}

std::wstring BatteryPanel::describe(const Battery& battery) {
    std::string text = "Battery Status: ";
    if (battery.state == BatteryWatch::NO_BATTERY) {
        text += "unknown";
    } else {
        text += std::to_string(int(0.5 + battery.fill * 100)) + "%\n";
        text += battery.state == BatteryWatch::DISCHARGING ? "not charging\n" : "charging\n";
    }
    if (battery.chargePerSecond) {
        const double speed = *battery.chargePerSecond;
        text += "\nLast measurement (" + roundToString(battery.measurementAge / 60, 2) + " minutes ago):\n";
        double hours = -1;
        if (speed > 1e-6) {
            text += "Charging with: " + convertToString(speed * 100) + " % per second\n";
            text += "Time until fully charged: ";
            hours = (1 - battery.fill) / speed / 3600;
        } else if (speed < -1e-6) {
            text += "Discharging with: " + roundToString(-speed * 100 * 3600, 2) + " % per hour\n";
            text += "Time remaining: ";
            hours = -battery.fill / speed / 3600;
        }
        if (hours >= 0) {
            text += std::to_string(int(hours)) + " hours ";
            text += std::to_string(int((hours - int(hours)) * 60)) + " min";
        }
    }
    return convertStringToWString(text);
}

bool BatteryPanelFactory::setup(IniFile& ini, const std::string& section) {
    ini.set(section, "SensorCount", "0");
    return true;
}
