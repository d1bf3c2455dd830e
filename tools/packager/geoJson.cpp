/*
 * Turns each GeoJSON feature into one or more chart elements for the sink. addFeature flattens the
 * geometry into shapes, reads the properties into keys, and gives every shape its own copy of
 * them. addElement then chooses: keys with a kind make ground geometry, otherwise the Type decides
 * between airway segments and single points. Features of Natural Earth first get their kind, width
 * and altitude from that data's own properties. A feature that fits none of this is reported by
 * its number, and reading goes on with the next.
 */
#include "packager/geoJson.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <vector>

#include "charts/elements/GroundGeometryElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/json/IRPCValue.h"
#include "foundation/text/json/JSONParser.h"
#include "foundation/text/strings.h"

namespace {

using Keys = IniFile::Section;
using Points = std::vector<ChartPosition>;
using Shape = std::vector<Points>;  // a line, or an area's outline and those of its islands

constexpr std::size_t smallestRing = 4;  // the last point is the first again

// Null when the object is null, isn't an object, or has the member with another type. As null goes
// in and comes out, lookups can be chained without tests.
template <class Value>
const Value* findMember(const IRPCValue* object, std::string_view name) {
    const auto* const members = dynamic_cast<const ObjectValue*>(object);
    return members ? dynamic_cast<const Value*>(members->find(name)) : nullptr;
}

// Whole numbers and fractions are different types in the parsed tree, and a coordinate may be
// either.
std::optional<double> toNumber(const IRPCValue* value) {
    if (const auto* const number = dynamic_cast<const DoubleValue*>(value)) return number->value;
    if (const auto* const number = dynamic_cast<const IntegerValue*>(value)) return number->value;
    return std::nullopt;
}

std::optional<ChartPosition> toPosition(const IRPCValue* value) {
    const auto* const pair = dynamic_cast<const ArrayValue*>(value);
    // Longitude comes first, as GeoJSON has it. A third number, the height, is ignored.
    return pair && pair->size() >= 2 ? makePosition(toNumber((*pair)[0]), toNumber((*pair)[1]))
                                     : std::nullopt;
}

/// The shapes of a geometry at any depth. False when a position is wrong.
bool collectShapes(const IRPCValue* value, bool isArea, std::vector<Shape>& shapes) {
    // A single point becomes a shape of one line with one point, which addElement later tells by
    // its size.
    if (const auto point = toPosition(value)) {
        shapes.push_back({{*point}});
        return true;
    }
    const auto* const list = dynamic_cast<const ArrayValue*>(value);
    if (!list || list->size() == 0) return false;
    if (toPosition((*list)[0])) {
        Points& line = shapes.emplace_back().emplace_back();
        for (std::size_t i = 0; i < list->size(); ++i)
            if (const auto point = toPosition((*list)[i])) line.push_back(*point);
        // Positions that can't be used were left out above, so a shorter line means that at least
        // one was wrong.
        return line.size() == list->size();
    }
    const auto* const first = dynamic_cast<const ArrayValue*>((*list)[0]);
    // Two levels above the positions, the lists of an area are rings that belong together. For a
    // MultiPolygon this holds one call deeper, so each of its polygons becomes a shape of its own;
    // the lines of a MultiLineString stay separate.
    const bool holdsRings = isArea && first && first->size() > 0 && toPosition((*first)[0]);
    std::vector<Shape> parts;
    for (std::size_t i = 0; i < list->size(); ++i)
        if (!collectShapes((*list)[i], isArea, parts)) return false;
    if (holdsRings) {
        Shape& area = shapes.emplace_back();
        // Each part came from a list of positions and so has exactly one ring.
        for (Shape& ring : parts) area.push_back(std::move(ring[0]));
    } else {
        std::ranges::move(parts, std::back_inserter(shapes));
    }
    return true;
}

// Sums the trapezoids between each edge and the equator. The square (0,0), (0,1), (1,1), (1,0),
// (0,0) gives 1 * 2 = 2, twice its area, and is positive as it runs clockwise. The ring must be
// closed.
bool runsClockwise(const Points& ring) {
    double doubleArea = 0;
    for (std::size_t i = 1; i < ring.size(); ++i)
        doubleArea += (ring[i].longitude - ring[i - 1].longitude) * (ring[i].latitude + ring[i - 1].latitude);
    return doubleArea > 0;
}

/// An outline that goes to each island from the west, around it, and back by the same way.
Points joinIslands(Shape area) {
    Points outline = std::move(area[0]);
    std::vector<Points> islands(std::move_iterator(area.begin() + 1), std::move_iterator(area.end()));
    // Must come before the loops below, which take a first point of every island for granted.
    std::erase_if(islands, [](const Points& island) { return island.size() < smallestRing; });
    for (Points& island : islands) {
        // Run against the outline, an island takes its area away from the sum instead of adding to
        // it.
        if (runsClockwise(island) == runsClockwise(outline)) std::ranges::reverse(island);
        // Left in, the repeated point would end up in the middle of the ring after the rotation.
        island.pop_back();  // it is the first again
        std::ranges::rotate(island, std::ranges::min_element(island, {}, &ChartPosition::longitude));
    }
    // From its westernmost point an island can only meet the shore, or one that has been joined before.
    std::ranges::sort(islands, {}, [](const Points& island) { return island[0].longitude; });
    for (Points& island : islands) {
        const ChartPosition landing = island[0];
        // Looks along the landing's latitude for the closest edge to its west. Any real crossing
        // beats the infinite start.
        ChartPosition start{-INFINITY, landing.latitude};
        std::size_t next = 0;
        for (std::size_t i = 1; i < outline.size(); ++i) {
            const ChartPosition &from = outline[i - 1], &to = outline[i];
            // An edge counts only when its ends lie on different sides, with a point right on the
            // latitude taken as below it. So a corner that the line passes through isn't missed,
            // and level edges, which would divide by zero, are left out.
            if ((from.latitude > landing.latitude) == (to.latitude > landing.latitude)) continue;
            const double longitude =
                std::lerp(from.longitude, to.longitude,
                          (landing.latitude - from.latitude) / (to.latitude - from.latitude));
            if (longitude > landing.longitude || longitude <= start.longitude) continue;
            start.longitude = longitude;
            next = i;
        }
        if (next == 0) continue;  // it doesn't lie in the area
        // With a shore from (0,0) to (0,10) and an island whose westernmost point is (4,5), the
        // outline runs (0,0), (0,5), (4,5), around the island, (4,5), (0,5), (0,10). The way there
        // and back encloses nothing.
        island.insert(island.begin(), start);
        island.insert(island.end(), {landing, start});
        outline.insert(outline.begin() + static_cast<std::ptrdiff_t>(next), island.begin(), island.end());
    }
    return outline;
}

/// Gives a feature of Natural Earth the keys of this program. Its areas may be countries too, and its borders
/// have many names.
void translateNaturalEarth(Keys& keys, bool isArea) {
    for (const char* name : {"featurecla", "name", "scalerank", "altitude"})
        if (auto key = keys.extract(convertStringToUpper(name))) {  // as most files have it since version 5
            key.key() = name;
            // Where the lower-case key exists too, it keeps its value.
            keys.insert(std::move(key));
        }
    const auto isCalled = [&kind = keys["featurecla"]](std::initializer_list<const char*> words) {
        return std::ranges::any_of(words, [&kind](const char* word) { return kind.find(word) != kind.npos; });
    };
    // Tested apart from the rest, as "Lake Centerline" is a river, and an area of a river is
    // neither lake nor reservoir.
    const bool flows = isCalled({"River", "Centerline", "Canal"});
    const bool isUnknown = isArea
                               ? !isCalled({"Lake", "Reservoir"})
                               : isCalled({"Coastline", "coastline", "Road", "Railroad", "Ferry", "Admin-1"});
    // Without a kind, addElement won't take it for ground.
    if (isUnknown && !flows) return;
    keys["kind"] = flows ? "River" : isArea ? "Lake" : "Country Border";

    constexpr double widestMetres = 400, metresPerRank = 40, narrowestMetres = 20;
    // Rivers have no width, but a rank: 2 for the Danube, 8 for the Main, 12 for the smallest.
    const auto rank = convertStringTo<double>(keys["scalerank"]);
    // Rank 2 gives 400 - 80 = 320 m and rank 8 gives 80 m. From 9.5 on the result would fall below
    // 20 m, so it stays there.
    if (flows && rank > 0)
        keys["width"] = formatNumber(std::max(widestMetres - metresPerRank * rank, narrowestMetres));
    const auto altitudeMetres = convertStringTo<double>(keys["altitude"]);
    // Also removes the empty entry that the lookup above may have made, so that addGround puts in
    // its default. 100 m would come back as 328 feet.
    keys.erase("altitude");
    if (altitudeMetres > 0)  // 0 stands for an unknown one
        keys["altitude"] = formatNumber(std::round(altitudeMetres / metresPerFoot));
}

Keys readProperties(const ObjectValue* properties, bool isArea) {
    Keys keys;
    if (!properties) return keys;
    for (const auto& [name, value] : *properties) {
        // A value of another type, such as null or a list, leaves no key.
        if (const auto* const text = dynamic_cast<const StringValue*>(value.get())) keys[name] = text->value;
        if (const auto number = toNumber(value.get())) keys[name] = formatNumber(*number);
        if (const auto* const flag = dynamic_cast<const BooleanValue*>(value.get()))
            keys[name] = flag->value ? "1" : "0";
    }
    const bool isNaturalEarth = keys.contains("featurecla") || keys.contains("FEATURECLA");
    // A kind that is already there shows that the keys are in this program's terms.
    if (isNaturalEarth && !keys.contains("kind")) translateNaturalEarth(keys, isArea);
    return keys;
}

void addGroundPiece(IniFile element, std::span<const ChartPosition> points, const ElementSink& sink) {
    element.set("", "posCount", std::to_string(points.size()));
    for (std::size_t i = 0; i < points.size(); ++i) setPosition(element, "p" + std::to_string(i), points[i]);
    sink(element);
}

bool addGround(IniFile element, Shape shape, bool isArea, const ElementSink& sink) {
    const auto& kinds = GroundGeometryElement::defaultLabel;
    // The number of a kind is the place of its label in the list.
    const auto kind = static_cast<int>(std::ranges::find(kinds, element.get("", "kind")) - kinds.begin());
    if (kind >= GroundGeometryElement::UNSPECIFIED || shape[0].size() < (isArea ? smallestRing : 2))
        return false;
    // Other kinds take the outline alone, without islands.
    const Points points = GroundGeometryElement::hasNoRim(kind) ? joinIslands(std::move(shape)) : shape[0];
    element.set("", "Type", "GROUNDGEOMETRY");
    element.set("", "type", std::to_string(kind));
    element.set("", "geotype", isArea ? "1" : "0");
    element.set("", "altitude", element.get("", "altitude", "32767"));

    // Without a width a river counts as a brook, which only maps of the vicinity show.
    const std::string width = element.get("", "width", kind == GroundGeometryElement::RIVER ? "20" : "0");
    constexpr double codesPerMetre = 10;
    // Areas store their size here, lines their width in tenths of a metre: 20 m becomes 200. The
    // clamp below keeps either within 16 bits.
    const double widthCode = isArea
                                 ? calcPolyLineArea(points) / GroundGeometryElement::squareMetresPerWidthCode
                                 : convertStringTo<double>(width) * codesPerMetre;
    element.set("", "additionalData", formatNumber(std::clamp(std::round(widthCode), 0.0, 65535.0)));
    if (isArea) {
        // The outline is stored open, without the repeated last point.
        addGroundPiece(element, std::span(points).first(points.size() - 1), sink);
        return true;
    }

    // The area tree lists an element wherever its outline reaches, so a long line goes in as short ones.
    constexpr std::size_t stepsPerPiece = 24;
    // Neighbouring pieces share a point, so the line has no gaps: 50 points become 0 to 24, 24 to
    // 48, and 48 to 49. With 49 points the loop ends at 48, as a single point makes no line.
    for (std::size_t i = 0; i + 1 < points.size(); i += stepsPerPiece)
        addGroundPiece(element, std::span(points).subspan(i, std::min(stepsPerPiece + 1, points.size() - i)),
                       sink);
    return true;
}

// One element for each pair of neighbouring points, so 4 points make 3 segments. The same copy is
// refilled each time, since every segment sets all four keys anew.
bool addAirway(IniFile element, const Points& points, const ElementSink& sink) {
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        setPosition(element, "", points[i], "startLong", "startLat");
        setPosition(element, "", points[i + 1], "endLong", "endLat");
        sink(element);
    }
    return points.size() >= 2;
}

