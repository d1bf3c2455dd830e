#pragma once

#include "gui/toolkit/IAggregatableGUIElement.h"

class FlexibleFont;

struct TextOptions {
    std::optional<irr::video::SColor> color = std::nullopt;  // else the skin's, also when that changes
    bool centerH = false;                                    // the lines also among each other
    bool centerV = false;
    float scale = 1;           // of the skin's font
    float italicGradient = 0;  // how far the top of a letter leans over, in heights of the letter
};

/// A text in the skin's font. Lines end at line feeds only: wrap longer ones with makeWordWrappedText().
class BeautifulGUIText : public IAggregatableGUIElement {
public:
    BeautifulGUIText(irr::gui::IGUIEnvironment* environment, const wchar_t* text, const TextOptions& look,
                     const ElementOptions& options);
    ~BeautifulGUIText() override;

    void setText(const wchar_t* text) override;
    void setColor(irr::video::SColor color);
    void setItalicGradient(float gradient);
    void setCenter(bool horizontally, bool vertically);

protected:
    void drawContent() override { drawText(AbsoluteRect); }
    void drawText(const irr::core::recti& place);

private:
    void recalculateMeshBuffer(const FlexibleFont& font);

    irr::video::SColor color_;
    bool centerH_, centerV_;
    const float scale_;
    float italicGradient_;

    // The letters, at the font's own size. Made when they are drawn, and kept until something changes them.
    irr::scene::SMeshBuffer letters_;
    const irr::gui::IGUIFont* lettersFont_ = nullptr;  // null when they are out of date
    irr::core::dimension2du lettersSize_;
};

/// Colours all texts that were made without a colour. The skin does so when its own changes.
void setAllBeautifulTextStandardColor(irr::video::SColor color);
