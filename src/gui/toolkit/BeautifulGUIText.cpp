/*
 * Draws a text from letters that are kept in a mesh buffer between frames. Changes to the text,
 * slant or centring set lettersFont_ to null, and the next drawText() then rebuilds the letters,
 * as it does when the skin has another font. A new colour needs no rebuilding, since it is written
 * into the existing vertices.
 */
#include "gui/toolkit/BeautifulGUIText.h"

#include <unordered_set>

#include "graphics/fonts/FlexibleFont.h"
#include "graphics/fonts/FontScope.h"

using namespace irr;
using namespace gui;

// Plain pointers, which the destructor has to take out again.
static std::unordered_set<BeautifulGUIText*> textWithStandardColor;

// A text made without a colour stays registered after its own setColor(), so this replaces that
// colour too.
void setAllBeautifulTextStandardColor(video::SColor color) {
    for (BeautifulGUIText* text : textWithStandardColor) text->setColor(color);
}

BeautifulGUIText::BeautifulGUIText(IGUIEnvironment* environment, const wchar_t* text, const TextOptions& look,
                                   const ElementOptions& options)
    : IAggregatableGUIElement(environment, options),
      color_(look.color ? *look.color : environment->getSkin()->getColor(EGDC_BUTTON_TEXT)),
      centerH_(look.centerH),
      centerV_(look.centerV),
      scale_(look.scale),
      italicGradient_(look.italicGradient) {
    Name = "BeautifulGUIText";
    Text = text;
    if (!look.color) textWithStandardColor.insert(this);
}

BeautifulGUIText::~BeautifulGUIText() { textWithStandardColor.erase(this); }

void BeautifulGUIText::setText(const wchar_t* text) {
    if (Text == text) return;
    Text = text;
    lettersFont_ = nullptr;
}

void BeautifulGUIText::setColor(video::SColor color) {
    color_ = color;
    for (u32 i = 0; i < letters_.Vertices.size(); ++i) letters_.Vertices[i].Color = color;
}

void BeautifulGUIText::setItalicGradient(float gradient) {
    italicGradient_ = gradient;
    lettersFont_ = nullptr;
}

// Only centerH_ goes into the letters; centerV_ is read at each drawing.
void BeautifulGUIText::setCenter(bool horizontally, bool vertically) {
    centerH_ = horizontally;
    centerV_ = vertically;
    lettersFont_ = nullptr;
}

void BeautifulGUIText::recalculateMeshBuffer(const FlexibleFont& font) {
    letters_.Vertices.set_used(0);
    letters_.Indices.set_used(0);
    font.fillMeshBuffer(letters_, Text.c_str(), font.getDefaultTabSize(), centerH_, color_, italicGradient_);
    // Measured at scale 1, which leaves scale_ to the FontScope in drawText().
    lettersSize_ = font.getDimensionWithTabs(Text.c_str(), font.getDefaultTabSize(), {1, 1});
    lettersFont_ = &font;
}

void BeautifulGUIText::drawText(const core::recti& place) {
    IGUIFont* skinFont = Environment->getSkin()->getFont();
    auto* font = dynamic_cast<FlexibleFont*>(skinFont);
    if (!font) {  // while the program's own font is missing
        // This way of drawing uses neither scale_ nor italicGradient_.
        if (skinFont) skinFont->draw(Text, place, color_, centerH_, centerV_, &AbsoluteClippingRect);
        return;
    }
    // The kept pointer is only compared, never followed, and null cannot match because font is set
    // here.
    if (font != lettersFont_) recalculateMeshBuffer(*font);
    FontScope scope(*font);
    scope.setScale(scale_);
    font->drawFitting(letters_, lettersSize_, place, centerH_, centerV_, &AbsoluteClippingRect);
}
