#pragma once

#include "foundation/Counted.h"
#include "shell/LayoutWindow.h"

/// A bare window over the whole screen, but under boxes that wait for an answer. It goes away with this
/// object.
class CoverWindow {
public:
    explicit CoverWindow(const Context& context);
    ~CoverWindow();
    CoverWindow(const CoverWindow&) = delete;
    CoverWindow& operator=(const CoverWindow&) = delete;

    irr::gui::IGUIWindow& get() const { return *window_; }

    /// For a layout in the middle of it. Make its window a child, or a tap beside it brings the cover to the
    /// front.
    LayoutWindow::Options getLayoutOptions() const;

private:
    irr::gui::IGUIEnvironment& gui_;
    const Counted<irr::gui::IGUIWindow> window_;
};
