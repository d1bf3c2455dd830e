/*
 * Derives an area's rectangle, parent and level from its index alone, so getArea() can make areas
 * on demand and keep them in areas_. updateAreaTree() samples an element's outline, descends to
 * the leaves that the samples hit and enters the element there. If the element has an inside, the
 * leaves between get it too: those already made at once, the others from insides_ when getArea()
 * makes them. Removal therefore has to clear both stores.
 */
#include "charts/areas/AreaTree.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <optional>

#include "charts/IChartElement.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "charts/elements/GroundGeometryElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"

namespace {

/// How the areas of one level are divided.
struct Split {
    int columns;
    int rows;
    int areasPerChild;  // the child and all below it
};
// Each areasPerChild is 1 plus the areas below such a child: 1 + 2 * 1 = 3, 1 + 4 * 3 = 13, and so
// on up to 1 + 9 * 1918 = 17263. The root makes it 1 + 25 * 17263 = 431576, which is areaCount.
// The columns multiply to 720 and the rows to 360, so a changed split affects all of these.
constexpr std::array<Split, 7> splits{
    {{5, 5, 17263}, {3, 3, 1918}, {3, 3, 213}, {2, 2, 53}, {2, 2, 13}, {2, 2, 3}, {2, 1, 1}}};

struct Shape {
    ChartPosition northWest{0, 90};
    ChartPosition southEast{360, -90};
    int parent = IArea::noParent;
    std::size_t level = 0;