// The kind goes first: where it is present, the Type from the properties is overwritten.
bool addElement(IniFile element, const Shape& shape, bool isArea, const ElementSink& sink) {
    if (element.isAvailable("", "kind")) return addGround(element, shape, isArea, sink);
    const Points& points = shape[0];
    const std::string& type = element.get("", "Type");
    if (type == "AIRWAY_SEGMENT") return addAirway(element, points, sink);
    const auto pointTypes = {"OBSTRUCTION", "WAYPOINT", "MARK", "NDB", "VOR", "AIRPORT", "POI"};
    if (points.size() != 1 || std::ranges::count(pointTypes, type) == 0) return false;
    setPosition(element, "", points[0]);
    sink(element);
    return true;
}

bool addFeature(const IRPCValue* feature, const ElementSink& sink) {
    const auto* const geometry = findMember<ObjectValue>(feature, "geometry");
    const auto* const shape = findMember<StringValue>(geometry, "type");
    // Fits both Polygon and MultiPolygon. The coordinates alone wouldn't tell a polygon from
    // several lines.
    const bool isArea = shape && shape->value.ends_with("Polygon");
    std::vector<Shape> shapes;
    if (!collectShapes(findMember<ArrayValue>(geometry, "coordinates"), isArea, shapes)) return false;
    IniFile element;
    element.setSection("", readProperties(findMember<ObjectValue>(feature, "properties"), isArea));
    return std::ranges::all_of(shapes,
                               [&](const Shape& shape) { return addElement(element, shape, isArea, sink); });
}

}  // namespace

bool readGeoJson(const Source& source, const ElementSink& sink) {
    JSONParser parser;
    parser.parse(source.bytes);
    const auto* const features = findMember<ArrayValue>(parser.getResult(), "features");
    if (!features) return false;
    // A bad feature doesn't make the result false; only a missing list of features does.
    for (std::size_t i = 0; i < features->size(); ++i)
        if (!addFeature((*features)[i], sink))
            source.complain(static_cast<int>(i) + 1,
                            "a feature without a known kind or a geometry that fits it, skipped");
    return true;
}
