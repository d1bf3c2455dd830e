#pragma once

#include <optional>

#include "foundation/Counted.h"
#include "map2d/MapScene.h"

/// Asks what kind of element the user wants to add to the chart, and where. Then opens that kind's editor.
class CreationWindow {
public:
    explicit CreationWindow(const MapScene& scene) : scene_(scene) {}
    ~CreationWindow();
    CreationWindow(const CreationWindow&) = delete;
    CreationWindow& operator=(const CreationWindow&) = delete;

    /// Does nothing without a chart.
    void open(ChartPosition marked);
    /// Once a frame, since the aircraft moves on.
    void update();
    void hide();
    void processEvent(const irr::SEvent::SGUIEvent& event);

private:
    void build();
    void listKinds();
    void choosePlace(bool marked);
    /// None while the aircraft's is unknown.
    std::optional<ChartPosition> getPosition() const;
    void create();

    const MapScene& scene_;
    ChartPosition marked_;

    Counted<irr::gui::IGUIWindow> window_;  // built when it is first opened
    irr::gui::IGUIComboBox* kinds_ = nullptr;
    irr::gui::IGUICheckBox* atMarked_ = nullptr;
    irr::gui::IGUICheckBox* atAircraft_ = nullptr;
    irr::gui::IGUIStaticText* position_ = nullptr;
    irr::gui::IGUIButton* create_ = nullptr;
    irr::gui::IGUIButton* close_ = nullptr;
};
