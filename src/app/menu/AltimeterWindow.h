#pragma once

#include "foundation/Counted.h"

class BeautifulCheckBox;
class Context;
class NumberEditBox;
class PanelManager;

/// The window in which the pilot sets the altimeter. Each change counts at once.
class AltimeterWindow {
public:
    explicit AltimeterWindow(Context& context);
    ~AltimeterWindow() { close(); }
    AltimeterWindow(const AltimeterWindow&) = delete;
    AltimeterWindow& operator=(const AltimeterWindow&) = delete;

    void open();
    void close();

    /// Shows what the altimeter shows. Once a frame.
    void update() const;
    void processEvent(const irr::SEvent& event);

private:
    void addControls(irr::core::dimension2di size, irr::s32 margin, irr::s32 row);
    BeautifulCheckBox* addCheckBox(const wchar_t* caption, const irr::core::recti& place, bool checked);
    void showPressure() const;
    void applyPressure() const;
    /// Ticks that box alone; null for none.
    void choose(const BeautifulCheckBox* ticked) const;

    Context& context_;
    PanelManager& panels_;                  // which the context forgets before the last window closes
    Counted<irr::gui::IGUIWindow> window_;  // null while it is closed

    // Children of the window
    irr::gui::IGUIStaticText* reading_;
    irr::gui::IGUIStaticText* source_;
    NumberEditBox* pressure_;  // counts the steps of getPressureUnit()
    BeautifulCheckBox* usePressure_;
    BeautifulCheckBox* useGNSS_;
    irr::gui::IGUIButton* close_;
};
