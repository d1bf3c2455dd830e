/*
 * Answers the toolkit's questions to an application from a real window, an empty temporary folder
 * and fixed button sizes. URLs are recorded in the order of the calls instead of being opened, and
 * requests for the soft keyboard have no effect.
 */
#pragma once

#include <string>
#include <vector>

#include "gui/ICommonAppContext.h"
#include "support/TemporaryFolder.h"
#include "support/TestWindow.h"

/// A window with as much of an application around it as the toolkit sees.
class TestAppContext : public ICommonAppContext {
public:
    // Null until a test sets the field. Nothing here deletes the object, so the test keeps it
    // alive while the toolkit may use it.
    IMultiEventReceiver* getEventReceiver() override { return eventReceiver; }
    Drawer2D* getDrawer() override { return drawer; }
    irr::IrrlichtDevice* getIrrlichtDevice() override { return &window.device; }
    FlexibleFont* getFlexibleFont() override { return font; }
    int getRecommendedButtonWidth() const override { return 78; }
    int getRecommendedButtonHeight() const override { return 31; }
    std::string getPath(const std::string& path) const override { return home.path(path); }
    void setSoftInputVisibility(bool) override {}
    void gotoURL(const std::string& url) override { urls.push_back(url); }

    TestWindow window;
    const TemporaryFolder home;
    std::vector<std::string> urls;

    // Set by tests that need one.
    IMultiEventReceiver* eventReceiver = nullptr;
    Drawer2D* drawer = nullptr;
    FlexibleFont* font = nullptr;
};
