/*
 * Shows a text broken into lines that fit its element. Each draw() asks breakLines() for the
 * lines, which come from a cache as long as text, size and font measure the same, and then aligns
 * and draws them. The measuring getters use those cached lines too, so they follow a new text or
 * place only after the next drawing.
 */
#include "gui/toolkit/StaticText.h"

#include "graphics/fonts/textLayout.h"

using namespace irr;
using namespace gui;

StaticText::StaticText(IGUIEnvironment& environment, IGUIElement* parent, const wchar_t* text,
                       const core::recti& place)
    : IGUIStaticText(&environment, parent, -1, place) {
    Text = text;
}

void StaticText::setTextAlignment(EGUI_ALIGNMENT horizontal, EGUI_ALIGNMENT vertical) {
    horizontal_ = horizontal;
    vertical_ = vertical;
}

void StaticText::setOverrideColor(video::SColor color) {
    // Setting a colour also switches it on; enableOverrideColor(false) later goes back to the
    // skin's colour but keeps this one.
    color_ = color;
    hasColor_ = true;
}

void StaticText::setBackgroundColor(video::SColor color) {
    background_ = color;
    hasBackground_ = true;
}

void StaticText::serializeAttributes(io::IAttributes* out, io::SAttributeReadWriteOptions* options) const {
    IGUIStaticText::serializeAttributes(out, options);
    out->addEnum("HTextAlign", horizontal_, GUIAlignmentNames);
    out->addEnum("VTextAlign", vertical_, GUIAlignmentNames);
}

s32 StaticText::getTextHeight() const {
    return static_cast<s32>(getActiveFont()->getDimension(lines_.c_str()).Height);
}

s32 StaticText::getTextWidth() const {
    return static_cast<s32>(getActiveFont()->getDimension(lines_.c_str()).Width);
}

/// Measuring takes long, so only when something has changed.
void StaticText::breakLines(const IGUIFont& font) {
    const core::dimension2di place = AbsoluteRect.getSize();
    // The size of one letter stands for the font: when the skin's font changes its size, the lines
    // are made anew although text and place are the same.
    const core::dimension2du letter = font.getDimension(L"M");
    if (text_ == Text && place_ == place && letter_ == letter) return;
    text_ = Text;
    place_ = place;
    letter_ = letter;
    lines_ = makeFittingText(Text.c_str(), place, font, true).c_str();
    const core::dimension2du size = font.getDimension(lines_.c_str());
    // The lines may still be too large for the place, so their size is kept as scaled: 300 pixels
    // wide at a share of 0.5 count as 150.
    const f32 share = getFittingShare(font, size, place);
    drawnSize_.set(s32(f32(size.Width) * share), s32(f32(size.Height) * share));
}

void StaticText::draw() {
    // A hidden element returns before its children are drawn as well.
    if (!IsVisible) return;
    if (hasBackground_)
        Environment->getVideoDriver()->draw2DRectangle(background_, AbsoluteRect, &AbsoluteClippingRect);
    IGUIFont* const font = getActiveFont();
    if (font && !Text.empty()) {
        breakLines(*font);
        // The font aligns nothing to the right or below, so the place is moved. Its size counts for the
        // letters.
        core::vector2di shift;
        if (horizontal_ == EGUIA_LOWERRIGHT) shift.X = place_.Width - drawnSize_.Width;
        if (vertical_ == EGUIA_LOWERRIGHT) shift.Y = place_.Height - drawnSize_.Height;
        const video::SColor color =
            Environment->getSkin()->getColor(isEnabled() ? EGDC_BUTTON_TEXT : EGDC_GRAY_TEXT);
        font->draw(lines_, AbsoluteRect + shift, hasColor_ ? color_ : color, horizontal_ == EGUIA_CENTER,
                   vertical_ == EGUIA_CENTER, &AbsoluteClippingRect);
    }
    IGUIElement::draw();
}

IGUIStaticText* addText(IGUIEnvironment& environment, const wchar_t* text, const core::recti& place,
                        IGUIElement* parent) {
    auto* const element =
        new StaticText(environment, parent ? parent : environment.getRootGUIElement(), text, place);
    element->drop();  // the parent has a reference
    return element;
}
