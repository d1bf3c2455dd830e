#include "procedures/approach/ApproachDialog.h"

#include <algorithm>
#include <cmath>

#include "charts/elements/AirportElement.h"
#include "shell/Context.h"
#include "shell/prompts.h"

using namespace irr;
using namespace gui;

static int roundToMultiple(double value, int step) {
    return static_cast<int>(std::lround(value / step) * step);
}

ApproachDialog::ApproachDialog(Context& context, const ApproachProfiles& profiles)
    : SetupDialog(context, "approach", true), profiles_(profiles), profile_(profiles.front().get()) {
    const LayoutWindow& layout = window.getLayout();
    setButtons({&layout.get("bback"), &layout.get("bhelp"), &layout.get("bnext"), &layout.get("binsert")});
    window.placeInstruments(layout.getSpecialRectangle("sattitude"), layout.getSpecialRectangle("scompass"));

    profileList_ = &layout.get<IGUIListBox>("lprofiles");
    for (const auto& profile : profiles) profileList_->addItem(profile->getLabel().c_str());
    fitRows(*profileList_);

    distanceBox_ = addNumberBox("sfinal", {.minimum = 0, .maximum = 50, .smallStep = 1, .largeStep = 5}, 10);
    altitudeBox_ = addNumberBox(
        "saltitude", {.minimum = -2000, .maximum = 30000, .smallStep = 100, .largeStep = 1000}, 5000);
    descentRateText_ = &layout.get("tdescentrate");
}

NumberEditBox* ApproachDialog::addNumberBox(const char* place, const NumberEditBox::Range& range, int value) {
    const core::recti area = window.getLayout().getSpecialRectangle(place);
    NumberEditBox* const box = addNumberEditBox(*context.device->getGUIEnvironment(), window.get(), area,
                                                area.getHeight(), range, value);
    box->getLargeDecrementButton()->setText(L"<<");
    box->getDecrementButton()->setText(L"<");
    box->getIncrementButton()->setText(L">");
    box->getLargeIncrementButton()->setText(L">>");
    box->getStaticText()->setDrawBackground(false);
    return box;
}

SetupDialog::Result ApproachDialog::run(int elevationFt) {
    if (elevationFt == AirportElement::unknownElevation) {
        tellAndWait(context, L"Error: Unknown elevation.");
        return Result::Cancelled;
    }
    if (window.getLayout().isDamaged()) return Result::Cancelled;
    elevationFt_ = elevationFt;
    profileList_->setSelected(0);
    chooseProfile(0);
    return waitForAnswer("ApproachProcedure.hti");
}

Descent ApproachDialog::getDescent() const {
    return {elevationFt_, distanceBox_->getValue(), altitudeBox_->getValue(), descentRate_};
}

void ApproachDialog::processEvent(const SEvent::SGUIEvent& event) {
    if (event.EventType == EGET_LISTBOX_CHANGED && event.Caller == profileList_) {
        if (profileList_->getSelected() >= 0) chooseProfile(profileList_->getSelected());
    } else if (event.EventType == EGET_NUMBER_CHANGED) {
        if (event.Caller == distanceBox_) proposeAltitude();
        if (event.Caller == altitudeBox_) updateDescentRate();
    }
}

void ApproachDialog::chooseProfile(int row) {
    constexpr int usualDescentRate = 500;
    profile_ = profiles_[row].get();
    distanceBox_->setValue(profile_->getFafDistanceNm());
    descentRate_ = usualDescentRate;
    proposeAltitude();
    updateDescentRate();
}

/// That which keeps the descent rate, as far as the profile allows.
void ApproachDialog::proposeAltitude() {
    const double distanceNm = distanceBox_->getValue();
    const int altitudeFt = roundToMultiple(elevationFt_ + descentRate_ * distanceNm, 100);
    const int highestFt = profile_->getHighestFafFt(elevationFt_);
    altitudeBox_->setValue(std::min(altitudeFt, highestFt));
    showDescentRate(altitudeFt > highestFt ? calcDescentRate() : descentRate_);
}

void ApproachDialog::updateDescentRate() {
    descentRate_ = calcDescentRate();
    showDescentRate(descentRate_);
}

/// Without a distance it stays as it is.
int ApproachDialog::calcDescentRate() const {
    if (distanceBox_->getValue() == 0) return descentRate_;
    const double altitudeFt = altitudeBox_->getValue();
    return roundToMultiple((altitudeFt - elevationFt_) / distanceBox_->getValue(), 10);
}

void ApproachDialog::showDescentRate(int rate) {
    descentRateText_->setText((L"=> Descent Rate: " + std::to_wstring(rate) + L" ft/NM").c_str());
}
