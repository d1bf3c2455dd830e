/*
 * Shows the legs of the current plan or the list of saved plans in one layout, of which showPage()
 * displays one page at a time. The table from getButtons() ties each button to its page, to the
 * row it needs and to what it does; showPage() and processEvent() both work from it.
 * processEvent() runs nothing itself but returns an action for the caller to run, since some wait
 * for the user. Both pages share the list box "lrows", so page_ tells what its rows mean, and
 * planNames_ holds the names behind the rows of saved plans.
 */
#include "app/menu/FlightPlanWindow.h"

#include <iterator>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/dialogs/inputWindow.h"
#include "gui/emptyHint.h"
#include "procedures/GeneralProcedureFactory.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/input/ShortcutManager.h"
#include "shell/prompts.h"

using namespace irr;
using namespace gui;

/// A row of the page's list that has to be there.
enum class FlightPlanWindow::Need { Nothing, SelectedRow, RowAbove, RowBelow };

// One entry of the table that drives the window. A new button needs an element of that id in the
// layout and an entry here; visibility, enabling and clicks then follow from it.
struct FlightPlanWindow::Button {
    const char* id;
    Page page;
    Need need;  // else it is disabled
    std::function<void(FlightPlanWindow&)> press;
};

// The table is made once and lives as long as the program, so processEvent() may hand out actions
// that refer to its entries.
const std::vector<FlightPlanWindow::Button>& FlightPlanWindow::getButtons() {
    // Makes an action that applies one change to the plan. It doesn't refresh the list, which is
    // left to OnProcedureChanged().
    const auto edits = [](void (FlightPlan::*change)()) {
        return [change](const FlightPlanWindow& window) { window.context_.procedureManager->edit(change); };
    };
    const auto shows = [](Page page) { return [page](FlightPlanWindow& window) { window.showPage(page); }; };
    static const std::vector<Button> buttons{
        {"bprevious", Legs, Need::RowAbove, edits(&FlightPlan::previousProcedure)},
        {"bnext", Legs, Need::RowBelow, edits(&FlightPlan::nextProcedure)},
        {"bup", Legs, Need::RowAbove, edits(&FlightPlan::moveCurrentProcedureBackwards)},
        {"bdown", Legs, Need::RowBelow, edits(&FlightPlan::moveCurrentProcedureForwards)},
        {"bdelete", Legs, Need::SelectedRow, edits(&FlightPlan::deleteCurrentProcedure)},
        {"bdeleteall", Legs, Need::SelectedRow, &FlightPlanWindow::deleteAllLegs},
        {"bsave", Legs, Need::SelectedRow, &FlightPlanWindow::savePlan},
        {"bsaved", Legs, Need::Nothing, shows(SavedPlans)},
        {"bsettings", Legs, Need::Nothing, &FlightPlanWindow::openSettings},
        {"bclose", Legs, Need::Nothing, &FlightPlanWindow::close},
        {"bload", SavedPlans, Need::SelectedRow, &FlightPlanWindow::loadPlan},
        {"bdeleteplan", SavedPlans, Need::SelectedRow, &FlightPlanWindow::deletePlan},
        {"bback", SavedPlans, Need::Nothing, shows(Legs)},
    };
    return buttons;
}

FlightPlanWindow::FlightPlanWindow(Context& context) : context_(context) {}

void FlightPlanWindow::open() {
    // Opening an open window starts afresh and withdraws a question that still refers to the old
    // one.
    close();
    core::recti area = context_.getPanelArea();
    area.UpperLeftCorner.Y += 2 * context_.getRecommendedButtonHeight();  // for messages
    const LayoutWindow& layout =
        layout_.emplace(context_, "flightplan", LayoutWindow::Options{.area = area, .keepRatio = true});
    // The ID of a button selects its look in the skin.
    layout.get("bup").setID(context_.skin->getButtonStyle("upNormal"));
    layout.get("bdown").setID(context_.skin->getButtonStyle("downNormal"));
    layout.get("bload").setID(looks::Confirmation);
    engine::fitListBox(layout.get<IGUIListBox>("lrows"),
                       layout.get("bclose").getRelativePosition().getHeight());
    emptyHint_ = addEmptyHint(*context_.device->getGUIEnvironment(), layout.get<IGUIListBox>("lrows"),
                              L"Tap Go to and choose where you want to fly.");
    // Each page has its own button to leave it, and showPage() keeps just one of the two visible.
    for (const char* id : {"bclose", "bback"}) {
        layout.get(id).setID(looks::Cancellation);
        context_.shortcutManager->addShortcut({KEY_ESCAPE}, layout.get<IGUIButton>(id));
    }
    showPage(Legs);
    // Tested after showPage(), so that close() also takes back the back button which showPage()
    // has set.
    if (layout.isDamaged()) close();
}

