#include "packager/geoJson.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>
#include <vector>

#include "foundation/geo/geodesy.h"
#include "foundation/text/json/IRPCValue.h"
#include "foundation/text/json/JSONParser.h"
#include "foundation/text/strings.h"

namespace {

using Points = std::vector<ChartPosition>;
using Keys = IniFile::Section;

template <class Value>
const Value* findMember(const IRPCValue* object, std::string_view name) {
    const auto* const members = dynamic_cast<const ObjectValue*>(object);
    return members ? dynamic_cast<const Value*>(members->find(name)) : nullptr;
}

std::optional<double> toNumber(const IRPCValue* value) {
    if (const auto* const number = dynamic_cast<const DoubleValue*>(value)) return number->value;
    if (const auto* const number = dynamic_cast<const IntegerValue*>(value)) return number->value;
    return std::nullopt;
}

std::optional<ChartPosition> toPosition(const IRPCValue* value) {
    const auto* const pair = dynamic_cast<const ArrayValue*>(value);
    return pair && pair->size() >= 2 ? makePosition(toNumber((*pair)[0]), toNumber((*pair)[1]))
                                     : std::nullopt;
}

/// The lines of a geometry at any depth; of a polygon only its outline. False when a position is wrong.
bool collectLines(const IRPCValue* value, bool isArea, std::vector<Points>& lines) {
    if (const auto point = toPosition(value)) {
        lines.push_back({*point});
        return true;
    }
    const auto* const list = dynamic_cast<const ArrayValue*>(value);
    if (!list || list->size() == 0) return false;
    if (toPosition((*list)[0])) {
        Points& line = lines.emplace_back();
        for (std::size_t i = 0; i < list->size(); ++i)
            if (const auto point = toPosition((*list)[i])) line.push_back(*point);
        return line.size() == list->size();
    }
    const auto* const first = dynamic_cast<const ArrayValue*>((*list)[0]);
    const bool holdsRings = isArea && first && first->size() > 0 && toPosition((*first)[0]);
    for (std::size_t i = 0; i < (holdsRings ? 1 : list->size()); ++i)
        if (!collectLines((*list)[i], isArea, lines)) return false;
    return true;
}

Keys readProperties(const ObjectValue* properties) {
    Keys keys;
    if (!properties) return keys;
    for (const auto& [name, value] : *properties) {
        if (const auto* const text = dynamic_cast<const StringValue*>(value.get())) keys[name] = text->value;
        if (const auto number = toNumber(value.get())) keys[name] = formatNumber(*number);
    }
    if (keys.contains("featurecla") && !keys.contains("kind")) {  // Natural Earth
        const std::string& kind = keys["featurecla"];
        const bool flows = kind.ends_with("River") || kind.ends_with("Centerline");
        keys["kind"] = keys.contains("adm0_left") ? "Country Border" : flows ? "River" : "Lake";
    }
    return keys;
}

std::optional<int> findGroundKind(const std::string& name) {
    static const std::map<std::string, int> kinds{
        {"Taxiway (lighted)", 0}, {"Taxiway", 1},  {"Apron", 4},
        {"Terminal", 6},          {"Helipad", 7},  {"Hangar", 8},
        {"Highway", 9},           {"Railway", 10}, {"River", 11},
        {"Coastline", 12},        {"Lake", 13},    {"Country Border", 14}};
    const auto kind = kinds.find(name);
    return kind == kinds.end() ? std::nullopt : std::optional(kind->second);
}

void addGroundPiece(IniFile element, std::span<const ChartPosition> points, const ElementSink& sink) {
    element.set("", "posCount", std::to_string(points.size()));
    for (std::size_t i = 0; i < points.size(); ++i) setPosition(element, "p" + std::to_string(i), points[i]);
    sink(element);
}

bool addGround(IniFile element, Points points, bool isArea, const ElementSink& sink) {
    const auto kind = findGroundKind(element.get("", "kind"));
    if (!kind || points.size() < (isArea ? 4 : 2)) return false;
    element.set("", "Type", "GROUNDGEOMETRY");
    element.set("", "type", std::to_string(*kind));
    element.set("", "geotype", isArea ? "1" : "0");
    element.set("", "altitude", element.get("", "altitude", "32767"));

    constexpr double squareMetresPerCode = 15258, codesPerMetre = 10;
    const double widthCode = isArea ? calcPolyLineArea(points) / squareMetresPerCode
                                    : convertStringTo<double>(element.get("", "width")) * codesPerMetre;
    element.set("", "additionalData", formatNumber(std::clamp(std::round(widthCode), 0.0, 65535.0)));
    if (isArea) {
        addGroundPiece(element, std::span(points).first(points.size() - 1), sink);
        return true;
    }

    // The area tree lists an element wherever its outline reaches, so a long line goes in as short ones.
    constexpr std::size_t stepsPerPiece = 24;
    for (std::size_t i = 0; i + 1 < points.size(); i += stepsPerPiece)
        addGroundPiece(element, std::span(points).subspan(i, std::min(stepsPerPiece + 1, points.size() - i)),
                       sink);
    return true;
}

bool addAirway(IniFile element, const Points& points, const ElementSink& sink) {
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        setPosition(element, "", points[i], "startLong", "startLat");
        setPosition(element, "", points[i + 1], "endLong", "endLat");
        sink(element);
    }
    return points.size() >= 2;
}

bool addElement(IniFile element, const Points& points, bool isArea, const ElementSink& sink) {
    if (element.isAvailable("", "kind")) return addGround(element, points, isArea, sink);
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
    const bool isArea = shape && shape->value.ends_with("Polygon");
    std::vector<Points> lines;
    if (!collectLines(findMember<ArrayValue>(geometry, "coordinates"), isArea, lines)) return false;
    IniFile element;
    element.setSection("", readProperties(findMember<ObjectValue>(feature, "properties")));
    return std::ranges::all_of(lines,
                               [&](const Points& line) { return addElement(element, line, isArea, sink); });
}

}  // namespace

bool readGeoJson(const Source& source, const ElementSink& sink) {
    JSONParser parser;
    parser.parse(source.bytes);
    const auto* const features = findMember<ArrayValue>(parser.getResult(), "features");
    if (!features) return false;
    for (std::size_t i = 0; i < features->size(); ++i)
        if (!addFeature((*features)[i], sink))
            source.complain(static_cast<int>(i) + 1,
                            "a feature without a known kind or a geometry that fits it");
    return true;
}
