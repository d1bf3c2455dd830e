#pragma once

#include <memory>

#include "view3d/ViewOptions.h"

class Context;
class LayoutWindow;

/// The window in which the user ticks a view's options.
class ViewOptionsWindow {
public:
    explicit ViewOptionsWindow(Context& context);
    ~ViewOptionsWindow();

    /// Until one of its buttons closes it, a finger beside it does nothing to the view.
    void open(const ViewOptions& options);
    bool isOpen() const;
    void hide();

    enum Answer { None, ForThisView, ForAllViews };
    /// The window is hidden once there is an answer.
    Answer OnClick(const irr::gui::IGUIElement* button);
    /// As they are ticked, after an answer.
    ViewOptions getOptions() const;

private:
    void build();

    Context& context_;
    std::unique_ptr<LayoutWindow> layout_;  // built when it is first opened
};
