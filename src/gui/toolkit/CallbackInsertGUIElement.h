#pragma once

#include "gui/toolkit/IAggregatableGUIElement.h"

/// Puts drawing and event handling into the user interface without a class of its own.
class CallbackInsertGUIElement : public IAggregatableGUIElement {
public:
    struct Callbacks {
        std::function<void()> draw = {};
        std::function<bool(const irr::SEvent&)> onEvent = {};  // sees events first; true ends their way
        std::function<void(irr::u32 timeMs)> onPostRender = {};
    };

    CallbackInsertGUIElement(irr::gui::IGUIEnvironment* environment, const ElementOptions& options,
                             Callbacks callbacks)
        : IAggregatableGUIElement(environment, options), callbacks_(std::move(callbacks)) {}

    /// Covers its parent.
    CallbackInsertGUIElement(irr::gui::IGUIEnvironment* environment, irr::gui::IGUIElement* parent,
                             Callbacks callbacks);

    bool OnEvent(const irr::SEvent& event) override;
    void OnPostRender(irr::u32 timeMs) override;

protected:
    void drawContent() override;

private:
    const Callbacks callbacks_;
};
