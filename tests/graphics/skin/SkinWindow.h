#pragma once

#include "graphics/drawing/Drawer2D.h"
#include "graphics/skin/Skin.h"
#include "support/TestWindow.h"

/// A window of 800 × 480 whose user interface has the program's skin, dark at first.
class SkinWindow : public testing::Test {
protected:
    SkinWindow() {
        window.gui.setSkin(skin.get());
        skin->setGUITransparency(255);
    }

    ~SkinWindow() override {
        window.gui.clear();
        window.gui.setSkin(classicSkin().get());
    }

    Counted<irr::gui::IGUISkin> classicSkin() {
        return Counted<irr::gui::IGUISkin>(window.gui.createSkin(irr::gui::EGST_WINDOWS_CLASSIC));
    }

    static std::string home(const std::string& path) { return AURILON_HOME "/" + path; }

    /// One frame: the user interface on blue ground, and what else is to be drawn.
    void draw(const std::function<void()>& more = [] {}) {
        engine::beginFrame(window.driver, 0xFF0000FF);
        window.gui.drawAll();
        more();
        window.driver.endScene();
    }

    TestWindow window;
    Drawer2D drawer{window.device};
    irr::video::SColor textColor;  // as the skin told it last
    Counted<Skin> skin{new Skin(classicSkin(), window.device, drawer,
                                {home, [this](irr::video::SColor color) { textColor = color; }}, Skin::Dark)};
};
