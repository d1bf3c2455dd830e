#pragma once

#include "foundation/Counted.h"
#include "foundation/RemainingTimeCalculator.h"

class Context;

/// The screen during a long computation: what is done, how far it has come and how long it will take, and a
/// Cancel button. Needs neither menu nor panels.
class ProgressDialog {
public:
    explicit ProgressDialog(Context& context);
    ~ProgressDialog();
    ProgressDialog(const ProgressDialog&) = delete;
    ProgressDialog& operator=(const ProgressDialog&) = delete;

    /// Shows or hides the Cancel button, which is hidden at first. Showing it forgets an earlier Cancel.
    void setGUIVisible(bool visible);
    /// Shows that button alone: closes the windows of panels and menu, and hides the menu until the dialog
    /// goes.
    void takeOverScreen();

    /// Draws a frame when the last one is old enough, so call it as often as there is news. The progress runs
    /// from 0 to 1 and begins again with each computation. True once the user has cancelled or the program
    /// has to end.
    bool renderAll(const wchar_t* text, double progress, bool withCancel);

private:
    void draw(const wchar_t* text, double progress) const;

    Context& context_;
    const Counted<irr::gui::IGUIElement> controls_;  // keeps the finger from what lies behind
    irr::gui::IGUIButton* cancel_;
    bool cancelled_ = false;
    bool stopped_ = false;

    double drawTime_ = 0;      // of the last frame, in seconds
    double lastProgress_ = 2;  // more than ever comes
    RemainingTimeCalculator remaining_{0, 0, 0};
};
