#pragma once

#include "gui/keyboard/IInput.h"
#include "gui/keyboard/TouchKey.h"

/// A keyboard across the bottom of the screen, of the size that the screen has when it is made. Shift counts
/// for the next key only.
class TouchKeyboard : public IInput {
public:
    TouchKeyboard(ICommonAppContext& context, irr::video::SColor color, const KeyboardDefinition& layout);

    bool processEvent(const irr::SEvent& event) override;
    void render() override;
    void OnSelect() override { reset(); }
    void OnDeSelect() override { reset(); }
    irr::core::recti getFreeArea() const override { return {0, 0, screen_.Width, textTop_}; }
    void setColor(irr::video::SColor color) override { color_ = color; }
    bool isPreferredInput(int inputId) const override { return preferredInputs_.contains(inputId); }

private:
    void emitEvent(const TouchKey& key);
    void setShift(bool active);
    void reset();

    ICommonAppContext& context_;
    irr::IrrlichtDevice& device_;
    const irr::core::dimension2di screen_;
    const std::set<int> preferredInputs_;
    irr::video::SColor color_;
    std::vector<TouchKey> keys_;
    irr::s32 top_;
    irr::s32 textTop_;  // of the line above the keys, which depends on the font
    irr::s32 sideMargin_;
    irr::core::dimension2du labelSize_;
    bool shiftActive_ = false;
};
