#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "shell/LayoutWindow.h"

class FlightPlan;

/// The window in which the pilot steps through the legs of the plan, reorders and deletes them, and on a
/// second page loads and deletes saved plans.
class FlightPlanWindow {
public:
    using Action = std::function<void()>;
    /// Does the action when the user answers the question with the caption given.
    using Ask = std::function<void(const std::wstring& question, const std::wstring& yes, Action action)>;

    FlightPlanWindow(Context& context, Ask ask);
    ~FlightPlanWindow() { close(); }
    FlightPlanWindow(const FlightPlanWindow&) = delete;
    FlightPlanWindow& operator=(const FlightPlanWindow&) = delete;

    void open();
    void close();
    /// Lists the legs anew.
    void OnProcedureChanged();

    /// What the event asks for, which may wait for the user; empty for the events of others.
    Action processEvent(const irr::SEvent& event);

private:
    enum Page { Legs, SavedPlans };
    struct Button;
    enum class Need;
    static const std::vector<Button>& getButtons();

    static bool isMet(Need need, const irr::gui::IGUIListBox& list);
    void showPage(Page page);
    // They answer the list's title.
    const wchar_t* listLegs(irr::gui::IGUIListBox& list) const;
    const wchar_t* listSavedPlans(irr::gui::IGUIListBox& list);

    void edit(const std::function<void(FlightPlan&)>& change) const;
    void deleteAllLegs();
    void openSettings();

    std::optional<std::string> getSelectedPlan() const;
    void savePlan();
    void loadPlan();
    void deletePlan();
    void writePlans() const;

    Context& context_;
    const Ask ask_;
    std::optional<LayoutWindow> layout_;  // none while it is closed
    irr::gui::IGUIStaticText* emptyHint_ = nullptr;
    Page page_ = Legs;
    std::vector<std::string> planNames_;  // as they are listed
    std::string planName_;                // that of the legs, once they were saved or loaded
};
