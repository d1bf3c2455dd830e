#include "gui/toolkit/AggregateGUIElement.h"

#include <algorithm>
#include <cmath>

#include "foundation/Counted.h"
#include "foundation/math/rects.h"
#include "graphics/engine.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/AggregateSkinExtension.h"
#include "gui/toolkit/ScrollBar.h"
#include "gui/toolkit/scrollMark.h"
#include "gui/toolkit/toolkitSecs.h"

using namespace irr;
using namespace gui;

/// Screen roots per second.
constexpr double MinimumScrollSpeed = 0.02;

/// A finger that moves by more than this part of the strip selects nothing.
constexpr double SelectingWay = 0.01;

/// The part of the visible length that a notch of the wheel scrolls, or somewhat less.
constexpr double WheelWay = 0.25;

AggregateGUIElement::AggregateGUIElement(IGUIEnvironment* environment, Strip strip,
                                         const ElementOptions& options, const Elements& subElements,
                                         const Elements& activatedSubElements)
    : IAggregatableGUIElement(environment, options),
      axis_(strip == Strip::Row || strip == Strip::ScrollingRow ? Axis::Horizontal : Axis::Vertical),
      scrollable_(strip == Strip::ScrollingRow || strip == Strip::ScrollingColumn),
      scroll_(getScreenRoot(*environment->getVideoDriver()) * MinimumScrollSpeed) {
    Name = "AggregateGUIElement";
    for (IAggregatableGUIElement* element : subElements) addSubElement(element);
    for (IAggregatableGUIElement* element : activatedSubElements) {
        addActivatedSubElement(element);
        if (element) element->setVisible(false);
    }
}

// The elements

template <class Function>
void AggregateGUIElement::forEachElement(Function function) const {
    std::for_each(subElements_.begin(), subElements_.end(), function);
    std::for_each(activatedSubElements_.begin(), activatedSubElements_.end(), function);
}

void AggregateGUIElement::take(Elements& list, IAggregatableGUIElement* element) {
    if (!element || element == this) return;
    addChild(element);  // takes it out of both lists if it is here already
    list.push_back(element);
    layoutDirty_ = true;
}

void AggregateGUIElement::addSubElement(IAggregatableGUIElement* element) { take(subElements_, element); }

void AggregateGUIElement::addActivatedSubElement(IAggregatableGUIElement* element) {
    take(activatedSubElements_, element);
}

void AggregateGUIElement::removeChild(IGUIElement* child) {
    std::erase(subElements_, child);
    std::erase(activatedSubElements_, child);
    layoutDirty_ = true;
    IGUIElement::removeChild(child);
}

void AggregateGUIElement::clear() {
    while (!subElements_.empty()) subElements_.front()->remove();
    while (!activatedSubElements_.empty()) activatedSubElements_.front()->remove();
}

// The layout

void AggregateGUIElement::updateAbsolutePosition() {
    layoutDirty_ = false;
    recalculateAbsolutePosition(false);
    if (scroll_.setOverflow(std::max(getOverflow(subElements_), getOverflow(activatedSubElements_))))
        moveScrollBar();
    layOut(subElements_);
    layOut(activatedSubElements_);
}

static double getSpace(const AggregateGUIElement::Elements& elements) {
    double space = 0;
    for (const IAggregatableGUIElement* element : elements) space += element->getRecommendedSpace();
    return space;
}

/// Neighbours share the pixel between them, and the last element ends on the strip's last pixel.
double AggregateGUIElement::getPixelsPerSpace(const Elements& elements) const {
    const double length = std::max(0, lengthAlong(axis_, AbsoluteRect) - 1);
    if (scrollable_) return length;
    const double space = getSpace(elements);
    return space > 0 ? length / space : length;
}

int AggregateGUIElement::getOverflow(const Elements& elements) const {
    const double visible = lengthAlong(axis_, AbsoluteRect) - 1;
    const double length = getSpace(elements) * getPixelsPerSpace(elements);
    return std::max(0, static_cast<int>(std::lround(length - visible)));
}

void AggregateGUIElement::layOut(const Elements& elements) {
    const double pixelsPerSpace = getPixelsPerSpace(elements);
    const s32 width = AbsoluteRect.getWidth() - 1, height = AbsoluteRect.getHeight() - 1;
    double end = 0;
    const auto getEnd = [&] { return scroll_.getOffset() + static_cast<s32>(std::lround(end)); };
    for (IAggregatableGUIElement* element : elements) {
        const s32 from = getEnd();
        end += element->getRecommendedSpace() * pixelsPerSpace;
        core::recti place = axis_ == Axis::Horizontal ? core::recti(from, 0, getEnd(), height)
                                                      : core::recti(0, from, width, getEnd());
        if (element->mustMaintainAspectRatio()) place = makeXic(place, element->getAspectRatio());
        element->setRelativePosition(place);
    }
}

// Drawing

void AggregateGUIElement::prepareDrawing() {
    if (scroll_.update(toolkitSecs())) OnScrolled();
    if (layoutDirty_) updateAbsolutePosition();
}

void AggregateGUIElement::draw() {
    if (!IsVisible || AbsoluteClippingRect.getArea() == 0) return;
    prepareDrawing();
    // Any look can be registered for an id.
    if (auto* look = dynamic_cast<AggregateSkinExtension*>(getLook()))
        look->drawSunkenPane(this, AbsoluteRect, &AbsoluteClippingRect);
    IAggregatableGUIElement::draw();
    if (!scrollBar_) drawScrollMark(*Environment, scroll_, axis_, AbsoluteRect, &AbsoluteClippingRect);
}

