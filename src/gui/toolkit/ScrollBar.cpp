/*
 * Draws a thumb on a bar and keeps its position in step with linked content. Finger and wheel both
 * end in slideTo, which limits the position and tells the content through setPos. The content can
 * set the position without notice, so that the two do not call each other in circles. The thumb's
 * length comes from the skin, and the way it can travel is the bar's length less that.
 */
#include "gui/toolkit/ScrollBar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "graphics/screenRoot.h"
#include "graphics/skin/ScrollBarSkinExtension.h"
#include "gui/toolkit/IScrollable.h"

using namespace irr;
using namespace gui;

/// How far a notch of the wheel moves a bar without content.
constexpr float BarWheelWay = 0.25f;

void ScrollBar::linkToScrollable(IScrollable* content) {
    if (content == content_) return;
    unlinkScrollable();
    content_ = content;
    // The content calls back here with the same link, which the first test ends; content_ must
    // therefore be set before.
    if (content) content->linkToScrollBar(this);
}

void ScrollBar::unlinkScrollable() {
    if (IScrollable* content = std::exchange(content_, nullptr)) content->unlinkScrollBar();
}

void ScrollBar::setPos(float position, bool notify) {
    // Taken as it is: only slideTo keeps it between 0 and 1.
    position_ = position;
    if (notify && content_) content_->OnScrollBarChanged(this);
}

void ScrollBar::slideTo(float position) { setPos(std::clamp(position, 0.0f, 1.0f), true); }

int ScrollBar::getThumbLength() const {
    const auto* look = dynamic_cast<ScrollBarSkinExtension*>(getLook());
    // Without this skin extension the thumb has no length, and drawContent draws nothing.
    if (!look) return 0;
    return static_cast<int>(
        std::lround(std::min(look->look.thumbScreenFactor * getScreenRoot(*Environment->getVideoDriver()),
                             double(look->look.thumbBarFactor) * lengthAlong(axis_, AbsoluteRect))));
}

core::recti ScrollBar::getThumb() const {
    const int length = getThumbLength();
    // On a bar of 300 with a thumb of 60, position 0.5 puts the thumb 0.5 * 240 = 120 pixels from
    // the start.
    const auto from =
        static_cast<s32>(std::lround((lengthAlong(axis_, AbsoluteRect) - length) * double(position_)));
    core::recti thumb = AbsoluteRect;
    if (axis_ == Axis::Horizontal) {
        thumb.UpperLeftCorner.X += from;
        thumb.LowerRightCorner.X = thumb.UpperLeftCorner.X + length;
    } else {
        thumb.UpperLeftCorner.Y += from;
        thumb.LowerRightCorner.Y = thumb.UpperLeftCorner.Y + length;
    }
    return thumb;
}

void ScrollBar::drawContent() {
    if (auto* look = dynamic_cast<ScrollBarSkinExtension*>(getLook()))
        look->drawScrollbar(this, getThumb(), AbsoluteRect, &AbsoluteClippingRect);
}

bool ScrollBar::OnEvent(const SEvent& event) {
    if (event.EventType == EET_MOUSE_INPUT_EVENT) {
        const SEvent::SMouseInput& mouse = event.MouseInput;
        if (mouse.Event == EMIE_MOUSE_WHEEL) {
            // Subtracted, since a wheel turned forward counts as positive and should lead towards
            // the start.
            slideTo(position_ - mouse.Wheel * (content_ ? content_->getScrollStepSize() : BarWheelWay));
            return true;
        }
        handleFinger(mouse.Event, {mouse.X, mouse.Y});
    }
    return IAggregatableGUIElement::OnEvent(event);
}

void ScrollBar::handleFinger(EMOUSE_INPUT_EVENT kind, core::position2di point) {
    const int thumb = getThumbLength();
    // At least 1, because a thumb as long as the bar would make partOfWay divide by zero.
    const int way = std::max(1, lengthAlong(axis_, AbsoluteRect) - thumb);
    const auto partOfWay = [way](double pixels) { return static_cast<float>(pixels / way); };
    switch (kind) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            draggingThumb_ = getThumb().isPointInside(point);
            pressPlace_ = along(axis_, point);
            positionAtPress_ = position_;
            break;
        case EMIE_MOUSE_MOVED:
            // Measured from the press, so the thumb does not jump to put its middle or edge under
            // the finger.
            if (draggingThumb_) slideTo(positionAtPress_ + partOfWay(along(axis_, point) - pressPlace_));
            break;
        case EMIE_LMOUSE_LEFT_UP:
            if (!draggingThumb_ && AbsoluteRect.isPointInside(point))  // the middle of the thumb comes here
                slideTo(partOfWay(along(axis_, point - AbsoluteRect.UpperLeftCorner) - thumb / 2.0));
            draggingThumb_ = false;
            break;
        default:
            break;
    }
}
