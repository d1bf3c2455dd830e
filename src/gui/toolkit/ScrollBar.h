#pragma once

#include "gui/toolkit/IAggregatableGUIElement.h"

class IScrollable;

/// The bar beside a scrolling strip. Its thumb can be dragged, and comes to where the bar is tapped.
class ScrollBar : public IAggregatableGUIElement {
public:
    ScrollBar(irr::gui::IGUIEnvironment* environment, Axis axis, const ElementOptions& options)
        : IAggregatableGUIElement(environment, options), axis_(axis) {}
    ~ScrollBar() override { unlinkScrollable(); }

    /// Each then moves the other. Earlier links of both end.
    void linkToScrollable(IScrollable* content);
    void unlinkScrollable();

    /// 0 is the start of the content, 1 its end. `notify` moves the content along.
    void setPos(float position, bool notify);
    float getPos() const { return position_; }

    bool OnEvent(const irr::SEvent& event) override;

protected:
    void drawContent() override;

private:
    int getThumbLength() const;
    irr::core::recti getThumb() const;
    void slideTo(float position);
    void handleFinger(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di point);

    const Axis axis_;
    IScrollable* content_ = nullptr;
    float position_ = 0;

    bool draggingThumb_ = false;
    int pressPlace_ = 0;
    float positionAtPress_ = 0;
};
