#pragma once

#include "view3d/Canvas.h"
#include "view3d/FlightReader.h"
#include "view3d/input/Controls.h"
#include "view3d/overlay/TrackBar.h"
#include "view3d/scene/Camera.h"
#include "view3d/scene/ChartElements.h"
#include "view3d/scene/Ground.h"
#include "view3d/scene/LabelQueue.h"
#include "view3d/scene/OwnAircraft.h"
#include "view3d/scene/Route.h"
#include "view3d/scene/Sky.h"
#include "view3d/scene/Traffic.h"
#include "view3d/scene/Viewpoint.h"

namespace view3d {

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
    Camera camera{context, setup.viewRange};
    Sky sky{context, setup.useSkyBox, setup.modelSize};
    Ground ground{context};
    ChartElements elements;
    LabelQueue labels{setup.viewRange, screen};
    Route route{context, setup.modelSize};
    Traffic traffic{context};
    OwnAircraft aircraft{context, setup.modelSize};

    Canvas canvas{context};
    TrackBar trackBar;
    std::wstring line;  // kept for its storage

    Controls controls;
};

/// Draws one frame into a rectangle of the window.
void renderFrame(ViewParts& parts, const irr::core::recti& panel);

}  // namespace view3d
