#pragma once

#include "map2d/view/Projection.h"

/// A difference of positions, in degrees east and north.
using PanOffset = irr::core::vector2d<double>;

/// Which part of the world a map shows in its panel, and turned how. What is set takes effect with the two
/// calculate operations. Pixels count from the panel's upper left corner.
class MapView {
public:
    enum class Mode {
        Free,     // the user looks around
        NorthUp,  // both follow the aircraft
        TrackUp,
    };

    /// `margin` is that of the projection, `turnMargin` that of the box which covers the turned panel.
    MapView(irr::core::dimension2di screen, int margin, int turnMargin);

    Mode mode = Mode::NorthUp;
    ChartPosition position{9.1, 48.52};  // of the aircraft
    double zoom;                         // pixels per metre
    PanOffset settledOffset;             // from the aircraft to the middle of the view
    PanOffset dragOffset;                // in addition, while fingers move the map

    bool isFree() const { return mode == Mode::Free; }
    bool isTrackUp() const { return mode == Mode::TrackUp; }

    /// In pixels of the window; not empty.
    void setPanel(const irr::core::recti& panel) { panel_ = panel; }
    const irr::core::recti& getPanel() const { return panel_; }
    int getWidth() const { return panel_.getWidth(); }
    int getHeight() const { return panel_.getHeight(); }
    irr::core::vector2df getMiddle() const { return {getWidth() / 2.0f, getHeight() / 2.0f}; }
    /// Of the screen's area.
    double getPanelAreaFraction() const;

    void setTrack(double degrees);
    double getTrack() const { return track_; }
    /// The direction that is up on the screen.
    double getTopTrack() const { return isTrackUp() ? track_ : 0; }

    /// How many degrees the panel spans, from the zoom and the latitude.
    void calculateResolutionParameters();
    /// Where it lies. Takes back what the offsets have moved it beyond the highest latitude.
    void calculateViewPortParameters();
    void recalculate();

    /// North up in every mode: see turn().
    const Projection& getProjection() const { return projection_; }
    double getMetresPerPixel() const { return metresPerPixel_; }
    /// In m².
    double getViewArea() const { return viewArea_; }
    /// Square degrees that the whole screen would show at this zoom. Levels of detail go by it.
    double currentDegAreaOverScreenArea() const { return degArea_; }

    /// Holds all that can be seen, with a margin; track up, at any track.
    GeoBox getVisibleBounds() const;
    /// Whether a picture between these corners leaves none of that bare.
    bool doesCoverScreen(ChartPosition northWest, ChartPosition southEast) const;

    /// Where a point of the projection is seen. Track up, the middle is three quarters down the panel.
    irr::core::vector2df turn(irr::core::vector2df point) const;
    irr::core::vector2df turnBack(irr::core::vector2df seen) const;
    irr::core::vector2df getSeenPoint(ChartPosition where) const { return turn(projection_.project(where)); }

    /// The offset that moves the picture by so many pixels.
    PanOffset toPanOffset(double right, double down) const;

private:
    GeoBox getTurnBounds(int margin) const;

    irr::core::dimension2di screen_;
    int margin_;
    int turnMargin_;
    irr::core::recti panel_;

    double track_ = 0;
    double cosine_ = 1;
    double sine_ = 0;

    double widthDeg_ = 1;
    double heightDeg_ = 1;
    double metresPerPixel_ = 1;
    double viewArea_ = 0;
    double degArea_ = 1;
    Projection projection_;
};
