#pragma once

#include <array>
#include <optional>

#include "foundation/Counted.h"

class Context;

namespace view3d {

/// The column of buttons that a touch brings up at the panel's right edge.
class Buttons {
public:
    /// From the top.
    enum Button { QNH, ZoomIn, Center, ZoomOut, Options, Help, count };

    explicit Buttons(const Context& context);
    ~Buttons();

    /// The panel is in pixels of the window.
    void show(const irr::core::recti& panel);
    void hide();
    bool areShown() const { return buttons_[0]->isVisible(); }

    std::optional<Button> find(const irr::gui::IGUIElement* element) const;

private:
    const Context& context_;
    std::array<Counted<irr::gui::IGUIButton>, count> buttons_;
};

}  // namespace view3d
