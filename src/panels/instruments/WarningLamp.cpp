/*
 * Picks a colour for the lamp on each render and tints its picture with it. The type decides who
 * is asked: the sensor manager for DEFAULTSENSORS, the navigation for the others, as long as the
 * data they need is live. render() also stores the square that processEvent() compares taps with.
 * The factory turns the type's name in the settings into the enum and keeps a picture of that type
 * for previews.
 */
#include "panels/instruments/WarningLamp.h"

#include <algorithm>
#include <iterator>

#include "foundation/math/rects.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "gui/CMBox.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/Trust.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

namespace {

const video::SColor green{0xFF00FF00}, yellow{0xFFFFFF00}, red{0xFFFF0000}, white{0xFFFFFFFF};

constexpr ISensorData::Type watchedTypes[] = {ISensorData::ATTITUDE, ISensorData::HEADING,
                                              ISensorData::POSITION, ISensorData::ALTITUDE};

/// By the names in the settings.
constexpr std::string_view typeNames[] = {"DEFAULTSENSORS", "ALTITUDE", "COURSE", "SPEED"};

}  // namespace

WarningLamp::Picture::Picture(Context& context, WarningType type) : drawer_(context.drawer.get()) {
    // Indexed by the type, so the order has to follow WarningType.
    constexpr const char* faces[] = {"media/lamp_bg.png", "media/lamp_alt.png", "media/lamp_course.png",
                                     "media/lamp_speed.png"};
    face_ = context.getPicture(faces[type]);
    gloss_ = type == DEFAULTSENSORS ? context.getPicture("media/lamp.png") : nullptr;
}

void WarningLamp::Picture::draw(const core::recti& square, video::SColor color) const {
    drawer_->setColor(color);
    drawer_->draw(face_, square);
    // White shows the gloss in its own colours and leaves no tint behind in the context's drawer.
    drawer_->setColor(white);
    if (gloss_) drawer_->draw(gloss_, square);
}

WarningLamp::WarningLamp(Context& context, const INavigation& navigation, WarningType type)
    : context_(context), navigation_(navigation), type_(type), picture_(context, type) {}

void WarningLamp::render(const core::recti& area) {
    square_ = makeQuadratic(area);
    picture_.draw(square_, getColor());
}

video::SColor WarningLamp::getColor() const {
    const SensorManager& sensors = *context_.sensorManager;
    if (type_ == DEFAULTSENSORS) {
        const ISensor::WarningLevel worst = sensors.getDefaultSensorsWarningLevel();
        return worst == ISensor::GOOD ? green : worst == ISensor::MAYBE_WRONG ? yellow : red;
    }
    // Nobody knows what the aircraft keeps without the data for it.
    constexpr ISensorData::Type sources[] = {ISensorData::ALTITUDE, ISensorData::POSITION,
                                             ISensorData::GROUND_SPEED};
    constexpr INavigation::Quantity quantities[] = {INavigation::Altitude, INavigation::Course,
                                                    INavigation::GroundSpeed};
    // Both tables start at ALTITUDE, as DEFAULTSENSORS has returned above: COURSE is 2 and gives
    // index 1, the position as source and the course as quantity.
    const int index = type_ - ALTITUDE;
    if (!isLive(getTrust(sensors, sources[index]))) return white;
    // An empty answer differs from false: it makes the lamp white, false makes it yellow. These
    // lamps never turn red.
    const auto isKept = navigation_.isKept(quantities[index]);
    return !isKept ? white : *isKept ? green : yellow;
}

bool WarningLamp::processEvent(const SEvent& event) {
    // True is the answer for every event that the lamp doesn't use. The area is tested because a
    // rectangle counts its edges as inside, so the empty square of a lamp not yet drawn would
    // still take a tap at 0, 0.
    if (type_ != DEFAULTSENSORS || event.EventType != EET_MOUSE_INPUT_EVENT ||
        event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN || square_.getArea() == 0 ||
        !square_.isPointInside({event.MouseInput.X, event.MouseInput.Y}))
        return true;
    new CMBox(*context_.device, getSensorList(), 1, 1, L"OK");
    return false;
}

std::wstring WarningLamp::getSensorList() const {
    const SensorManager& sensors = *context_.sensorManager;
    std::string text = "Sensor Details:\n";
    for (std::size_t i = 1; i < sensors.getSensorInterfaceCount(); ++i) {
        const ISensor& sensor = sensors.getSensorInterface(i);
        text += "\nSensor: " + sensor.getName() + "\n" + sensor.getSensorDetails() + "\n";
        for (const auto type : watchedTypes) {
            // A sensor that is the default for several types gets a line for each; one that is the
            // default for none shows only its details.
            if (sensors.getDefaultSensor(type) != &sensor) continue;
            constexpr const char* accuracies[] = {"high accuracy", "low accuracy", "wrong"};
            text += sensors.getSensorDataFactory(type)->getName() + ": " +
                    accuracies[sensors.getWarning(type)] + "\n";
        }
    }
    return convertUtf8ToWString(text);
}

void WarningLampFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    // An unknown name leaves type and preview as they were. The position found becomes the enum's
    // value, 2 for COURSE, so typeNames has to keep the enum's order.
    const auto* const found = std::ranges::find(typeNames, ini.get(section, "Type"));
    if (found == std::end(typeNames)) return;
    type_ = static_cast<WarningLamp::WarningType>(found - typeNames);
    preview_ = WarningLamp::Picture(context_, type_);
}

bool WarningLampFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section,
                     {{"Type", L"WarningLamp Type: ", IniEntry::joinChoices(typeNames), IniEntry::ONE_OF}},
                     "PanelSetup.hti");
    const bool accepted = editor.run(ini);
    // Written even when the dialog wasn't accepted.
    ini.set(section, "SensorCount", "0");
    return accepted;
}

void WarningLampFactory::renderPreview(const core::recti& area) { preview_.draw(makeQuadratic(area), green); }
