#pragma once

#include "map2d/view/MapMotion.h"

class ChartLayer;
class ElementList;
class MapButtons;
class MapScene;
class TerrainLayer;

/// What gestures, buttons and other panels can do with a map, with all that has to follow from it.
class MapControls {
public:
    static constexpr double leastZoom = 0.00125;  // pixels per metre
    static constexpr double mostZoom = 1.25;

    MapControls(MapScene& scene, ChartLayer& chart, TerrainLayer& terrain, MapButtons& buttons,
                ElementList& list);

    MapMotion motion;
    bool doubleTapArmed = false;  // the next tap brings its point to the middle

    /// A zoom beyond the limits is refused. With `announce` chart and terrain follow; until then they
    /// stretch.
    void modifyZoom(double value, bool announce, bool relative);
    void zoomIn() { modifyZoom(1.5, true, true); }
    void zoomOut() { modifyZoom(2.0 / 3, true, true); }
    /// Has chart and terrain made anew for the view.
    void refresh();
    /// See ChartLayer.
    void holdOff();

    void toggleTrackUp();
    /// Frees the map with the position in its middle. Its buttons come with its next frame.
    void gotoPosition(ChartPosition position);
    void center();

    /// Without them the map has no cross, to which other panels point.
    void setButtonsVisibility(bool show);
    void resetMouseStates();
    /// Ends what the finger does before it is lifted. The map stays as it is seen.
    void forgetFinger();
    /// The map follows the aircraft again, without its buttons.
    void endFreeMode();

private:
    MapScene& scene_;
    ChartLayer& chart_;
    TerrainLayer& terrain_;
    MapButtons& buttons_;
    ElementList& list_;
};
