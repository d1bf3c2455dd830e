#pragma once

#include <optional>

#include "procedures/dialogs/ProcedureWindow.h"

class SearchBoxHandler;

/// Where the pilot searches for a destination and adds one of the procedures offered for it to the plan.
class ProcedureDialog {
public:
    ProcedureDialog(Context& context, SearchBoxHandler& searchBox);

    /// Returns when it is closed. For the flag see SearchBoxHandler::init().
    void run(std::optional<int> destination, bool keepProcedureRow);
    bool isVisible() const { return window_->isVisible(); }
    void OnScreenChanged();

private:
    void initScreenRelated();
    void show();
    void bindSearchBox(std::optional<int> destination, bool keepProcedureRow);
    void processEvent(const irr::SEvent& event);
    void setUpSelectedOffer();
    void close();

    Context& context_;
    SearchBoxHandler& searchBox_;
    std::optional<ProcedureWindow> window_;  // another one for each screen
    irr::core::recti previewRect_;
    bool isOpen_ = false;
    bool acceptedMessages_ = true;  // before it opened
};
