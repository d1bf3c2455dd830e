#pragma once

#include <optional>

#include "foundation/irrlicht.h"

/// What every element of the toolkit is made with. Callers name what differs from the usual:
/// `new EmptyGUIElement(gui, {.space = 0.05f})`.
struct ElementOptions {
    float space = 1;                                        // share of its strip's length
    float aspectRatio = 1;                                  // width / height
    std::optional<float> activeSpace = std::nullopt;        // while it is active, if it differs
    std::optional<float> activeAspectRatio = std::nullopt;  // likewise
    bool maintainAspectRatio = false;                       // else the element fills its place in the strip
    bool activable = false;                                 // a tap selects the element or ends that
    int id = -1;                                            // chooses the look, too
    void* data = nullptr;                                   // the caller's own
    irr::gui::IGUIElement* parent = nullptr;                // none: the GUI's root, until a strip takes over
    irr::core::recti rectangle = {};                        // in the parent; strips set it themselves
};
