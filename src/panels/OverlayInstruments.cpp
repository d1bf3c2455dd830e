#include "panels/OverlayInstruments.h"

#include "graphics/skin/Skin.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"

using namespace irr;

OverlayInstruments::OverlayInstruments(const Context& context) {
    constexpr s32 margin = 15;
    const s32 width = context.getScreenWidth(), right = width - margin, sixth = width / 6;
    const s32 top = context.getRecommendedButtonHeight() + margin, bottom = top + sixth;
    attitude_ = {.manualPlace = {right - sixth, top, right, bottom}, .place = {0, 0, 100, 100}};
    compass_ = {.manualPlace = {right - width / 3, top, right - sixth, bottom}};
    screenMiddle_ = context.getScreenHeight() / 2;
}

void OverlayInstruments::load(Context& context) {
    const video::SColor corners = context.skin->getColor(gui::EGDC_3D_HIGH_LIGHT);
    const video::SColor outline = context.skin->getColor(gui::EGDC_BUTTON_TEXT);
    auto attitude = std::make_unique<AttitudeIndicator>(context);
    attitude->setStyle(corners, &outline);
    attitude_.instrument = std::move(attitude);
    auto compass = std::make_unique<Compass>(context, [&context] {
        const double bearing = context.procedureManager->getCurrentProcedure()->getShownBearing();
        return bearing < 0 ? std::nullopt : std::optional(bearing);
    });
    compass->setStyle(corners, &outline);
    compass_.instrument = std::move(compass);
}

void OverlayInstruments::unload() {
    attitude_.instrument.reset();
    compass_.instrument.reset();
}

void OverlayInstruments::Overlay::set(bool shallBeOn, const core::recti* newPlace) {
    on = shallBeOn;
    if (newPlace) place = *newPlace;
}

/// Small ones stay where they are, in the outer corner: nowhere else is surely free of buttons.
core::recti OverlayInstruments::getPlace(const Overlay& overlay, bool inManual) const {
    const core::recti place = inManual ? overlay.manualPlace : overlay.place;
    if (!minimized_) return place;
    const core::recti& right = inManual ? attitude_.manualPlace : attitude_.place;
    core::position2di corner = right.LowerRightCorner;
    if (right.getCenter().Y < screenMiddle_) corner.Y = right.UpperLeftCorner.Y;
    return {corner + (place.UpperLeftCorner - corner) / 2, corner + (place.LowerRightCorner - corner) / 2};
}

core::recti OverlayInstruments::getCoveredArea(bool inManual) const {
    return {getPlace(compass_, inManual).UpperLeftCorner, getPlace(attitude_, inManual).LowerRightCorner};
}

void OverlayInstruments::render(bool inManual) const {
    for (const Overlay* overlay : {&compass_, &attitude_})
        if (overlay->isShown(inManual)) overlay->instrument->render(getPlace(*overlay, inManual));
}

bool OverlayInstruments::cover(core::position2di place, bool inManual) const {
    const auto isHit = [&](const Overlay& overlay) {
        return overlay.isShown(inManual) && getPlace(overlay, inManual).isPointInside(place);
    };
    return isHit(attitude_) || isHit(compass_);
}

bool OverlayInstruments::processEvent(const SEvent& event, bool inManual) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return true;
    const bool inside = cover({event.MouseInput.X, event.MouseInput.Y}, inManual);
    if (event.MouseInput.Event == EMIE_LMOUSE_PRESSED_DOWN) pressed_ = tapped_ = inside;
    if (!pressed_) return true;
    tapped_ = tapped_ && inside;
    if (event.MouseInput.Event == EMIE_LMOUSE_LEFT_UP) {
        pressed_ = false;
        if (tapped_) minimized_ = !minimized_;
    }
    return false;
}
