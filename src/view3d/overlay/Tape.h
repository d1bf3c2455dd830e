#pragma once

#include "view3d/overlay/ViewSheet.h"

/// An upright bar whose scale slides behind a box with the current value.
class Tape {
public:
    /// Between two columns. The scale spans `range` around `current`, larger values higher.
    Tape(const ViewSheet& sheet, double left, double right, double current, int range);

    /// False when the panel is too low for it.
    bool hasRoom() const { return inside.getWidth() > 0 && inside.getHeight() > 0; }

    /// Rows below the top of the inside.
    int getOffset(double value) const;
    /// The column at a fraction of the inside's width.
    int getColumn(double fraction) const;

    /// Ticks every half step from `lowest` on; those of whole steps are longer and labelled value /
    /// `divisor`.
    void drawScale(int step, int divisor, int lowest) const;
    /// In the middle, up to the column `right` and with room for the text, which is large. The `tail` follows
    /// it in smaller letters and reaches into the pointer.
    void drawValueBox(ValuePart part, const wchar_t* text, int right, const wchar_t* tail = L"") const;

    const irr::core::recti bar;
    const irr::core::recti inside;
    const int range;

private:
    const ViewSheet& sheet_;
    const double current_;
};
