#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "charts/chartElementId.h"
#include "graphics/drawing/Drawer2D.h"
#include "panels/PanelText.h"
#include "sideview/LabelPlaces.h"
#include "sideview/ProfileFrame.h"

/// Draws a height profile with all that lies on it. Steady drawing allocates nothing.
class ProfilePainter {
public:
    explicit ProfilePainter(Context& context);

    /// Needs the whole window as viewport. Where labels crowd, that of the `foremost` handle, if any, stays.
    void draw(const PointCall& call, const ProfileFrame& frame, const PointCall::AltitudeMarker* foremost);

    /// The chart's ids may mean something else now.
    void forgetTargetNames() { targetNames_.clear(); }

    /// Side of an altitude handle, in pixels.
    int getMarkerSize() const { return markerSize_; }

private:
    struct TargetName {
        int elementId = noChartElement;
        std::wstring text;  // empty when the chart hasn't got the element
    };

    void drawAirspaces(const PointCall& call);
    void drawTargets(const PointCall& call);
    void drawTerrain(const PointCall& call);
    /// Its figures give way to the aircraft.
    void drawScale(const irr::core::recti& aircraft);
    void drawRoute(const PointCall& call);
    void drawRoutePart(bool isEntry);
    /// Returns its place in the frame, empty without one.
    irr::core::recti drawAircraft(const PointCall& call);
    void drawInterestingPoint(const PointCall& call);
    void drawHandles(const PointCall& call, const PointCall::AltitudeMarker* foremost);
    void drawHandleLabel(const PointCall& call, const PointCall::AltitudeMarker& marker, bool inAnyCase);

    const std::wstring& getTargetName(std::size_t index, int elementId);
    const wchar_t* formatNumber(double value);
    const wchar_t* formatAltitude(double metres);
    /// At the first of these places of the frame that is free, moved into the area. When none is, the first
    /// one serves a label that is drawn in any case.
    void drawLabel(const wchar_t* text, irr::core::dimension2di size,
                   std::initializer_list<irr::core::position2di> upperLefts, bool inAnyCase = false);
    void drawColumn(int x, int top, irr::video::SColor color) const;
    int ofScreenWidth(double part) const;

    Context& context_;
    Drawer2D& drawer_;
    irr::video::IVideoDriver& driver_;
    PanelText text_;
    const int markerSize_;

    // The driver's
    irr::video::ITexture* const aircraftTexture_;
    irr::video::ITexture* const tickTexture_;
    irr::video::ITexture* const entryTexture_;
    irr::video::ITexture* const courseTexture_;
    irr::video::ITexture* const dragTexture_;
    irr::video::ITexture* const pointerTexture_;

    ProfileFrame frame_;                   // of the drawing at hand
    std::vector<TargetName> targetNames_;  // in the order of the profile's targets

    // Kept for their storage
    LabelPlaces labelPlaces_;
    Drawer2D::Points linePoints_;
    std::wstring label_;
};
