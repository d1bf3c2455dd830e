#include "procedures/intercept/InterceptDialog.h"

#include "charts/IChart.h"
#include "foundation/files/Logger.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/emptyHint.h"
#include "procedures/intercept/connectedAirways.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"
#include "shell/prompts.h"

using namespace irr;
using namespace gui;

InterceptDialog::InterceptDialog(Context& context) : SetupDialog(context, "intercept", false) {
    const LayoutWindow& layout = window.getLayout();
    const auto getAlternative = [&layout](const char* first, const char* second) {
        return Alternative{&layout.get<IGUICheckBox>(first), &layout.get<IGUICheckBox>(second)};
    };
    airwayOrRadial_ = getAlternative("cairway", "cradial");
    airways_ = &layout.get<IGUIListBox>("lbox");
    radial_ = &layout.get<IGUIEditBox>("eradial");
    airwayPage_ = {getAlternative("cawyto", "cawyfrom"),
                   &layout.get<IGUIEditBox>("eawyintoff"),
                   {&layout.get("tconnawy"), airways_, &layout.get("tawyintoff")}};
    radialPage_ = {getAlternative("cradto", "cradfrom"),
                   &layout.get<IGUIEditBox>("eradintoff"),
                   {&layout.get("tradial"), radial_, &layout.get("tradintoff")}};

    setButtons({&layout.get("back"), &layout.get("help"), &layout.get("next"), &layout.get("binsert")});
    fitRows(*airways_);
    emptyHint_ = addEmptyHint(*context.device->getGUIEnvironment(), *airways_,
                              L"No airway begins or ends at this fix. Tap Radial to enter a bearing.");
    window.placeInstruments(layout.getSpecialRectangle("attPort"), layout.getSpecialRectangle("compPort"));
}

void InterceptDialog::setDefaults() {
    line_ = {};
    airwayOrRadial_.select(true);
    airways_->clear();
    airwayIds_.clear();
    emptyHint_->setVisible(true);
    radial_->setText(L"0");
    for (const Page* page : {&airwayPage_, &radialPage_}) {
        page->toOrFrom.select(line_.to);
        page->interceptOffset->setText(convertToWString(line_.interceptOffset).c_str());
    }
}

void InterceptDialog::Page::setVisible(bool visible) const {
    toOrFrom.first->setVisible(visible);
    toOrFrom.second->setVisible(visible);
    interceptOffset->setVisible(visible);
    for (IGUIElement* element : others) element->setVisible(visible);
}

void InterceptDialog::updateGuiVisibility() const {
    airwayPage_.setVisible(airwayOrRadial_.isFirst());
    radialPage_.setVisible(!airwayOrRadial_.isFirst());
}

void InterceptDialog::listAirways(int fixId) {
    if (!context.chart) return;
    const IChartElement* const element = context.chart->getChartElement(fixId);
    const bool isFixKnown = element != nullptr;
    const std::optional<ChartPosition> place =
        isFixKnown ? element->getPosition() : findOwnPosition(*context.sensorManager);
    if (!place) return;
    fix_ = *place;
    for (const auto& [text, id] : findConnectedAirways(*context.chart, fix_, isFixKnown)) {
        airways_->addItem(convertUtf8ToWString(text).c_str());
        airwayIds_.push_back(id);
    }
    if (airwayIds_.empty()) return;
    airways_->setSelected(0);
    emptyHint_->setVisible(false);
}

SetupDialog::Result InterceptDialog::run(int fixId) {
    if (window.getLayout().isDamaged()) return Result::Cancelled;
    setDefaults();
    updateGuiVisibility();
    listAirways(fixId);
    return waitForAnswer("Intercept.hti");
}

void InterceptDialog::processEvent(const SEvent::SGUIEvent& event) {
    if (event.EventType != EGET_CHECKBOX_CHANGED) return;
    for (const Alternative* boxes : {&airwayOrRadial_, &airwayPage_.toOrFrom, &radialPage_.toOrFrom})
        boxes->processEvent(event);
    updateGuiVisibility();
}

/// Towards the fix. Without one the user or the log has been told why.
std::optional<double> InterceptDialog::readAirwayCourse() const {
    const s32 row = airways_->getSelected();
    if (row < 0) {
        tellAndWait(context, L"You need to specify an airway.");
        return std::nullopt;
    }
    const std::optional<double> course = findCourseToFix(*context.chart, airwayIds_[row], fix_);
    if (!course) writeLog("Error: Airway not found.\n");
    return course;
}

bool InterceptDialog::takeAnswers() {
    const bool isAirway = airwayOrRadial_.isFirst();
    const std::optional<double> course =
        isAirway ? readAirwayCourse() : Angle0to360(readNumber(*radial_) + 180);
    if (!course) return false;

    constexpr double smallestOffsetDeg = 25;
    const Page& page = isAirway ? airwayPage_ : radialPage_;
    const double offset = readNumber(*page.interceptOffset);
    if (offset < smallestOffsetDeg) {
        tellAndWait(context, L"The interception course offset must be >= 25°.");
        return false;
    }
    line_ = {*course, offset, page.toOrFrom.isFirst()};
    return true;
}