    bool isLeaf() const { return level == splits.size(); }
};

constexpr int leafColumns = 720, leafRows = 360;

bool isAreaIndex(int index) { return index >= 0 && index < AreaTree::areaCount; }

// Descends from the root towards the index, narrowing the rectangle at each level. The index must
// lie in the tree, or the loop would run past the last split.
Shape calculateShape(int index) {
    Shape shape;
    for (int current = IArea::rootIndex; current != index;) {
        const Split& split = splits[shape.level];
        // For index 17264 this is 17263 / 17263 = 1, thus column 0, row 1: longitudes 0 to 72,
        // latitudes 54 to 18. current then becomes 17264 and the loop ends.
        const int child = (index - current - 1) / split.areasPerChild;
        const auto getCorner = [&](int column, int row) -> ChartPosition {
            const auto [west, north] = shape.northWest;
            const auto [east, south] = shape.southEast;
            return {west + column * (east - west) / split.columns,
                    north + row * (south - north) / split.rows};
        };
        const int column = child / split.rows, row = child % split.rows;
        // Both corners are worked out before shape is overwritten, since getCorner() reads it.
        shape = {getCorner(column, row), getCorner(column + 1, row + 1), current, shape.level + 1};
        current += 1 + child * split.areasPerChild;
    }
    return shape;
}

/// Columns count from longitude 0, rows from the north pole.
int getLeafIndex(int column, int row) {
    // The reverse of calculateShape() for leaves. Column 0, row 1 takes the first child five
    // times, reaching index 5, then the second child at 5 + 1 + 3 = 9, then its first leaf, 10.
    int index = IArea::rootIndex, width = leafColumns, height = leafRows;
    for (const Split& split : splits) {
        width /= split.columns;
        height /= split.rows;
        index += 1 + (column / width * split.rows + row / height) * split.areasPerChild;
        column %= width;
        row %= height;
    }
    return index;
}

ChartPosition getMiddle(const IArea& area) {
    const ChartPosition northWest = area.getNWEdge(), southEast = area.getSEEdge();
    return {(northWest.longitude + southEast.longitude) / 2, (northWest.latitude + southEast.latitude) / 2};
}

// Turns corners back into half-degree steps: longitude 10.5 and latitude 47 give column 21, row
// 86. Rounding absorbs small errors from the divisions that made the corners.
std::map<int, std::vector<int>> listColumnsByRow(const std::vector<int>& leaves) {
    std::map<int, std::vector<int>> rows;
    for (const int leaf : leaves) {
        const ChartPosition corner = calculateShape(leaf).northWest;
        rows[static_cast<int>(std::lround((90 - corner.latitude) * 2))].push_back(
            static_cast<int>(std::lround(corner.longitude * 2)));
    }
    for (auto& [row, columns] : rows) std::ranges::sort(columns);
    return rows;
}

/// Ascending, those between others of the same row. The widest gap of a row, which may lie across longitude
/// 0, is outside.
std::vector<int> findLeavesBetween(const std::vector<int>& leaves) {
    std::vector<int> between;
    for (const auto& [row, columns] : listColumnsByRow(leaves)) {
        // The distance to the next column in the row; the last one wraps to the first. Columns 2
        // and 718 have widths 716 and 4, so the gap after 2 is outside, and 719, 0 and 1 lie
        // between. A single column has only the outside gap.
        const auto getWidth = [&columns](std::size_t i) {
            return i + 1 < columns.size() ? columns[i + 1] - columns[i]
                                          : columns.front() + leafColumns - columns[i];
        };
        std::size_t outside = 0;
        for (std::size_t i = 0; i < columns.size(); ++i)
            if (getWidth(i) > getWidth(outside)) outside = i;
        for (std::size_t i = 0; i < columns.size(); ++i)
            for (int step = 1; i != outside && step < getWidth(i); ++step)
                between.push_back(getLeafIndex((columns[i] + step) % leafColumns, row));
    }
    // getArea() searches these lists by bisection, so they have to be sorted.
    std::ranges::sort(between);
    return between;
}

std::unique_ptr<IArea> makeArea(int index) {
    const Shape shape = calculateShape(index);
    if (shape.isLeaf()) return std::make_unique<AreaLeaf>(shape.northWest, shape.southEast, shape.parent);
    auto node = std::make_unique<AreaNode>(shape.northWest, shape.southEast, shape.parent);
    const Split& split = splits[shape.level];
    // Only the indices are noted here; the children are made when getArea() is asked for them.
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
    // Of a longer line only the end points count, so leaves along it are not found.
    if (lengthM > maxLengthM) return;
    // The ends are in the list already, so a line of 25 km adds points at 10 and 20 km, and one of
    // up to 10 km adds none.
    for (double distanceM = stepM; distanceM < lengthM; distanceM += stepM)
        points.push_back(normalizePoint(Vector3df642ChartPosition(from, line * (distanceM / lengthM))));
}

std::vector<ChartPosition> samplePoints(const IChartElement& element) {
    const int count = element.getAreaDefiningPointCount();
    std::vector<ChartPosition> points;
    for (int i = 0; i < count; ++i) points.push_back(normalizePoint(element.getAreaDefiningPoint(i)));
    // Three or more points form a closed outline, whose last point joins the first. Two points
    // make one line, and one or none make no line.
    const int lineCount = count >= 3 ? count : count - 1;
    // points grows during this loop. Samples go behind the first count entries, so the indices
    // still name the defining points, and both ends are passed by value, so a reallocation can't
    // invalidate them.
    for (int i = 0; i < lineCount; ++i) appendSamples(points[i], points[(i + 1) % count], points);
    return points;
}

}  // namespace

/// Of the ground's areas only lakes are large. A coast around a continent is but a line.
bool AreaTree::hasInside(const ElementInfo& info) {
    using Feature = GroundGeometryElement;
    if (getElementType(info) == IChartElement::AIRSPACE) return true;
    return getElementType(info) == Feature::type && !(info[2] & Feature::lineBit) &&
           (info[2] & Feature::kindMask) == Feature::LAKE;
}

bool AreaTree::isLeafIndex(int index) { return isAreaIndex(index) && calculateShape(index).isLeaf(); }

IArea* AreaTree::getArea(int index) {
    if (!isAreaIndex(index)) return nullptr;
    // The lookup creates an empty slot, which is filled below before anything else uses the map.
    // Other methods rely on this and dereference every entry unchecked.
    std::unique_ptr<IArea>& area = areas_[index];
    if (area) return area.get();
    area = makeArea(index);
    // A new leaf collects the elements that addInside() could not enter while the leaf did not
    // exist.
    if (area->isLeaf())
        for (const Inside& inside : insides_)
            if (std::ranges::binary_search(inside.leaves, index))
                static_cast<AreaLeaf&>(*area).addElement(inside.id, inside.info);
    return area.get();
}

