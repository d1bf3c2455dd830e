/*
 * Fills a window made from a layout with the scene's options and reads them back when the user
 * confirms. Two tables tie the ids of controls to members of MapOptions, and show() and read()
 * both walk through them, so the two directions stay in step. Until then all changes live in the
 * controls alone: cancelling just hides the window, and the next opening fills it afresh from the
 * scene. Applying stores the options in the scene, hides the window and saves a profile.
 */
#include "map2d/windows/OptionsWindow.h"

#include <algorithm>

#include "foundation/Member.h"
#include "foundation/text/strings.h"
#include "graphics/skin/looks.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"
#include "panels/preferences.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/LayoutWindow.h"

using namespace irr;
using namespace gui;

namespace {

// One row is enough for an option to be shown and read. The id has to be that of a check box in
// the layout.
struct CheckBox {
    const char* id;
    Member<MapOptions, bool> value;
    // Visible only while the box for chart elements is ticked.
    bool needsChartElements = false;
};
constexpr CheckBox checkBoxes[] = {
    {"cnose", &MapOptions::drawNose},
    {"cterrain", &MapOptions::terrainEnable},
    {"clowObstacles", &MapOptions::lowObstacles},
    {"cchartElements", &MapOptions::chartElements},
    {"cdescriptions", &MapOptions::descriptions, true},
    {"cprivateAirports", &MapOptions::privateAirports, true},
    {"cheliports", &MapOptions::heliports, true},
    {"cglider", &MapOptions::glider, true},
    {"cclosed", &MapOptions::closed, true},
    {"csucceedingProcedures", &MapOptions::succeedingProcedures},
    {"clowIFR", &MapOptions::lowIFR},
    {"chighIFR", &MapOptions::highIFR},
    {"cairways", &MapOptions::airways},
    {"cairspaces", &MapOptions::airspaces},
    {"ctaxiways", &MapOptions::taxiways, true},
    {"chighways", &MapOptions::highways, true},
    {"crailways", &MapOptions::railways, true},
    {"cwater", &MapOptions::water, true},
    {"ccoastline", &MapOptions::coastlines, true},
    {"cborder", &MapOptions::countryborders, true},
    {"cpois", &MapOptions::pois},
    {"ccities", &MapOptions::cities},
    {"cpeaks", &MapOptions::peaks},
    {"cirrelevant", &MapOptions::irrelevant},
    {"cmarks", &MapOptions::marks},
};

// Like the check boxes, but for whole numbers that are typed as text.
struct NumberBox {
    const char* id;
    Member<MapOptions, int> value;
};
constexpr NumberBox numberBoxes[] = {{"enose", &MapOptions::noseLength},
                                     {"eairspaces", &MapOptions::airspacesBelow},
                                     {"etraffic", &MapOptions::trafficFilterAlt}};

constexpr int textSizeStep = 10;  // per cent

}  // namespace

OptionsWindow::OptionsWindow(MapScene& scene) : scene_(scene) {}
// Defined here, where LayoutWindow is complete; the header only declares it, and the unique_ptr
// needs the full type to delete it.
OptionsWindow::~OptionsWindow() = default;

void OptionsWindow::build() {
    layout_ = std::make_unique<LayoutWindow>(scene_.context, "2dmapoptions",
                                             LayoutWindow::Options{.keepRatio = true});
    layout_->get("boptCancel").setID(looks::Cancellation);
    for (const char* id : {"boptOk", "bapplyall"}) layout_->get(id).setID(looks::Confirmation);
    // The index of an entry is converted to and from MapOptions::Background, so the order here
    // must be that of the enum.
    for (const wchar_t* kind : {L"VFR", L"Low IFR", L"High IFR", L"None", L"Auto"})
        layout_->get<IGUIComboBox>("cbackground").addItem(kind);
}

void OptionsWindow::open() {
    // A damaged layout is not kept but built again at each opening.
    if (!layout_ || layout_->isDamaged()) build();
    show(scene_.options);
    // Checked once more after the controls have been filled. If the layout is damaged now, the
    // window isn't shown.
    if (layout_->isDamaged()) return;
    IGUIWindow& window = layout_->getWindow();
    window.setVisible(true);
    // Makes the back button act as Cancel.
    scene_.context.eventReceiver->setBackButton(&layout_->get("boptCancel"));
    scene_.context.device->getGUIEnvironment()->setFocus(&window);
}

