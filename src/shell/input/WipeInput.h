#pragma once

#include <string_view>

#include "gui/keyboard/IInput.h"
#include "gui/keyboard/TouchKey.h"

/// Typing with little of the screen covered: a finger that moves along a strip at the right edge turns the
/// last character of the edit box through the alphabet. Keys above it append a character, delete and enter.
class WipeInput : public IInput {
public:
    /// Along the whole strip the character turns by `charactersPerHeight`.
    WipeInput(ICommonAppContext& context, irr::video::SColor color, int charactersPerHeight);

    bool processEvent(const irr::SEvent& event) override;
    void render() override;
    void OnSelect() override { reset(); }
    void OnDeSelect() override { reset(); }
    irr::core::recti getFreeArea() const override;
    void setColor(irr::video::SColor color) override { color_ = color; }
    bool isPreferredInput(int inputId) const override;

private:
    void emitEvent(const TouchKey& key);
    void startWipe(irr::s32 y);
    void wipe(irr::s32 y);
    void endWipe();
    void reset();

    /// The characters that suit the focused edit box.
    std::wstring_view getAlphabet() const;

    ICommonAppContext& context_;
    irr::IrrlichtDevice& device_;
    irr::video::SColor color_;
    const int charactersPerHeight_;

    const irr::core::dimension2di keySize_;
    const irr::core::recti wipeArea_;
    TouchKey newCharacterKey_;
    TouchKey backspaceKey_;
    TouchKey enterKey_;

    bool swiping_ = false;
    irr::s32 startY_ = 0;
    int startIndex_ = 0;          // in the alphabet
    int typedIndex_ = 0;          // likewise, of the character typed last; -1 for none
    std::size_t restLength_ = 0;  // of the text without the character that is turned
    float brightness_ = 1;        // of the strip
};
