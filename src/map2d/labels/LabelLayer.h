#pragma once

#include <deque>

#include "map2d/MapScene.h"
#include "map2d/labels/ConcurrentRectangleGradientDescent.h"
#include "map2d/labels/RGDContent.h"

class FlexibleFont;

/// The label boxes that renderers have queued. They are drawn anew in each frame, so they stay upright and
/// sharp however the chart under them is turned or stretched.
class LabelLayer {
public:
    /// Above this MapView::currentDegAreaOverScreenArea() there are only texts that always show.
    static constexpr double farthestTexts = 6;

    explicit LabelLayer(const MapScene& scene);

    /// For a new picture, which begins with the view as it is.
    void clear();
    /// Whether new boxes are taken. Not while a chart is drawn again whose boxes are there already.
    void setAccepting(bool accepting) { accepting_ = accepting; }

    void addRGDText(const std::wstring& text, const LabelPlace& place, const LabelLook& look);
    void addRGDCallback(IRGDCallback& callback, long long elementId, const LabelPlace& place,
                        irr::core::dimension2du size);

    /// Once a frame, when all boxes are there: starts the solver or takes its result, and draws.
    void render();
    bool isSolved() const { return !startPending_ && !solving_; }

    /// In pixels of the window.
    irr::core::recti calcFinalRGDContentRect(const RGDContent& box) const;
    const std::deque<RGDContent>& getBoxes() const { return boxes_; }

private:
    RGDContent::Frame getViewFrame() const;
    RGDContent& add(const LabelPlace& place, irr::core::dimension2du size);
    void dropRectangles();
    void solve();
    void drawText(const RGDContent::Text& text, const irr::core::recti& area, FlexibleFont& font) const;

    const MapScene& scene_;
    irr::video::ITexture* const background_;
    std::deque<RGDContent> boxes_;  // later ones lie on top
    ConcurrentRectangleGradientDescent solver_;
    bool accepting_ = true;
    bool startPending_ = true;
    bool solving_ = false;
    RGDContent::Frame frame_;  // of the solver's rectangles, wherever the view has moved since
};
