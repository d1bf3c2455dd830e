#pragma once

#include "foundation/irrlicht.h"

/// The event that a number box sends its parent when one of its buttons has changed the number. The caller is
/// the box.
constexpr auto EGET_NUMBER_CHANGED = irr::gui::EGET_COUNT;
static_assert(EGET_NUMBER_CHANGED == 31);

/// A whole number that fingers can set without a keyboard: "--", "-", the number, "+" and "++". Only these
/// buttons keep it within the limits.
class NumberEditBox : public irr::gui::IGUIElement {
public:
    struct Range {
        irr::s32 minimum;
        irr::s32 maximum;
        irr::s32 smallStep;
        irr::s32 largeStep;
    };
    NumberEditBox(irr::gui::IGUIEnvironment& environment, irr::gui::IGUIElement* parent, int id,
                  const irr::core::recti& rectangle, irr::s32 buttonWidth, const Range& range,
                  irr::s32 value);

    irr::s32 getValue() const { return value_; }
    /// Sends no event.
    void setValue(irr::s32 value);

    /// Shows any text. The value is the number that it begins with, else 0.
    void setText(const wchar_t* text) override;
    const wchar_t* getText() const override { return text_->getText(); }

    // For other captions and fonts

    irr::gui::IGUIStaticText* getStaticText() const { return text_; }
    irr::gui::IGUIButton* getLargeDecrementButton() const { return largeDecrement_; }
    irr::gui::IGUIButton* getDecrementButton() const { return decrement_; }
    irr::gui::IGUIButton* getIncrementButton() const { return increment_; }
    irr::gui::IGUIButton* getLargeIncrementButton() const { return largeIncrement_; }

    bool OnEvent(const irr::SEvent& event) override;

private:
    irr::s32 getStep(const irr::gui::IGUIElement* button) const;

    const Range range_;
    irr::s32 value_;

    // Children
    irr::gui::IGUIButton* largeDecrement_;
    irr::gui::IGUIButton* decrement_;
    irr::gui::IGUIStaticText* text_;
    irr::gui::IGUIButton* increment_;
    irr::gui::IGUIButton* largeIncrement_;
};

/// Makes a box that belongs to its parent; null stands for the screen.
NumberEditBox* addNumberEditBox(irr::gui::IGUIEnvironment& environment, irr::gui::IGUIElement* parent,
                                const irr::core::recti& rectangle, irr::s32 buttonWidth,
                                const NumberEditBox::Range& range, irr::s32 value, int id = -1);
