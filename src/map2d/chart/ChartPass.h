#pragma once

#include <array>
#include <map>
#include <unordered_set>
#include <vector>

#include "charts/elements/ObstructionElement.h"
#include "map2d/MapScene.h"

class AreaLeaf;

/// Draws the chart's elements within a box in the order of their priorities, and their texts over them. It
/// can stop after any element and go on in a later frame.
class ChartPass {
public:
    explicit ChartPass(const MapScene& scene) : scene_(scene) {}

    /// Before the passes that make one picture together, and after them.
    void beginPicture();
    void endPicture() { tallObstacles_.swap(comingTallObstacles_); }
    /// Of the aircraft, for which the picture is drawn; 0 when it is unknown.
    double getAltitude() const { return altitude_; }
    /// See Map2D::getChartAltitude().
    double getKnownAltitude() const { return knownAltitude_; }
    /// For a picture that looks the same from there, or is about to be begun anew.
    void setAltitude(double metres);

    /// Begins a pass and forgets what was left of the last.
    void prepareRender(const GeoBox& bounds, bool grid);
    /// True when all is drawn; false when the time was over first. Always gets a step further.
    bool continueRender(double budgetSecs);
    void finishRender();

    /// See Map2D.
    bool handleOneTimeRenderLock(int id, bool alreadyLocked);

    /// From 200 ft above the ground on, in the last picture that was finished.
    const std::vector<ObstructionElement>& getTallObstacles() const { return tallObstacles_; }

    /// Of the elements that were loaded for this picture.
    int getElementCount() const;
    int getElementCount(IChartElement::Type type) const { return counts_[type]; }

private:
    enum class Phase { Queue, Draw, Texts, Done };
    using Buckets = std::map<int, std::vector<int>>;  // ids by priority

    void begin(Phase phase);
    void pushMapElementsToRenderQueue();
    bool queueNextOf(const AreaLeaf& leaf);
    void drawChartElement();
    void noteTallObstacle(const ObstructionElement& obstacle, int id);
    void drawNextText();
    bool isPotentiallyRenderable(int id, const ElementInfo& info) const;

    template <class Tell>
    void tellRenderers(Tell tell) const;

    const MapScene& scene_;
    double altitude_ = 0, knownAltitude_ = 0;
    GeoBox bounds_;
    bool grid_ = false;
    Phase phase_ = Phase::Done;

    std::vector<int> areas_;  // still to be queued; the last is next
    Buckets buckets_;
    Buckets::const_iterator bucket_;
    std::size_t next_ = 0;  // within the leaf or the bucket

    std::vector<ObstructionElement> tallObstacles_, comingTallObstacles_;
    std::unordered_set<int> locked_;
    std::array<int, IChartElement::typeCount> counts_{};
};
