#pragma once

#include <optional>

#include "map2d/MapOptions.h"
#include "map2d/MapStyle.h"
#include "map2d/input/MapFinger.h"
#include "map2d/view/MapView.h"

class Context;
class Drawer2D;
class IChartElement;
class IChartElementRenderer;
class Map2D;

/// In pixels, from the screen as it was when the map was made.
struct MapSizes {
    MapSizes(irr::core::dimension2di screen, const MapSetup& setup);

    irr::core::dimension2di screen;
    double measure;  // √(width × height) of the screen
    int symbol;      // of chart elements, and how near a tap has to come to them
    int ownship;
    double traffic;
    float knob;  // at the end of a leg
};

/// What all the layers and controls of one map work on.
class MapScene {
public:
    MapScene(Context& context, Map2D& map, const MapSetup& setup);

    Context& context;
    Map2D& map;  // to be handed to renderers
    irr::video::IVideoDriver& driver;
    Drawer2D& drawer;
    const MapSetup setup;  // its options are those at the start
    const MapSizes sizes;
    MapOptions options;
    MapView view;
    std::optional<MapFinger> finger;  // while one is down that came down here

    bool isFingerOn(MapFinger::Target target) const { return finger && finger->target == target; }

    const MapStyle& getStyle() const;
    /// See Map2D.
    double getAltitude() const;
    /// Whether anything still tells where the aircraft is, in the plane or in height.
    bool isAircraftKnown() const;
    /// What of an upright strip lies in the panel, and in the rows that no other panel covers. In pixels of
    /// the panel.
    irr::core::recti clipToUncovered(irr::core::recti strip) const;
    /// In metres: a kilometre or a nautical mile, whichever suits the user's unit.
    double getDistanceStep() const;
    bool isMetric() const;

    /// An element of the chart and who draws it. False when either is missing. Good until the next is loaded.
    struct Drawable {
        IChartElement* element = nullptr;
        IChartElementRenderer* renderer = nullptr;
        explicit operator bool() const { return renderer; }
    };
    Drawable load(int id) const;
    /// Draws it on the panel in its selected look.
    void highlight(int id) const;

    /// "plane" is media/plane.png. Null when it can't be read.
    irr::video::ITexture* getPicture(const char* name) const;

    // These draw in pixels of the current viewport, and nothing without a picture.

    /// Turned counter-clockwise.
    void drawCentred(irr::video::ITexture* picture, irr::core::vector2df centre, irr::core::dimension2df size,
                     float angle = 0, irr::video::SColor tint = opaqueWhite) const;
    void drawStretched(irr::video::ITexture* picture, const irr::core::recti& area,
                       irr::video::SColor tint = opaqueWhite) const;
    void fill(const irr::core::recti& area, irr::video::SColor colour) const;

private:
    irr::video::ITexture* const white_;
};
