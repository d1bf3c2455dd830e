#pragma once

#include <optional>

#include "app/menu/MenuWindow.h"

class BeautifulCheckBox;
class NumberEditBox;

/// The window in which the pilot sets the altimeter. Each change counts at once.
class AltimeterWindow {
public:
    explicit AltimeterWindow(Context& context) : context_(context) {}

    void open();
    void close() { window_.reset(); }

    /// Shows what the altimeter shows. Once a frame.
    void update() const;
    void processEvent(const irr::SEvent& event);

private:
    BeautifulCheckBox* addCheckBox(const wchar_t* caption, const irr::core::recti& place, bool checked);
    void showPressure() const;
    void applyPressure() const;
    /// Ticks that box alone; null for none.
    void choose(const BeautifulCheckBox* ticked) const;

    Context& context_;
    std::optional<MenuWindow> window_;

    // Children of the window
    irr::gui::IGUIStaticText* reading_ = nullptr;
    irr::gui::IGUIStaticText* source_ = nullptr;
    NumberEditBox* pressure_ = nullptr;  // counts the steps of getMbarPerStep()
    BeautifulCheckBox* usePressure_ = nullptr;
    BeautifulCheckBox* useGNSS_ = nullptr;
    irr::gui::IGUIButton* close_ = nullptr;
};
