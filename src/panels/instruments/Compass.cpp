#include "panels/instruments/Compass.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "graphics/drawing/Drawer2D.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/Heading_Data.h"
#include "shell/Context.h"

using namespace irr;

Compass::Compass(Context& context, CourseSource getCourse)
    : RoundInstrument(context),
      getCourse_(std::move(getCourse)),
      rose_(loadPicture("comp_bg")),
      aircraft_(loadPicture("comp_plane")),
      marker_(loadPicture("comp_bug")) {}

void Compass::setStyle(video::SColor corners, const video::SColor* outline) {
    cornerColor_ = outline ? std::optional(corners) : std::nullopt;
    outlineColor_ = outline ? std::optional(*outline) : std::nullopt;
}

Compass::Heading Compass::getHeading(const SensorManager& sensors) {
    ISensor* const source = sensors.getDefaultSensor(ISensorData::HEADING);
    if (!source) return {};
    Heading heading;
    if (const auto* data = dynamic_cast<Heading_Data*>(source->getData(ISensorData::HEADING))) {
        heading = {getTrust(sensors, source, ISensorData::HEADING), Angle0to360(data->heading)};
    } else if (const auto* gps = dynamic_cast<GPS_Data*>(source->getData(ISensorData::GPS));
               gps && gps->trackAvailable) {
        heading = {getTrust(sensors, source, ISensorData::GPS), Angle0to360(gps->groundTrack)};
    }
    return heading.trust != Trust::None && std::isfinite(heading.degrees) ? heading : Heading();
}

Trust Compass::drawDial() {
    const Heading heading = getHeading(*context_.sensorManager);
    if (heading.trust == Trust::None) {
        drawer_.setColor(0xFF000000);
        draw(rose_);
        drawer_.setColor(0xFFFFFFFF);
        draw(aircraft_);
        return Trust::None;
    }
    heading_ = heading.degrees;
    draw(rose_, -heading_);
    draw(aircraft_);
    drawMarker(markedBearing_, {255, 255, 134, 0});
    if (const auto course = getCourse_()) drawMarker(*course, {255, 255, 80, 255});
    return heading.trust;
}

void Compass::drawMarker(double bearing, video::SColor color) {
    drawer_.setColor(color);
    draw(marker_, bearing - heading_);
    drawer_.setColor(0xFFFFFFFF);
}

bool Compass::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return true;
    const SEvent::SMouseInput& mouse = event.MouseInput;
    if (area_.getArea() == 0 || !area_.isPointInside({mouse.X, mouse.Y})) return true;
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) return false;
    if (!mouse.isLeftPressed() && mouse.Event != EMIE_LMOUSE_LEFT_UP) return true;

    const core::position2di touched = core::position2di(mouse.X, mouse.Y) - area_.getCenter();
    const double fromRight = std::atan2(double(-touched.Y), double(touched.X)) * degreesPerRadian;
    markedBearing_ = heading_ + 90 - fromRight;
    return false;
}
