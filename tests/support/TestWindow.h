#pragma once

#include <gtest/gtest.h>

#include <string>

#include "graphics/engine.h"

/// A window to draw in. All tests of a process share one device, on an X server of their own that ends with
/// them, so two of these objects never live at the same time.
class TestWindow {
public:
    explicit TestWindow(irr::core::dimension2du size = {800, 480});

    /// Removes what the test has left in the user interface and the scene.
    ~TestWindow();

    TestWindow(const TestWindow&) = delete;
    TestWindow& operator=(const TestWindow&) = delete;

    /// Resizes the window as its user would.
    void resize(irr::core::dimension2du size);

    /// Clicks as its user would. The window learns of it when the device runs.
    void click(irr::core::position2di place);

    /// Colour in the back buffer, before or after the end of the scene.
    irr::video::SColor pixel(irr::s32 x, irr::s32 y) { return engine::pixel(driver, x, y); }

    /// Writes the back buffer to a file (.png), to look at.
    void save(const std::string& path);

    irr::IrrlichtDevice& device;
    irr::video::IVideoDriver& driver;
    irr::gui::IGUIEnvironment& gui;
};

/// Compares red, green and blue; drivers differ by 1 in how they round.
testing::AssertionResult isNear(irr::video::SColor actual, irr::video::SColor expected);
