#include "charts/areas/AreaTree.h"

#include <algorithm>
#include <array>

#include "charts/IChartElement.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

namespace {

/// How the areas of one level are divided.
struct Split {
    int columns;
    int rows;
    int areasPerChild;  // the child and all below it
};
constexpr std::array<Split, 7> splits{
    {{5, 5, 17263}, {3, 3, 1918}, {3, 3, 213}, {2, 2, 53}, {2, 2, 13}, {2, 2, 3}, {2, 1, 1}}};

struct Shape {
    ChartPosition northWest{0, 90};
    ChartPosition southEast{360, -90};
    int parent = IArea::noParent;
    std::size_t level = 0;

    bool isLeaf() const { return level == splits.size(); }
};

bool isAreaIndex(int index) { return index >= 0 && index < AreaTree::areaCount; }

Shape calculateShape(int index) {
    Shape shape;
    for (int current = IArea::rootIndex; current != index;) {
        const Split& split = splits[shape.level];
        const int child = (index - current - 1) / split.areasPerChild;
        const auto getCorner = [&](int column, int row) -> ChartPosition {
            const auto [west, north] = shape.northWest;
            const auto [east, south] = shape.southEast;
            return {west + column * (east - west) / split.columns,
                    north + row * (south - north) / split.rows};
        };
        const int column = child / split.rows, row = child % split.rows;
        shape = {getCorner(column, row), getCorner(column + 1, row + 1), current, shape.level + 1};
        current += 1 + child * split.areasPerChild;
    }
    return shape;
}

std::unique_ptr<IArea> makeArea(int index) {
    const Shape shape = calculateShape(index);
    if (shape.isLeaf()) return std::make_unique<AreaLeaf>(shape.northWest, shape.southEast, shape.parent);
    auto node = std::make_unique<AreaNode>(shape.northWest, shape.southEast, shape.parent);
    const Split& split = splits[shape.level];
    for (int child = 0; child < split.columns * split.rows; ++child)
        node->addChild(index + 1 + child * split.areasPerChild);
    return node;
}

ChartPosition normalizePoint(ChartPosition position) {
    return {Angle0to360(position.longitude), Latitudinize(position.latitude)};
}

/// Points between two others, close enough to each other to hit the leaves that the line crosses.
void appendSamples(ChartPosition from, ChartPosition to, std::vector<ChartPosition>& points) {
    constexpr double stepM = 10'000;
    constexpr double maxLengthM = 5'000'000;
    const irr::core::vector3d<double> line = ChartPosition2Vector3df64(from, to);
    const double lengthM = line.getLength();
    if (lengthM > maxLengthM) return;
    for (double distanceM = stepM; distanceM < lengthM; distanceM += stepM)
        points.push_back(normalizePoint(Vector3df642ChartPosition(from, line * (distanceM / lengthM))));
}

std::vector<ChartPosition> samplePoints(const IChartElement& element) {
    const int count = element.getAreaDefiningPointCount();
    std::vector<ChartPosition> points;
    for (int i = 0; i < count; ++i) points.push_back(normalizePoint(element.getAreaDefiningPoint(i)));
    const int lineCount = count >= 3 ? count : count - 1;
    for (int i = 0; i < lineCount; ++i) appendSamples(points[i], points[(i + 1) % count], points);
    return points;
}

}  // namespace

bool AreaTree::isLeafIndex(int index) { return isAreaIndex(index) && calculateShape(index).isLeaf(); }

IArea* AreaTree::getArea(int index) {
    if (!isAreaIndex(index)) return nullptr;
    std::unique_ptr<IArea>& area = areas_[index];
    if (!area) area = makeArea(index);
    return area.get();
}

std::vector<int> AreaTree::findLeavesOf(const IChartElement& element) {
    std::vector<int> leaves;
    findLeavesBelow(IArea::rootIndex, samplePoints(element), leaves);
    return leaves;
}

void AreaTree::findLeavesBelow(int index, const std::vector<ChartPosition>& points,
                               std::vector<int>& leaves) {
    const IArea& area = *getArea(index);
    std::vector<ChartPosition> inside;
    std::ranges::copy_if(points, std::back_inserter(inside),
                         [&area](ChartPosition point) { return area.isInside(point); });
    if (inside.empty()) return;
    if (area.isLeaf()) return leaves.push_back(index);
    for (const int child : static_cast<const AreaNode&>(area).getChildren())
        findLeavesBelow(child, inside, leaves);
}

void AreaTree::updateAreaTree(const IChartElement& element, int id) {
    ElementInfo info{};
    element.writeStaticData(info);
    for (const int leaf : findLeavesOf(element)) addToLeaf(leaf, id, info);
}

void AreaTree::addToLeaf(int index, int id, const ElementInfo& info) {
    static_cast<AreaLeaf*>(getArea(index))->addElement(id, info);
}

void AreaTree::deleteElementFromAreaTree(int id) {
    for (const auto& [index, area] : areas_)
        if (area->isLeaf()) static_cast<AreaLeaf&>(*area).removeElement(id);
}
