/*
 * Replaces the screen in the Context for as long as it exists and records the procedure events and
 * messages that reach it. Tests read the public members; the remaining calls do nothing or give a
 * fixed answer, except that the font comes from the real screen.
 */
#pragma once

#include <gtest/gtest.h>

#include <set>
#include <utility>
#include <vector>

#include "shell/Context.h"
#include "shell/IScreen.h"

/// Takes the place of the program's screen, and notes what it is told.
class ListeningScreen : public IScreen {
public:
    // Puts itself into the context and keeps the screen that was there. The destructor puts that
    // back, so the context must outlive this object, and nested ones must end in reverse order.
    explicit ListeningScreen(Context& context)
        : context_(context), real_(std::exchange(context.screen, this)) {}
    ~ListeningScreen() override { context_.screen = real_; }

    // Grows in the order of the calls: "dc" means nodes to delete, then a change.
    std::string news;  // c: changed, d: nodes to delete, x: mesh exchanged
    // Text and timeout of each message, including those taken back since.
    std::vector<std::pair<std::wstring, int>> messages;
    // Addresses for comparison, never followed. An owner with several messages is in here once.
    std::set<const void*> owners;  // of the messages that weren't taken back

private:
    void OnProcedureChanged() override { news += 'c'; }
    void OnProcedureNodesDelete() override { news += 'd'; }
    void OnProcedureMeshExchanged() override { news += 'x'; }
    void setMessage(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs) override {
        // Another level fails the test, but the message is still noted.
        EXPECT_EQ(level, RED);
        messages.emplace_back(text, timeoutMs);
        owners.insert(owner);
    }
    void removeMessage(const void* owner) override { owners.erase(owner); }

    void processEvent(const irr::SEvent&) override {}
    void RenderAfterGUI() override {}
    void setLock(bool) override {}
    void hideAllPanelGUI() override {}
    // Code that runs with this screen has to do without a menu.
    IMenu* getMenu() const override { return nullptr; }
    void setMenuHidden(const void*, bool) override {}
    // Text still has to be measured and drawn, so this needs a real screen behind it.
    FlexibleFont* getFlexibleFont() const override { return real_->getFlexibleFont(); }
    void setAcceptMessagesEnabled(bool) override {}
    bool isAcceptMessagesEnabled() const override { return true; }
    void updateNonMessageYArea(int, int) override {}
    void clearNonMessageYArea() override {}
    void gotoAMLManualPage(const std::string&) override {}
    void setAttitudeIndicatorOverlay(bool, const irr::core::recti*) override {}
    void setCompassOverlay(bool, const irr::core::recti*) override {}
    void setInterestingPoint(const ChartPosition*) override {}
    void OnChartChanged() override {}
    void OnChartStyleChanged() override {}
    void OnFISDataChanged(bool) override {}
    void OnMustFreeMemory() override {}

    Context& context_;
    IScreen* const real_;
};