void OptionsWindow::hide() {
    if (!layout_) return;
    IGUIWindow& window = layout_->getWindow();
    window.setVisible(false);
    IGUIEnvironment& gui = *scene_.context.device->getGUIEnvironment();
    // Gives up the focus only if this window or something in it has it. Focus elsewhere is left
    // alone.
    if (gui.getFocus() && (gui.getFocus() == &window || window.isMyChild(gui.getFocus())))
        gui.setFocus(nullptr);
}

// Needs a layout that has been built. The dependent elements come last, since their visibility
// follows from the ticks set before.
void OptionsWindow::show(const MapOptions& options) {
    for (const CheckBox& box : checkBoxes) layout_->get<IGUICheckBox>(box.id).setChecked(options.*box.value);
    for (const NumberBox& box : numberBoxes)
        layout_->get(box.id).setText(convertToWString(options.*box.value).c_str());
    layout_->get<IGUIComboBox>("cbackground").setSelected(static_cast<int>(options.bgType));
    showTextSize(roundToPixel(options.textSize * 100));
    showDependentElements();
}

MapOptions OptionsWindow::read() const {
    // Starts from the defaults, so an option without a control here comes out with its default
    // value, not with the scene's.
    MapOptions options;
    for (const CheckBox& box : checkBoxes) options.*box.value = isChecked(box.id);
    for (const NumberBox& box : numberBoxes)
        options.*box.value = convertWStringTo<int>(layout_->get(box.id).getText());
    // Without a selection the index is -1, which becomes 0, the first entry.
    options.bgType = static_cast<MapOptions::Background>(
        std::max(layout_->get<IGUIComboBox>("cbackground").getSelected(), 0));
    // The label itself holds the size while the window is open: 1.2 is shown as 120% and read back
    // as 120 / 100.
    options.textSize = convertWStringTo<float>(layout_->get("tcurrenttextsize").getText()) / 100;
    return options;
}

bool OptionsWindow::isChecked(const char* id) const { return layout_->get<IGUICheckBox>(id).isChecked(); }

// Hides controls that have no effect at present. Their values stay, and read() takes them from
// hidden controls too, so a tick survives when its parent is switched off and on again.
void OptionsWindow::showDependentElements() {
    layout_->get("clowObstacles").setVisible(isChecked("cterrain"));
    layout_->get("enose").setVisible(isChecked("cnose"));
    // Airways belong to both IFR charts, so one of them is enough.
    layout_->get("cairways").setVisible(isChecked("clowIFR") || isChecked("chighIFR"));
    for (const CheckBox& box : checkBoxes)
        if (box.needsChartElements) layout_->get(box.id).setVisible(isChecked("cchartElements"));
}

void OptionsWindow::showTextSize(int percent) {
    layout_->get("tcurrenttextsize").setText((convertToWString(percent) + L"%").c_str());
}

OptionsWindow::Outcome OptionsWindow::processEvent(const SEvent::SGUIEvent& event) {
    if (!layout_ || !layout_->getWindow().isVisible()) return Nothing;
    // Goes on to the next line, which returns Nothing for this event.
    if (event.EventType == EGET_CHECKBOX_CHANGED) showDependentElements();
    if (event.EventType != EGET_BUTTON_CLICKED) return Nothing;

    const auto is = [&](const char* id) { return event.Caller == &layout_->get(id); };
    if (is("btextsizeminus") || is("btextsizeplus")) {
        const int percent = convertWStringTo<int>(layout_->get("tcurrenttextsize").getText());
        // One step from 100% leads to 110% or 90%. The limits are fractions in MapOptions and are
        // turned into per cent here, and a step beyond them stops at the limit.
        showTextSize(std::clamp(percent + (is("btextsizeplus") ? textSizeStep : -textSizeStep),
                                roundToPixel(MapOptions::leastTextSize * 100),
                                roundToPixel(MapOptions::mostTextSize * 100)));
    } else if (is("boptCancel")) {
        hide();
    } else if (is("boptHelp")) {
        scene_.context.showHelpPage("Map2DOptions.hti");
    } else if (is("boptOk") || is("bapplyall")) {
        apply(is("bapplyall"));
        return Applied;
    }
    return Nothing;
}

/// The reload for all maps replaces this one, once the event has been handled.
void OptionsWindow::apply(bool toAllMaps) {
    // Read before the window is hidden, and stored in the scene before the profile is saved.
    scene_.options = read();
    hide();
    saveAsCustomProfile(scene_.context, scene_.map, toAllMaps);
}
