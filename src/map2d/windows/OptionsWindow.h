#pragma once

#include <memory>

#include "map2d/MapScene.h"

class LayoutWindow;

/// The window in which the user sets a map's options, and stores them for this map or for all.
class OptionsWindow {
public:
    explicit OptionsWindow(MapScene& scene);
    ~OptionsWindow();

    void open();
    void hide();

    enum Outcome { Nothing, Applied };
    Outcome processEvent(const irr::SEvent::SGUIEvent& event);

private:
    void build();
    void show(const MapOptions& options);
    MapOptions read() const;
    void showDependentElements();
    void showTextSize(int percent);
    void apply(bool toAllMaps);
    bool isChecked(const char* id) const;

    MapScene& scene_;
    std::unique_ptr<LayoutWindow> layout_;  // built when it is first opened
};