std::vector<int> AreaTree::findLeavesOf(const IChartElement& element) {
    std::vector<int> leaves;
    findLeavesBelow(IArea::rootIndex, samplePoints(element), leaves);
    return leaves;
}

// Each level passes on only the points inside its area, so branches without points end early.
// Children are visited by ascending index, so the leaves come out ascending and without repeats,
// even when a point on an edge counts for both neighbours.
void AreaTree::findLeavesBelow(int index, const std::vector<ChartPosition>& points,
                               std::vector<int>& leaves) {
    // Looking at an area makes it, so even a mere search lets areas_ grow. The reference survives
    // that, as the map holds only pointers to the areas.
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
    // No earlier entry of the id is looked for. An element that is in the tree already has to be
    // deleted first, or its leaves list it twice.
    const std::vector<int> leaves = findLeavesOf(element);
    for (const int leaf : leaves) addToLeaf(leaf, id, info);
    if (hasInside(info)) addInside(leaves, id, info);
}

void AreaTree::addToLeaf(int index, int id, const ElementInfo& info) {
    static_cast<AreaLeaf*>(getArea(index))->addElement(id, info);
}

void AreaTree::addInside(const std::vector<int>& outlineLeaves, int id, const ElementInfo& info) {
    std::vector<int> leaves = findLeavesBetween(outlineLeaves);
    // Uses find() instead of getArea(), which would make every one of these leaves.
    for (const int leaf : leaves)
        if (const auto made = areas_.find(leaf); made != areas_.end())
            static_cast<AreaLeaf&>(*made->second).addElement(id, info);
    if (!leaves.empty()) insides_.push_back({id, info, std::move(leaves)});
}

void AreaTree::deleteElementFromAreaTree(int id) {
    // Without this, a leaf made later would bring the deleted id back.
    std::erase_if(insides_, [id](const Inside& inside) { return inside.id == id; });
    for (const auto& [index, area] : areas_)
        if (area->isLeaf()) static_cast<AreaLeaf&>(*area).removeElement(id);
}

// Ranks ids by the distance to the middle of the nearest made leaf that lists them, without
// loading any element. The result is ascending by id, not by distance, and may hold more than
// count ids.
std::vector<int> AreaTree::findNearest(std::vector<int> ids, ChartPosition from, std::size_t count) const {
    constexpr double leafReachMetres = 40'000;  // from its middle
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    if (ids.size() <= count) return ids;

    // An id that no made leaf lists stays at infinity. It is returned only when fewer than count
    // ids have a distance, because the cut-off is then infinite too.
    std::vector<double> metres(ids.size(), std::numeric_limits<double>::infinity());
    for (const auto& [index, area] : areas_) {
        if (!area->isLeaf()) continue;
        std::optional<double> distance;
        for (const int id : static_cast<const AreaLeaf&>(*area).getElements()) {
            const auto place = std::ranges::lower_bound(ids, id);
            if (place == ids.end() || *place != id) continue;
            // Measured once per leaf, and only if the leaf lists a wanted id.
            if (!distance) distance = calcDistance2(from, getMiddle(*area));
            double& least = metres[place - ids.begin()];
            least = std::min(least, *distance);
        }
    }
    // Works on a copy, because nth_element reorders its input while metres has to stay parallel to
    // ids.
    std::vector<double> ordered = metres;
    std::ranges::nth_element(ordered, ordered.begin() + static_cast<std::ptrdiff_t>(count) - 1);
    // An element may lie 40 km from its leaf's middle, so both the last one counted and a rival
    // can be misjudged by that much. If the last one measures 100 km, everything up to 180 km
    // stays in.
    const double farthest = ordered[count - 1] + 2 * leafReachMetres;
    std::vector<int> nearest;
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (metres[i] <= farthest) nearest.push_back(ids[i]);
    return nearest;
}