void FlightPlanWindow::close() {
    if (!layout_) return;
    question_.withdraw();
    layout_.reset();
    // The receiver has the address of a button of this layout, which is of no use once the layout
    // is gone.
    context_.eventReceiver->setBackButton(nullptr);
}

void FlightPlanWindow::OnProcedureChanged() {
    // Happens also while the window is closed. An emptied plan is no longer the one that was saved
    // or loaded, so its name isn't suggested for the next one.
    if (context_.procedureManager->getProcedureCount() == 0) planName_.clear();
    // The page of saved plans doesn't depend on the legs and keeps its selection.
    if (page_ == Legs) showPage(Legs);
}

// The list box reports -1 for no selection. Of three rows with the last selected, row is 2:
// RowAbove is met, but RowBelow isn't, as 2 + 1 < 3 is false. RowBelow has to test row >= 0 as
// well, or -1 + 1 < 3 would enable it without a selection.
bool FlightPlanWindow::isMet(Need need, const IGUIListBox& list) {
    const s32 row = list.getSelected(), count = static_cast<s32>(list.getItemCount());
    return need == Need::Nothing || (need == Need::SelectedRow && row >= 0) ||
           (need == Need::RowAbove && row > 0) || (need == Need::RowBelow && row >= 0 && row + 1 < count);
}

void FlightPlanWindow::showPage(Page page) {
    if (!layout_) return;
    page_ = page;
    auto& list = layout_->get<IGUIListBox>("lrows");
    // Fills the list before the buttons are looked at, because isMet() reads its selection and its
    // number of rows.
    const wchar_t* const title = page == Legs ? listLegs(list) : listSavedPlans(list);
    layout_->get("ttitle").setText(title);
    emptyHint_->setVisible(page == Legs && list.getItemCount() == 0);
    for (const Button& button : getButtons()) {
        IGUIElement& element = layout_->get(button.id);
        element.setVisible(button.page == page);
        element.setEnabled(isMet(button.need, list));
    }
    context_.eventReceiver->setBackButton(&layout_->get(page == Legs ? "bclose" : "bback"));
}

/// In place: clearing would scroll a long list away from under the finger.
static void setRows(IGUIListBox& list, const std::vector<std::string>& rows) {
    constexpr s32 noIcon = -1;
    while (list.getItemCount() > rows.size()) list.removeItem(list.getItemCount() - 1);
    while (list.getItemCount() < rows.size()) list.addItem(L"");
    // The list now has exactly as many items as there are rows, so each index exists.
    for (u32 row = 0; row < rows.size(); ++row)
        list.setItem(row, convertUtf8ToWString(rows[row]).c_str(), noIcon);
}

const wchar_t* FlightPlanWindow::listLegs(IGUIListBox& list) const {
    const ProcedureManager& plan = *context_.procedureManager;
    std::vector<std::string> rows;
    for (const auto& leg : plan.getProcedures())  // numbered, as several may have one name
        rows.push_back(std::to_string(rows.size() + 1) + ". " + leg->getName());
    setRows(list, rows);
    // The selected row is the leg being flown. An iterator at the end gives a position behind the
    // last row, which Irrlicht's list box takes as no selection; so does 0 in an empty list.
    list.setSelected(
        static_cast<s32>(std::distance(plan.getProcedures().begin(), plan.getProcedureIterator())));
    return rows.empty() ? L"The flight plan is empty." : L"Flight plan (tap a leg to fly it):";
}

const wchar_t* FlightPlanWindow::listSavedPlans(IGUIListBox& list) {
    planNames_.clear();
    // Row and name share their position, by which getSelectedPlan() finds the name again.
    for (const auto& [name, keys] : context_.procedureManager->getSavedFlightPlans()->getSections())
        planNames_.push_back(name);
    setRows(list, planNames_);
    list.setSelected(0);
    return planNames_.empty() ? L"No plan has been saved." : L"Saved plans:";
}

