#pragma once

class ScrollBar;

/// Content that a scroll bar can move. Either side of the link may be destroyed first.
class IScrollable {
public:
    virtual ~IScrollable() { unlinkScrollBar(); }

    /// Each then moves the other. Earlier links of both end.
    void linkToScrollBar(ScrollBar* bar);
    void unlinkScrollBar();

    /// The bar was moved: take its position over.
    virtual void OnScrollBarChanged(ScrollBar* bar) = 0;

    /// By how much a notch of the mouse wheel changes the position, of which 0 is the start and 1 the end.
    virtual float getScrollStepSize() const = 0;

protected:
    ScrollBar* scrollBar_ = nullptr;
};
