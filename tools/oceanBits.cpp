// Makes the table of the terrain tiles that are all sea. The build doesn't run it; the table was made by
//     npm pack world-atlas@2.0.2 && tar xf world-atlas-2.0.2.tgz
//     oceanBits package/land-10m.json src/terrain/tiles/ocean.bits

#include <algorithm>
#include <cmath>
#include <iostream>
#include <map>
#include <set>
#include <stdexcept>

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/json/JSONParser.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/TileCache.h"

namespace {

using Line = std::vector<ChartPosition>;

// TopoJSON. What isn't as expected throws.

template <class Value>
const Value& as(const IRPCValue* value) {
    if (const auto* const found = dynamic_cast<const Value*>(value)) return *found;
    throw std::runtime_error("That is no TopoJSON file of land");
}

const IRPCValue* getMember(const IRPCValue* object, std::string_view name) {
    return as<ObjectValue>(object).find(name);
}

std::vector<const IRPCValue*> getElements(const IRPCValue* array) {
    std::vector<const IRPCValue*> elements(as<ArrayValue>(array).size());
    for (std::size_t i = 0; i < elements.size(); ++i) elements[i] = as<ArrayValue>(array)[i];
    return elements;
}

double getNumber(const IRPCValue* array, std::size_t index) {
    const IRPCValue* const number = getElements(array).at(index);
    return number->getType() == IRPCValue::Integer ? static_cast<double>(as<IntegerValue>(number).value)
                                                   : as<DoubleValue>(number).value;
}

/// The pieces of coast, which are stored as steps on a grid.
std::vector<Line> readArcs(const IRPCValue* topology) {
    const IRPCValue* const scale = getMember(getMember(topology, "transform"), "scale");
    const IRPCValue* const origin = getMember(getMember(topology, "transform"), "translate");
    std::vector<Line> arcs;
    for (const IRPCValue* steps : getElements(getMember(topology, "arcs"))) {
        Line& arc = arcs.emplace_back();
        double x = 0, y = 0;
        for (const IRPCValue* step : getElements(steps)) {
            x += getNumber(step, 0);
            y += getNumber(step, 1);
            arc.push_back({getNumber(origin, 0) + x * getNumber(scale, 0),
                           getNumber(origin, 1) + y * getNumber(scale, 1)});
        }
    }
    return arcs;
}

/// Longitudes run on past ±180°, without a jump.
Line joinArcs(const IRPCValue* indices, const std::vector<Line>& arcs) {
    Line ring;
    for (const IRPCValue* element : getElements(indices)) {
        const long long index = as<IntegerValue>(element).value;
        Line arc = arcs.at(index < 0 ? ~index : index);
        if (index < 0) std::ranges::reverse(arc);
        for (ChartPosition point : arc) {
            if (!ring.empty())
                point.longitude += 360 * std::round((ring.back().longitude - point.longitude) / 360);
            ring.push_back(point);
        }
    }
    return ring;
}

/// The outlines of all land and of the holes in it.
std::vector<Line> readCoasts(const IRPCValue* topology) {
    const std::vector<Line> arcs = readArcs(topology);
    const IRPCValue* const land = getMember(getMember(topology, "objects"), "land");
    std::vector<Line> coasts;
    for (const IRPCValue* geometry : getElements(getMember(land, "geometries")))
        for (const IRPCValue* polygon : getElements(getMember(geometry, "arcs")))
            for (const IRPCValue* ring : getElements(polygon)) coasts.push_back(joinArcs(ring, arcs));
    return coasts;
}

// Squares of one degree, by their west (0 to 359) and south edges

using Square = std::pair<int, int>;
using Squares = std::set<Square>;

Square getSquare(double longitude, double latitude) {
    return {(static_cast<int>(std::floor(longitude)) % 360 + 360) % 360,
            static_cast<int>(std::floor(latitude))};
}

/// The data have a fictitious island at 0°, 0°.
bool isOnNullIsland(const ChartPosition& point) { return std::hypot(point.longitude, point.latitude) < 0.5; }

void addSquaresAlong(const Line& coast, Squares& squares) {
    constexpr double stepDeg = 0.02;
    for (std::size_t i = 1; i < coast.size(); ++i) {
        const ChartPosition& from = coast[i - 1];
        const double east = coast[i].longitude - from.longitude, north = coast[i].latitude - from.latitude;
        const int steps = 1 + static_cast<int>(std::max(std::abs(east), std::abs(north)) / stepDeg);
        for (int step = 0; step < steps; ++step)
            squares.insert(
                getSquare(from.longitude + east * step / steps, from.latitude + north * step / steps));
    }
}

/// Adds the squares whose centre the coast encloses, or removes those that are there: a hole undoes its land.
void toggleSquaresInside(const Line& coast, Squares& squares) {
    std::map<double, std::vector<double>> crossings;  // longitudes, by the latitude of a row of centres
    for (std::size_t i = 1; i < coast.size(); ++i) {
        const auto [south, north] = std::ranges::minmax(coast[i - 1], coast[i], {}, &ChartPosition::latitude);
        for (double row = std::ceil(south.latitude - 0.5) + 0.5; row < north.latitude; ++row)
            crossings[row].push_back(std::lerp(south.longitude, north.longitude,
                                               (row - south.latitude) / (north.latitude - south.latitude)));
    }
    for (auto& [row, longitudes] : crossings) {
        std::ranges::sort(longitudes);
        for (std::size_t i = 1; i < longitudes.size(); i += 2)
            for (double centre = std::ceil(longitudes[i - 1] - 0.5) + 0.5; centre < longitudes[i]; ++centre)
                if (const Square square = getSquare(centre, row); !squares.erase(square))
                    squares.insert(square);
    }
}

Squares findLand(const std::vector<Line>& coasts) {
    Squares land, coastal;
    for (const Line& coast : coasts) {
        if (std::ranges::all_of(coast, isOnNullIsland)) continue;
        addSquaresAlong(coast, coastal);
        toggleSquaresInside(coast, land);
    }
    land.merge(coastal);
    constexpr int southernLimitDeg = -60;  // of the terrain data
    std::erase_if(land, [](const Square& square) { return square.second < southernLimitDeg; });
    return land;
}

// The table

/// Clears the bits of the node and its descendants where they have land, and tells whether it has.
bool clearLandBits(MMTerrainNode& node, const Squares& land, std::string& table) {
    const ChartPosition corner = node.getNWEdge();
    bool hasLand =
        node.isLeaf() && land.contains({std::lround(corner.longitude), std::lround(corner.latitude) - 1});
    for (int i = 0; i < node.getChildrenCount(); ++i) hasLand |= clearLandBits(node.getChild(i), land, table);
    if (hasLand) table[node.getId() / 8] &= static_cast<char>(~(1 << node.getId() % 8));
    return hasLand;
}

std::string makeTable(const Squares& land) {
    TileCache unused("", 1);
    MMTerrainNode root(unused);
    std::string table(root.countChildren() / 8 + 1, '\xff');
    clearLandBits(root, land, table);
    return table;
}

}  // namespace

int main(int count, char** arguments) try {
    if (count != 3) throw std::runtime_error("Makes the table of the sea: oceanBits <land-10m.json> <table>");
    constexpr std::size_t largestFile = 100'000'000;
    const std::optional<std::string> text = readFile(arguments[1], largestFile);
    if (!text) throw std::runtime_error(std::string("Can't read ") + arguments[1]);
    JSONParser parser;
    parser.parse(*text);
    if (!replaceFile(arguments[2], makeTable(findLand(readCoasts(parser.getResult())))))
        throw std::runtime_error(std::string("Can't write ") + arguments[2]);
    return 0;
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
