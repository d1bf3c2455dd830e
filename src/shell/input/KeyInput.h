#pragma once

#include "gui/ICommonAppContext.h"
#include "gui/guiUtilities.h"
#include "gui/keyboard/IInput.h"

/// The platform's own keyboard, where there is one: it draws itself and needs nothing but to be called.
class KeyInput : public IInput {
public:
    KeyInput(ICommonAppContext& context, bool preferred) : context_(context), preferred_(preferred) {}

    bool processEvent(const irr::SEvent&) override { return true; }
    void render() override {}
    void OnSelect() override { context_.setSoftInputVisibility(true); }
    void OnDeSelect() override { context_.setSoftInputVisibility(false); }
    irr::core::recti getFreeArea() const override {
        return getScreenArea(*context_.getIrrlichtDevice()->getGUIEnvironment());
    }
    void setColor(irr::video::SColor) override {}
    bool isPreferredInput(int) const override { return preferred_; }

private:
    ICommonAppContext& context_;
    const bool preferred_;
};
