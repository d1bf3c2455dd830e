/*
 * Links content and bar both ways; each stores or clears its own pointer before calling the other,
 * which ends the mutual calls.
 */
#include "gui/toolkit/IScrollable.h"

#include <utility>

#include "gui/toolkit/ScrollBar.h"

void IScrollable::linkToScrollBar(ScrollBar* bar) {
    if (bar == scrollBar_) return;
    unlinkScrollBar();
    scrollBar_ = bar;
    if (bar) bar->linkToScrollable(this);
}

void IScrollable::unlinkScrollBar() {
    if (ScrollBar* bar = std::exchange(scrollBar_, nullptr)) bar->unlinkScrollable();
}
