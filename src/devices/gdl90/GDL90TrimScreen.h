#pragma once

#include "devices/gdl90/GDL90Flavor.h"
#include "devices/gdl90/GDL90Trim.h"
#include "shell/LayoutWindow.h"

class Context;

/// Fills the screen while the pilot trims a receiver. What he changes counts at once, so he sees what it
/// does.
class GDL90TrimScreen {
public:
    GDL90TrimScreen(Context& context, GDL90Flavor flavor, GDL90Trim& trim);

    /// Returns when the pilot is done. The trim is as before unless he has confirmed.
    void run();

private:
    void fillIn(GDL90Flavor flavor);
    void processEvent(const irr::SEvent& event);
    void OnClick(const irr::gui::IGUIElement* button);
    void openProductPage();

    Context& context_;
    GDL90Trim& trim_;
    const LayoutWindow layout_;
    bool running_ = false;
    bool confirmed_ = false;
};