// Selection

int AggregateGUIElement::getSingleSelected(IAggregatableGUIElement** element) const {
    const auto selected = std::find_if(subElements_.begin(), subElements_.end(),
                                       [](const IAggregatableGUIElement* each) { return each->isActive(); });
    if (selected == subElements_.end()) return -1;
    if (element) *element = *selected;
    return static_cast<int>(selected - subElements_.begin());
}

void AggregateGUIElement::setActive(bool active) {
    const auto self = hold(this);
    setActive(active, true);
    if (activatedSubElements_.empty()) return;
    for (IAggregatableGUIElement* element : subElements_) element->setVisible(!active);
    for (IAggregatableGUIElement* element : activatedSubElements_) element->setVisible(active);
    layoutDirty_ = true;
}

void AggregateGUIElement::setActivationLock(bool locked) {
    forEachElement([=](IAggregatableGUIElement* element) { element->setActivationLock(locked); });
    IAggregatableGUIElement::setActivationLock(locked);
}

void AggregateGUIElement::cancelPress() {
    if (!isPressed()) return;  // then none of the elements is
    forEachElement([](IAggregatableGUIElement* element) { element->cancelPress(); });
    IAggregatableGUIElement::cancelPress();
}

bool AggregateGUIElement::OnActivationChanged(IGUIElement* element) {
    layoutDirty_ = true;  // active elements may want other room
    bool selected = false;
    forEachElement([&](const IAggregatableGUIElement* each) {
        if (each == element) selected = each->isActive();
    });
    if (selected && !multiSelectable_)
        forEachElement([&](IAggregatableGUIElement* each) {
            if (each != element) each->setActive(false, false);
        });

    if (Parent) {
        SEvent event = engine::zeroEvent(EET_GUI_EVENT);
        event.GUIEvent.Caller = this;
        event.GUIEvent.Element = element;
        event.GUIEvent.EventType = EGET_LISTBOX_CHANGED;
        Parent->OnEvent(event);
    }
    return true;
}

// Scrolling

void AggregateGUIElement::moveScrollBar() {
    if (scrollBar_) scrollBar_->setPos(scroll_.getPosition(), false);
}

void AggregateGUIElement::OnScrolled() {
    layoutDirty_ = true;
    moveScrollBar();
}

void AggregateGUIElement::setScrollPosition(float position, bool moveScrollBar) {
    if (layoutDirty_) updateAbsolutePosition();  // only the layout tells how long the way is
    scroll_.setPosition(position);
    layoutDirty_ = true;
    if (moveScrollBar && scrollBar_) scrollBar_->setPos(position, false);
}

void AggregateGUIElement::OnScrollBarChanged(ScrollBar*) {
    if (!scrollBar_) return;
    scroll_.setPosition(scrollBar_->getPos());
    layoutDirty_ = true;
}

float AggregateGUIElement::getScrollStepSize() const {
    const int overflow = scroll_.getOverflow();
    if (overflow <= 0) return 0;
    const double steps = std::ceil(overflow / (WheelWay * lengthAlong(axis_, AbsoluteRect)));
    return static_cast<float>(1.0 / overflow + 1 / steps);
}

bool AggregateGUIElement::OnEvent(const SEvent& event) {
    const auto self = hold(this);
    if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_ACTIVATION_CHANGED)
        return OnActivationChanged(event.GUIEvent.Caller);

    if (event.EventType == EET_MOUSE_INPUT_EVENT && scrollable_) {
        switch (event.MouseInput.Event) {
            case EMIE_LMOUSE_PRESSED_DOWN:
                return OnPressed(event);
            case EMIE_MOUSE_MOVED:
                if (scroll_.isDragged()) OnDragged(along(axis_, {event.MouseInput.X, event.MouseInput.Y}));
                break;
            case EMIE_LMOUSE_LEFT_UP:
                return OnLifted(event);
            case EMIE_MOUSE_WHEEL:
                OnWheelTurned(event.MouseInput.Wheel);
                return true;
            default:
                break;
        }
    }
    return IAggregatableGUIElement::OnEvent(event);
}

bool AggregateGUIElement::OnPressed(const SEvent& event) {
    const bool stopsScrolling = scroll_.isCoasting();
    scroll_.press(along(axis_, {event.MouseInput.X, event.MouseInput.Y}), toolkitSecs());
    const bool handled = IAggregatableGUIElement::OnEvent(event);
    if (stopsScrolling) {
        setActivationLock(true);
        cancelPress();
    }
    return handled;
}

void AggregateGUIElement::OnDragged(int place) {
    scroll_.drag(place);
    OnScrolled();
    const bool selects = scroll_.getFingerWay(place) <= SelectingWay * lengthAlong(axis_, AbsoluteRect);
    if (selects) return;
    if (!isActivationLocked()) setActivationLock(true);
    if (scroll_.getContentWay() > 0) cancelPress();
}

bool AggregateGUIElement::OnLifted(const SEvent& event) {
    const bool handled = IAggregatableGUIElement::OnEvent(event);  // while everything is still locked
    if (scroll_.isDragged()) {
        setActivationLock(false);
        scroll_.lift(toolkitSecs());
    }
    return handled;
}

void AggregateGUIElement::OnWheelTurned(float notches) {
    const float position = scroll_.getPosition() - notches * getScrollStepSize();
    scroll_.setPosition(std::clamp(position, 0.0f, 1.0f));
    OnScrolled();
}
