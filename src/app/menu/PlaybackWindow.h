#pragma once

#include <array>
#include <optional>

#include "app/menu/MenuWindow.h"

class BeautifulCheckBox;
class Slider;

/// The controls for a recorded flight. They lie at the lower edge, so that the flight can be watched.
class PlaybackWindow {
public:
    explicit PlaybackWindow(Context& context) : context_(context) {}

    void open();
    void close() { window_.reset(); }

    /// Follows the playback. Once a frame.
    void update() const;
    void processEvent(const irr::SEvent& event);

private:
    void addLoopBox(const irr::core::recti& cell) const;
    void seek(float position) const;
    void changeSpeed(float factor) const;
    void showSpeed() const;

    Context& context_;
    std::optional<MenuWindow> window_;

    // Children of the window
    Slider* slider_ = nullptr;
    std::array<irr::gui::IGUIButton*, 3> stateButtons_{};  // by SensorManager::PLAYBACK_STATE
    irr::gui::IGUIButton* slower_ = nullptr;
    irr::gui::IGUIStaticText* speed_ = nullptr;
    irr::gui::IGUIButton* faster_ = nullptr;
    irr::gui::IGUIButton* close_ = nullptr;
};
