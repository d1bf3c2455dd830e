#pragma once

#include <array>
#include <optional>

#include "foundation/Counted.h"

class Context;

/// The column of buttons that a touch brings up at the panel's right edge.
class ViewButtons {
public:
    /// From the top.
    enum Button { QNH, ZoomIn, Center, ZoomOut, Options, Help, count };

    explicit ViewButtons(const Context& context);
    ~ViewButtons();

    /// The panel is in pixels of the window.
    void show(const irr::core::recti& panel);
    void hide();
    bool areShown() const { return buttons_[0]->isVisible(); }

    std::optional<Button> find(const irr::gui::IGUIElement* element) const;

private:
    const Context& context_;
    std::array<Counted<irr::gui::IGUIButton>, count> buttons_;
};
