#pragma once

#include "gui/toolkit/BeautifulGUIText.h"

/// A text with a box before it, which a tap ticks and clears. Whoever wants to know at once sets the click
/// callback, which comes after the change.
class BeautifulCheckBox : public BeautifulGUIText {
public:
    using BeautifulGUIText::BeautifulGUIText;

    bool isChecked() const { return checked_; }
    void setChecked(bool checked) { checked_ = checked; }

    bool OnEvent(const irr::SEvent& event) override;

protected:
    void drawContent() override;

private:
    bool checked_ = false;
};
