#include "gui/ColorSelector.h"

#include <algorithm>

#include "foundation/math/rects.h"
#include "foundation/text/strings.h"
#include "graphics/drawing/Drawer2D.h"
#include "gui/EditType.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using namespace gui;

/// In the middle of the screen.
static core::recti placeOfWindow(ICommonAppContext& context) {
    const core::dimension2di screen(context.getIrrlichtDevice()->getVideoDriver()->getScreenSize());
    const core::position2di middle(screen.Width / 2, screen.Height / 2);
    const core::position2di half(std::min(6 * context.getRecommendedButtonWidth(), screen.Width) / 2,
                                 std::min(8 * context.getRecommendedButtonHeight(), screen.Height) / 2);
    return {middle - half, middle + half};
}

/// What the window keeps free above and below its content.
static s32 getMargin(ICommonAppContext& context) { return context.getRecommendedButtonHeight() * 2 / 3; }

ColorSelector::ColorSelector(ICommonAppContext& context, video::ITexture* previewTexture, video::SColor color,
                             IGUIElement* parent)
    : context_(context),
      gui_(*context.getIrrlichtDevice()->getGUIEnvironment()),
      previewTexture_(previewTexture),
      place_(placeOfWindow(context)),
      window_(hold(gui_.addWindow(place_, false, L"", parent))),
      rows_{addRow(0, L"R: "), addRow(1, L"G: "), addRow(2, L"B: "), addRow(3, L"A: ")} {
    makeBare(*window_);
    window_->setVisible(false);

    const s32 margin = getMargin(context), width = place_.getWidth(), bottom = place_.getHeight() - margin;
    const s32 top = 6 * (bottom - margin) / 7 + margin;
    cancel_ = gui_.addButton({width / 5, top, 2 * width / 5, bottom}, window_.get(), -1, L"Cancel");
    ok_ = gui_.addButton({3 * width / 5, top, 4 * width / 5, bottom}, window_.get(), -1, L"Ok");
    setColor(color);
}

ColorSelector::~ColorSelector() { window_->remove(); }

ColorSelector::Row ColorSelector::addRow(s32 number, const wchar_t* name) {
    const s32 margin = getMargin(context_), width = place_.getWidth();
    const s32 height = place_.getHeight() - 2 * margin;
    const s32 top = 3 * number * height / 14 + margin;
    const s32 bottom = (3 * number + 2) * height / 14 + margin;
    const s32 fieldLeft = 5 * width / 12, sliderLeft = width / 2;
    const Row row{addText(gui_, name, {width / 3, top, fieldLeft, bottom}, window_.get()),
                  gui_.addEditBox(L"", {fieldLeft, top, sliderLeft, bottom}, false, window_.get(), INT_EDIT),
                  gui_.addScrollBar(true, {sliderLeft, top, 11 * width / 12, bottom}, window_.get())};
    row.label->setTextAlignment(EGUIA_LOWERRIGHT, EGUIA_CENTER);
    row.slider->setMin(0);
    row.slider->setMax(255);
    row.slider->setSmallStep(1);
    return row;
}

void ColorSelector::setColor(video::SColor color) {
    components_ = {color.getRed(), color.getGreen(), color.getBlue(), color.getAlpha()};
}

video::SColor ColorSelector::getColor() const {
    const auto& [red, green, blue, alpha] = components_;
    return {alpha, red, green, blue};
}

void ColorSelector::select(bool withAlpha) {
    if (!withAlpha) components_.back() = 255;
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        rows_[i].field->setText(convertToWString(components_[i]).c_str());
        rows_[i].slider->setPos(static_cast<s32>(components_[i]));
    }
    const auto& [label, field, slider] = rows_.back();
    for (IGUIElement* element : std::initializer_list<IGUIElement*>{label, field, slider})
        element->setVisible(withAlpha);

    success_ = false;
    window_->setRelativePosition(place_);
    window_->setVisible(true);
    gui_.setFocus(window_.get());
}

void ColorSelector::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    const IGUIElement* caller = event.GUIEvent.Caller;
    if (event.GUIEvent.EventType == EGET_BUTTON_CLICKED && (caller == ok_ || caller == cancel_)) {
        success_ = caller == ok_;
        window_->setVisible(false);
        return;
    }
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        const Row& row = rows_[i];
        if (event.GUIEvent.EventType == EGET_SCROLL_BAR_CHANGED && caller == row.slider) {
            components_[i] = static_cast<u32>(row.slider->getPos()) & 0xFF;
            row.field->setText(convertToWString(row.slider->getPos()).c_str());
        } else if (event.GUIEvent.EventType == EGET_EDITBOX_CHANGED && caller == row.field) {
            const int value = convertWStringTo<int>(row.field->getText());
            components_[i] = static_cast<u32>(value) & 0xFF;
            row.slider->setPos(value);
        }
    }
}

void ColorSelector::render() {
    if (!isVisible()) return;
    const core::recti window = window_->getAbsolutePosition();
    const s32 margin = getMargin(context_), width = window.getWidth();
    const s32 height = window.getHeight() - 2 * margin;
    const core::recti place = makeQuadratic(
        core::recti(width / 12, margin, width / 4, 4 * height / 7 + margin) + window.UpperLeftCorner);
    if (previewTexture_) context_.getDrawer()->draw(previewTexture_, place);
    context_.getIrrlichtDevice()->getVideoDriver()->draw2DRectangle(getColor(), place);

    IGUIElement* focus = gui_.getFocus();
    if (focus != window_.get() && !window_->isMyChild(focus)) gui_.setFocus(window_.get());
}
