#pragma once

#include <cstddef>
#include <optional>

#include "foundation/Counted.h"

/// What a finger does on an edit box of several lines, which must have the focus. Irrlicht scrolls it only
/// along with its cursor, and marks all that a stroke passes. Here a stroke up or down scrolls the text and
/// leaves the cursor where it is, one to the side marks text in its line, and a tap puts the cursor.
class FingerOnText {
public:
    /// The finger came down there.
    FingerOnText(irr::gui::IGUIEditBox& box, irr::core::position2di place);

    void move(irr::core::position2di place);
    /// False when the finger has only scrolled or passed, so that nobody wants to type.
    [[nodiscard]] bool lift(irr::core::position2di place);

private:
    void send(irr::EMOUSE_INPUT_EVENT kind, irr::core::position2di place) const;
    void mark(irr::core::position2di place);
    void scrollTo(int row);

    const Counted<irr::gui::IGUIEditBox> box_;
    const irr::core::position2di pressed_;
    bool isMarking_ = false;
    std::optional<std::size_t> cursor_;  // its place in the text, once the finger scrolls
    int row_ = 0;                        // how far it has scrolled
};
