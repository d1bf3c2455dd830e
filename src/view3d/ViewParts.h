#pragma once

#include "view3d/FlightReader.h"
#include "view3d/ViewCanvas.h"
#include "view3d/input/ViewControls.h"
#include "view3d/overlay/TrackBar.h"
#include "view3d/scene/ChartElements.h"
#include "view3d/scene/LabelQueue.h"
#include "view3d/scene/OwnAircraft.h"
#include "view3d/scene/Sky.h"
#include "view3d/scene/ViewCamera.h"
#include "view3d/scene/ViewGround.h"
#include "view3d/scene/ViewRoute.h"
#include "view3d/scene/ViewTraffic.h"
#include "view3d/scene/Viewpoint.h"

/// All that one Map3D consists of.
struct ViewParts {
    ViewParts(Context& context, Map3D& view, const ViewSetup& setup);

    Context& context;
    const irr::core::dimension2di screen;
    ViewSetup setup;          // with the options in use
    ViewSwitches configured;  // those of the layout, which a preset leaves alone

    FlightData flight;
    FlightReader reader{context, flight};
    ViewArea area;

    Viewpoint viewpoint{setup.modelSize};
    ViewCamera camera{context, setup.viewRange};
    Sky sky{context, setup.useSkyBox, setup.modelSize};
    ViewGround ground{context};
    ChartElements elements;
    LabelQueue labels{setup.viewRange, screen};
    ViewRoute route{context, setup.modelSize};
    ViewTraffic traffic{context};
    OwnAircraft aircraft{context, setup.modelSize};

    ViewCanvas canvas{context};
    TrackBar trackBar;
    std::wstring line;  // kept for its storage

    ViewControls controls;
};

/// Draws one frame into a rectangle of the window.
void renderFrame(ViewParts& parts, const irr::core::recti& panel);
