#include "map2d/chart/ChartPass.h"

#include <algorithm>
#include <numeric>

#include "charts/IChartElementRenderer.h"
#include "map2d/chart/areaWalk.h"
#include "map2d/labels/LabelLayer.h"
#include "map2d/mapSecs.h"
#include "shell/Context.h"

constexpr double graceSecs = 0.001;

template <class Tell>
void ChartPass::tellRenderers(Tell tell) const {
    for (int type = 0; type < IChartElement::typeCount; ++type)
        if (IChartElementRenderer* renderer = scene_.context.getChartElementRenderer(type)) tell(*renderer);
}

void ChartPass::setAltitude(double metres) {
    altitude_ = metres;
    if (metres != 0) knownAltitude_ = metres;
}

void ChartPass::beginPicture() {
    locked_.clear();
    comingTallObstacles_.clear();
    counts_.fill(0);
    setAltitude(scene_.getAltitude());
    tellRenderers([](IChartElementRenderer& renderer) { renderer.OnPreRTTRender2D(); });
}

void ChartPass::prepareRender(const GeoBox& bounds, bool grid) {
    tellRenderers([](IChartElementRenderer& renderer) { renderer.OnPreRender2D(); });
    bounds_ = bounds;
    grid_ = grid;
    buckets_.clear();
    areas_.clear();
    if (scene_.context.chart && scene_.options.chartElements &&
        scene_.view.currentDegAreaOverScreenArea() <= scene_.setup.elementAreaThreshold)
        areas_ = findAreas(*scene_.context.chart, bounds, 0.5);
    std::ranges::reverse(areas_);
    begin(Phase::Queue);
}

/// Passes over phases with nothing to do.
void ChartPass::begin(Phase phase) {
    const bool withTexts = scene_.options.descriptions &&
                           scene_.view.currentDegAreaOverScreenArea() <= LabelLayer::farthestTexts;
    if (phase == Phase::Queue && areas_.empty()) phase = Phase::Draw;
    if ((phase == Phase::Draw && buckets_.empty()) || (phase == Phase::Texts && !withTexts))
        phase = Phase::Done;
    phase_ = phase;
    bucket_ = buckets_.begin();
    next_ = 0;
}

bool ChartPass::continueRender(double budgetSecs) {
    const double startSecs = mapSecs();
    while (phase_ != Phase::Done) {
        if (phase_ == Phase::Queue)
            pushMapElementsToRenderQueue();
        else if (phase_ == Phase::Draw)
            drawChartElement();
        else
            drawNextText();
        if (mapSecs() - startSecs > budgetSecs + graceSecs) break;
    }
    return phase_ == Phase::Done;
}

void ChartPass::finishRender() {
    tellRenderers([](IChartElementRenderer& renderer) { renderer.OnPostRender2D(); });
}

/// Opens one area, or loads one element. Areas are asked for anew each time: the chart may have changed.
void ChartPass::pushMapElementsToRenderQueue() {
    IChart* const chart = scene_.context.chart;
    const IArea* const area = chart ? chart->getArea(areas_.back()) : nullptr;
    const bool inView = area && bounds_.overlaps(getBox(*area));
    if (inView && area->isLeaf() && queueNextOf(static_cast<const AreaLeaf&>(*area))) return;

    areas_.pop_back();
    next_ = 0;
    if (inView && !area->isLeaf())
        areas_.insert(areas_.end(), getChildren(*area).rbegin(), getChildren(*area).rend());
    if (areas_.empty()) begin(Phase::Draw);
}

/// False when the leaf has no more that could be shown.
bool ChartPass::queueNextOf(const AreaLeaf& leaf) {
    const std::vector<int>& ids = leaf.getElements();
    while (next_ < ids.size() && !isPotentiallyRenderable(ids[next_], leaf.getElementInfos()[next_])) ++next_;
    if (next_ >= ids.size()) return false;

    const int id = ids[next_++];
    const MapScene::Drawable drawable = scene_.load(id);
    if (drawable.element) ++counts_[drawable.element->getType()];
    if (drawable) buckets_[drawable.renderer->getPriority(*drawable.element)].push_back(id);
    return true;
}

bool ChartPass::isPotentiallyRenderable(int id, const ElementInfo& info) const {
    IChartElementRenderer* const renderer = scene_.context.getChartElementRenderer(getElementType(info));
    return !renderer || renderer->isPotentiallyRenderable(id, scene_.map, info);
}

void ChartPass::drawChartElement() {
    const auto& [priority, ids] = *bucket_;
    const int id = ids[next_++];
    if (const MapScene::Drawable drawable = scene_.load(id)) {
        if (drawable.element->getType() == IChartElement::OBSTRUCTION)
            noteTallObstacle(static_cast<const ObstructionElement&>(*drawable.element), id);
        drawable.renderer->render2D(*drawable.element, scene_.map, id, grid_, false);
    }
    if (next_ < ids.size()) return;

    tellRenderers([&](IChartElementRenderer& renderer) { renderer.OnPostPriority2D(scene_.map, priority); });
    next_ = 0;
    if (++bucket_ == buckets_.end()) begin(Phase::Texts);
}

void ChartPass::noteTallObstacle(const ObstructionElement& obstacle, int id) {
    constexpr int leastHeightFt = 200;
    if (obstacle.heightAglFt >= leastHeightFt && !handleOneTimeRenderLock(id, false))
        comingTallObstacles_.push_back(obstacle);
}

void ChartPass::drawNextText() {
    const int id = bucket_->second[next_++];
    if (const MapScene::Drawable drawable = scene_.load(id))
        drawable.renderer->render2DText(*drawable.element, scene_.map, id, grid_, false);
    if (next_ < bucket_->second.size()) return;
    next_ = 0;
    if (++bucket_ == buckets_.end()) begin(Phase::Done);
}

bool ChartPass::handleOneTimeRenderLock(int id, bool alreadyLocked) {
    return alreadyLocked || !locked_.insert(id).second;
}

int ChartPass::getElementCount() const { return std::accumulate(counts_.begin(), counts_.end(), 0); }