FlightPlanWindow::Action FlightPlanWindow::processEvent(const SEvent& event) {
    if (!layout_ || event.EventType != EET_GUI_EVENT) return {};
    const SEvent::SGUIEvent& gui = event.GUIEvent;
    const auto& list = layout_->get<IGUIListBox>("lrows");
    // On the page of saved plans a tap only selects, until Load or Delete is pressed. The row is
    // copied into the action, as the list may have been filled anew before that runs.
    if (gui.EventType == EGET_LISTBOX_CHANGED && gui.Caller == &list && page_ == Legs &&
        list.getSelected() >= 0)
        return [this, row = list.getSelected()] {
            context_.procedureManager->edit([row](FlightPlan& plan) { plan.setCurrentProcedure(row); });
        };
    if (gui.EventType != EGET_BUTTON_CLICKED) return {};
    for (const Button& button : getButtons())
        if (gui.Caller == &layout_->get(button.id)) return [this, &button] { button.press(*this); };
    return {};
}

void FlightPlanWindow::ask(const std::wstring& question, const std::wstring& yes, Action onYes) {
    question_.ask(*context_.device, {question, yes, L"Cancel"}, std::move(onYes));
}

// The legs

void FlightPlanWindow::deleteAllLegs() {
    ask(L"Do you really want to delete all legs?", L"Delete",
        [this] { context_.procedureManager->edit(&FlightPlan::deleteAllProcedures); });
}

void FlightPlanWindow::openSettings() {
    IProcedureFactory* const direct =
        context_.procedureManager->findProcedureFactorybyType(IProcedure::TYPE_DIRECT);
    // The cast gives null both for a missing factory and for one of another type, and then no
    // dialog appears.
    if (auto* factory = dynamic_cast<GeneralProcedureFactory*>(direct)) factory->generalDialog();
    showPage(Legs);
}

// Saved plans

std::optional<std::string> FlightPlanWindow::getSelectedPlan() const {
    const int row = layout_->get<IGUIListBox>("lrows").getSelected();
    // std::ssize() is signed, so that -1 isn't converted to a huge number in a comparison. The
    // window has to be open here.
    return row >= 0 && row < std::ssize(planNames_) ? std::optional(planNames_[row]) : std::nullopt;
}

static std::wstring quote(const std::string& name) { return L'"' + convertUtf8ToWString(name) + L'"'; }

void FlightPlanWindow::savePlan() {
    const IniFile& savedPlans = *context_.procedureManager->getSavedFlightPlans();
    // The plan may have been deleted since it was saved or loaded, and its name is then not
    // suggested again.
    if (!savedPlans.isSectionAvailable(planName_)) planName_.clear();
    const std::optional<std::string> answer = startEditBoxDialog(
        context_, {.title = L"Name of the flight plan:", .text = convertUtf8ToWString(planName_)});
    // Shows the legs again after the dialog, whether the pilot has entered a name or cancelled.
    showPage(Legs);
    if (!answer) return;
    const std::string name = stripSpaces(*answer);
    if (name.empty()) {
        tellAndWait(context_, L"The flight plan needs a name.");
        // Asks again until there is a name or the pilot cancels. A name of spaces alone is empty
        // after stripping and ends up here, too.
        return savePlan();
    }
    // Holds its own copy of the name, since the question may call it after this function has
    // returned.
    const auto save = [this, name] {
        planName_ = name;
        context_.procedureManager->insertFlightPlan(name);
        writePlans();
    };
    if (savedPlans.isSectionAvailable(name))
        ask(L"Do you want to replace the saved plan " + quote(name) + L"?", L"Replace", save);
    else
        save();
}

void FlightPlanWindow::loadPlan() {
    const std::optional<std::string> name = getSelectedPlan();
    if (!name) return;
    context_.procedureManager->retrieveFlightPlan(*name);
    // Set after the retrieval, because OnProcedureChanged() clears the name when it finds the plan
    // without legs.
    planName_ = *name;
    showPage(Legs);
}

void FlightPlanWindow::deletePlan() {
    const std::optional<std::string> name = getSelectedPlan();
    if (!name) return;
    // The name and not the row is kept for the answer, so a list filled anew meanwhile can't
    // change which plan is deleted.
    ask(L"Do you really want to delete the saved plan " + quote(*name) + L"?", L"Delete", [this, name] {
        context_.procedureManager->getSavedFlightPlans()->removeSection(*name);
        writePlans();
        // Lists the remaining plans and selects the first. It does nothing if the window was
        // closed meanwhile.
        showPage(SavedPlans);
    });
}

void FlightPlanWindow::writePlans() const {
    // A failure is only reported: the change stays in memory, and the next successful write
    // includes it.
    if (!context_.procedureManager->saveFlightPlans())
        showMessageBox(*context_.device, L"Error: The flight plans couldn't be written.");
}
