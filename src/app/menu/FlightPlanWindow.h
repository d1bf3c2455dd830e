#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "gui/Question.h"
#include "shell/LayoutWindow.h"

/// The window in which the pilot steps through the legs of the plan, reorders and deletes them, and on a
/// second page loads and deletes saved plans.
class FlightPlanWindow {
public:
    using Action = std::function<void()>;

    explicit FlightPlanWindow(Context& context);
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

    void deleteAllLegs();
    void openSettings();

    void ask(const std::wstring& question, const std::wstring& yes, Action onYes);
    std::optional<std::string> getSelectedPlan() const;
    void savePlan();
    void loadPlan();
    void deletePlan();
    void writePlans() const;

    Context& context_;
    std::optional<LayoutWindow> layout_;  // none while it is closed
    Question question_;
    irr::gui::IGUIStaticText* emptyHint_ = nullptr;
    Page page_ = Legs;
    std::vector<std::string> planNames_;  // as they are listed
    std::string planName_;                // that of the legs, once they were saved or loaded
};
