#pragma once

#include <optional>
#include <string>

#include "shell/LayoutWindow.h"

/// The window of a dialog about procedures. It fills the screen as that is now, and is hidden at first. While
/// it is shown, an attitude indicator and a compass lie over it.
class ProcedureWindow {
public:
    /// Without elements.
    explicit ProcedureWindow(Context& context);
    /// With those of a layout in media/GUI.
    ProcedureWindow(Context& context, const std::string& layout, const LayoutWindow::Options& options = {});
    ~ProcedureWindow();
    ProcedureWindow(const ProcedureWindow&) = delete;
    ProcedureWindow& operator=(const ProcedureWindow&) = delete;

    /// The parent of the dialog's elements.
    irr::gui::IGUIWindow* get() const { return window_.get(); }
    /// Of a window that was made with one.
    LayoutWindow& getLayout() { return *layout_; }

    /// Without this the instruments are squares of a sixth of the width, at the top right.
    void placeInstruments(const irr::core::recti& attitude, const irr::core::recti& compass);

    /// In front of all else. To be called again after another dialog or the help has been over it.
    void show(irr::gui::IGUIElement* backButton);
    void hide();
    bool isVisible() const { return window_->isVisible(); }

private:
    void prepare();

    Context& context_;
    std::optional<LayoutWindow> layout_;
    const Counted<irr::gui::IGUIWindow> window_;
    irr::core::recti attitude_, compass_;
};
