#pragma once

#include "map2d/MapPainter.h"
#include "map2d/chart/BackgroundLayer.h"
#include "map2d/chart/ChartLayer.h"
#include "map2d/chart/TerrainLayer.h"
#include "map2d/input/MapControls.h"
#include "map2d/input/Pinch.h"
#include "map2d/input/Pointer.h"
#include "map2d/input/ZoomWidget.h"
#include "map2d/labels/LabelLayer.h"
#include "map2d/overlays/CornerButtons.h"
#include "map2d/overlays/ElementList.h"
#include "map2d/overlays/FreeModeTools.h"
#include "map2d/overlays/MapButtons.h"
#include "map2d/overlays/NearObstacles.h"
#include "map2d/overlays/Ownship.h"
#include "map2d/overlays/TrafficLayer.h"
#include "map2d/route/LegDragOverlay.h"
#include "map2d/route/RouteLayer.h"
#include "map2d/windows/CreationWindow.h"
#include "map2d/windows/LongTapMenu.h"
#include "map2d/windows/OptionsWindow.h"

/// All that one map consists of, and how it is wired.
struct MapParts {
    MapParts(Context& context, Map2D& map, const MapSetup& setup)
        : scene(context, map, setup), configured(setup.options) {}

    MapScene scene;
    MapSwitches configured;  // as the user has set them, whatever preset is in use
    MapPainter painter{scene};
    PanelText text{scene.context};

    // What is drawn
    BackgroundLayer background{scene};
    TerrainLayer terrain{scene};
    RouteLayer route{scene};
    LabelLayer labels{scene};
    ChartLayer chart{scene, labels, route};
    NearObstacles nearObstacles{scene, chart.getPass()};
    TrafficLayer traffic{scene};
    Ownship ownship{scene};
    FreeModeTools freeModeTools{scene};

    // What is touched
    CornerButtons corner{scene};
    ElementList list{scene};
    MapButtons buttons{scene};
    MapControls controls{scene, chart, terrain, buttons, list};
    ZoomWidget zoomWidget{scene, controls};
    LegDrag legDrag{scene};
    LegDragOverlay legDragOverlay{scene, legDrag};
    Pinch pinch{scene, controls};
    Pointer pointer{*this};

    LongTapMenu longTapMenu{scene};
    CreationWindow creationWindow{scene};
    OptionsWindow optionsWindow{scene};
};
