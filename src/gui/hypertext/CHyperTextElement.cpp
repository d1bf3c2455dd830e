/*
 * Puts a Document into Irrlicht's element tree. Mouse events go to the document, draw() has it
 * rendered inside a sunken frame, and the buttons of the bar call its methods. The table of
 * buttons and the vector buttons_ share their index, which ties a button to its action and to the
 * test that enables it. The public constructors first delegate to the private one, so the document
 * exists before a page is loaded into it.
 */
#include "gui/hypertext/CHyperTextElement.h"

#include "foundation/Counted.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/scrollMark.h"

using namespace irr;
using namespace gui;

// addButtons() creates the buttons in this order, and OnEvent() and draw() rely on it. Its width
// formula counts on five rows, so it has to change along with the table.
static const struct {
    const wchar_t* caption;
    void (Document::*action)();
    bool (Document::*isPossible)() const = nullptr;  // null: always
} barButtons[] = {{L"<", &Document::Backwards, &Document::canGoBackwards},
                  {L">", &Document::Forwards, &Document::canGoForwards},
                  {L"+", &Document::zoomIn},
                  {L"-", &Document::zoomOut},
                  {L"1", &Document::resetZoom}};

// A null parent stands for the root element, and a negative bar height counts as 0. followsSkin_
// keeps the fact that no style was given, as style_ alone wouldn't show it.
CHyperTextElement::CHyperTextElement(IrrlichtDevice& device, const core::recti& place, int barHeight,
                                     IGUIElement* parent, const Style* style, int id)
    : IGUIElement(EGUIET_ELEMENT, device.getGUIEnvironment(),
                  parent ? parent : device.getGUIEnvironment()->getRootGUIElement(), id, place),
      followsSkin_(!style),
      style_(style ? *style : Style()),
      document_(device),
      barHeight_(std::max(barHeight, 0)) {
    drop();  // the parent has a reference
}

CHyperTextElement::CHyperTextElement(IrrlichtDevice& device, const core::recti& place,
                                     const std::string& file, int maxButtonWidth, int barHeight,
                                     const std::string& workingDir, IGUIElement* parent, const Style* style,
                                     int id)
    : CHyperTextElement(device, place, barHeight, parent, style, id) {
    if (barHeight_ > 0) addButtons(maxButtonWidth);
    gotoFile(file, workingDir.c_str());
}

CHyperTextElement::CHyperTextElement(IrrlichtDevice& device, const core::recti& place, std::string_view text,
                                     IGUIElement* parent, const Style* style, int id)
    : CHyperTextElement(device, place, 0, parent, style, id) {
    setHTI(text);
}

void CHyperTextElement::addButtons(s32 maxWidth) {
    const s32 width = RelativeRect.getWidth(), gap = width / 20;
    // A width of 400 gives gaps of 20 and buttons of 64, which start at 0, 84, 168, 252 and 336.
    // If maxWidth is 50, they start at 0, 70, 140, 210 and 280, and the last one is stretched to
    // reach 400.
    const s32 buttonWidth = std::min((width - 4 * gap) / 5, maxWidth);
    for (const auto& [caption, action, isPossible] : barButtons) {
        const s32 left = static_cast<s32>(buttons_.size()) * (buttonWidth + gap);
        const bool last = buttons_.size() + 1 == std::size(barButtons);
        const s32 right = last ? width : left + buttonWidth;
        buttons_.push_back(Environment->addButton({left, 0, right, barHeight_}, this, -1, caption));
    }
}

void CHyperTextElement::takeSkinColors() {
    style_.textColor = Environment->getSkin()->getColor(EGDC_BUTTON_TEXT);
    // The ground is derived from the text: white has a luminance of 255, so it needs a dark
    // ground, while black with 0 needs a light one.
    style_.ground = style_.textColor.getLuminance() > 128 ? Style::Ground::Dark : Style::Ground::Light;
    style_.boxColor = style_.hoverColor = style_.pressedColor = 0xFFFFFFFF;
}

core::recti CHyperTextElement::getPageArea() const {
    core::recti area = AbsoluteRect;
    area.UpperLeftCorner.Y += barHeight_;
    return area;
}

void CHyperTextElement::setFlexibleFont(FlexibleFont* font) {
    style_.font = font;
    document_.OnFontChanged();
}

bool CHyperTextElement::OnEvent(const SEvent& event) {
    const auto self = hold(this);  // the parent may remove the page
    if (event.EventType == EET_MOUSE_INPUT_EVENT) {
        const bool inside = getPageArea().isPointInside({event.MouseInput.X, event.MouseInput.Y});
        // Only a press has to start on the page. Moves and releases elsewhere are passed on too,
        // or a drag that leaves the page would never end.
        if (inside || event.MouseInput.Event != EMIE_LMOUSE_PRESSED_DOWN)
            document_.processEvent(event.MouseInput);
        if (inside) return true;  // else a window around the page would move with the finger
    }
    // The parent hears of a click before the document acts on it. Even if it removes this element
    // meanwhile, document_ and buttons_ can still be used, and the button pointers are only
    // compared.
    const bool handled = Parent && Parent->OnEvent(event);
    if (getClickedButton(event))
        for (std::size_t i = 0; i < buttons_.size(); ++i)
            if (event.GUIEvent.Caller == buttons_[i]) (document_.*barButtons[i].action)();
    return handled;
}

void CHyperTextElement::draw() {
    if (!IsVisible) return;
    if (followsSkin_) takeSkinColors();
    IGUISkin& skin = *Environment->getSkin();
    core::recti area = getPageArea();
    skin.draw3DSunkenPane(this, skin.getColor(EGDC_3D_HIGH_LIGHT), false, true, area, &AbsoluteClippingRect);

    constexpr s32 border = 3;
    // Margins lie inside the frame: with a left margin of 5 the text starts 8 pixels from the
    // edge.
    area = {area.UpperLeftCorner + core::position2di(border + margins_.left, border + margins_.top),
            area.LowerRightCorner - core::position2di(border + margins_.right, border + margins_.bottom)};
    // Only the clip shrinks where a parent cuts the element off. The area stays whole, because its
    // width decides the layout.
    core::recti clip = area;
    clip.clipAgainst(AbsoluteClippingRect);
    document_.render(style_, area, clip);
    // The mark may use up to 3 pixels of the right margin: a margin of 10 widens the area by 3,
    // one of 0 not at all.
    area.LowerRightCorner.X += std::min(margins_.right, border);  // beside the text
    drawScrollMark(*Environment, document_.getScroll(), Axis::Vertical, area, &AbsoluteClippingRect);
    // Asked anew in each frame, as links change the history too. It has to come before
    // IGUIElement::draw(), which draws the buttons.
    for (std::size_t i = 0; i < buttons_.size(); ++i)
        if (const auto isPossible = barButtons[i].isPossible)
            buttons_[i]->setEnabled((document_.*isPossible)());
    IGUIElement::draw();
}
