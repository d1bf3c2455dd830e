/*
 * Shows named places on the 2D map, as a symbol with a name or as a name alone. One table, indexed
 * by the kind of place, holds the label, zoom limit, group and colour, and isPlaceShown applies it
 * together with the user's options for the early test, the drawing and the mouse test. The
 * constructor turns the table into ready styles for each map style, so drawing just looks them up.
 * Kinds outside the table are not shown on the map, but sketches and list labels still have to
 * cope with them.
 */
#include "renderers/POIRenderer.h"

#include <algorithm>
#include <limits>

#include "charts/elements/base/DetailsPage.h"
#include "foundation/standsInOrder.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "shell/Context.h"

using namespace irr;

namespace {

enum class PlaceGroup { Land, Settlement, Water, Summit };

struct PlaceKind {
    POIElement::POIType kind;
    const char* label;
    // The place is shown while the map's measure is at most this. A town with 0.225 appears at 0.2
    // and not at 0.25; a limit of 0 hides the kind at any positive measure.
    double shownUpTo;  // zoom measure
    PlaceGroup group;
    u32 darkColour;
};

constexpr double atAnyZoom = std::numeric_limits<double>::infinity();
constexpr u32 townGrey = 0xffd6d6d6, darkWaterName = 0xff5ca8ff, lightWaterName = 0xff1ba7cd;

// The index is the POIType itself, so a new kind needs its row at the matching position.
constexpr PlaceKind placeKinds[POIElement::NONE] = {
    {POIElement::COUNTRY, "Country", atAnyZoom, PlaceGroup::Land, 0xff000000},
    {POIElement::STATE, "State", 63, PlaceGroup::Land, 0xff202020},
    {POIElement::REGION, "Region", 0, PlaceGroup::Land, 0xff404040},
    {POIElement::PROVINCE, "Province", 0, PlaceGroup::Settlement, 0xffff0000},
    {POIElement::DISTRICT, "District", 0, PlaceGroup::Settlement, 0xff00ff00},
    {POIElement::COUNTY, "County", 0, PlaceGroup::Settlement, 0xff0000ff},
    {POIElement::MUNICIPALITY, "Municipality", 0.87, PlaceGroup::Settlement, townGrey},
    {POIElement::CITY, "City", 0.87, PlaceGroup::Settlement, townGrey},
    {POIElement::BOROUGH, "Borough", 0.5, PlaceGroup::Settlement, townGrey},
    {POIElement::SUBURB, "Suburb", 0.044, PlaceGroup::Settlement, townGrey},
    {POIElement::TOWN, "Town", 0.225, PlaceGroup::Settlement, townGrey},
    {POIElement::VILLAGE, "Village", 0.044, PlaceGroup::Settlement, townGrey},
    {POIElement::HAMLET, "Hamlet", 0.0038, PlaceGroup::Settlement, townGrey},
    {POIElement::CONTINENT, "Continent", atAnyZoom, PlaceGroup::Land, 0xff000000},
    {POIElement::ARCHIPELAGO, "Archipelago", 2.5, PlaceGroup::Land, 0xff000000},
    {POIElement::ISLAND, "Island", 0.5, PlaceGroup::Land, 0xff000000},
    {POIElement::ISLET, "Islet", 0.5, PlaceGroup::Land, 0xff000000},
    {POIElement::SEA, "Sea", atAnyZoom, PlaceGroup::Water, darkWaterName},
    {POIElement::OCEAN, "Ocean", atAnyZoom, PlaceGroup::Water, darkWaterName},
    {POIElement::PEAK, "Peak", 0.5, PlaceGroup::Summit, 0xff4c3f20},
    {POIElement::VOLCANO, "Volcano", 0.5, PlaceGroup::Summit, 0xffae1613},
    {POIElement::SMALL_LAKE, "Lake", 0.008, PlaceGroup::Water, darkWaterName},
    {POIElement::LAKE_1, "Lake", 0.045, PlaceGroup::Water, darkWaterName},
    {POIElement::LAKE_10, "Lake", 1.1, PlaceGroup::Water, darkWaterName},
    {POIElement::LAKE_400, "Lake", 2.5, PlaceGroup::Water, darkWaterName},
};
// Stops the build when a row is out of order, which would otherwise give places the label and
// limit of another kind.
static_assert(standsInOrder(placeKinds, &PlaceKind::kind));

constexpr double summitNamesUpTo = 0.095;
constexpr float placeNameScale = 0.4f;
constexpr double tapReachScale = 0.4;

// A negative value turns into a huge unsigned one and is rejected too. This has to come before any
// access to placeKinds, since isSummit and getPlaceScale do not check the range themselves.
bool isKnownPlace(unsigned kind) { return kind < POIElement::NONE; }
bool isSummit(unsigned kind) { return placeKinds[kind].group == PlaceGroup::Summit; }
float getPlaceScale(unsigned kind) { return isSummit(kind) ? 0.28f : 0.4f; }

bool isPlaceShown(unsigned kind, const Map2D& map) {
    const MapOptions& options = map.getOptions();
    if (!isKnownPlace(kind) || !options.pois) return false;
    // Relies on the order of the enum: STATE to HAMLET are the rows from "State" to "Hamlet".
    // Countries, continents, islands and waters lie outside and stay visible when cities are
    // switched off.
    if (kind >= POIElement::STATE && kind <= POIElement::HAMLET && !options.cities) return false;
    if (isSummit(kind) && !options.peaks) return false;
    return map.currentDegAreaOverScreenArea() <= placeKinds[kind].shownUpTo;
}

// The dots count towards the length: 31 letters cut to 30 become 28 and "..". `letters` has to be
// at least 2, or the subtraction wraps around.
void abbreviate(std::wstring& name, std::size_t letters) {
    if (name.size() > letters) name = name.substr(0, letters - 2) + L"..";
}

}  // namespace

POIRenderer::POIRenderer(Context& context)
    : ElementRenderer(context),
      darkSymbol_(painter_.load("poi")),
      lightSymbol_(painter_.load("icaoPOI")),
      peak_(painter_.load("peak")) {
    // Runs after the pictures are loaded in the initialiser list, because makeStyle copies them
    // into the styles.
    for (int style2D = 0; style2D < styleCount; ++style2D)
        for (int kind = 0; kind < POIElement::NONE; ++kind)
            styles_[style2D][kind] = makeStyle(static_cast<POIElement::POIType>(kind), style2D);
}

// Settlements in the light styles are the one case where symbol and text differ: the symbol is
// tinted white, and the text is black. Over tiles the white has an alpha of 0xc4, about 77
// percent. Land and water get no symbol.
POIRenderer::POIStyle POIRenderer::makeStyle(POIElement::POIType kind, int style2D) const {
    const PlaceGroup group = placeKinds[kind].group;
    const u32 colour =
        group == PlaceGroup::Water && style2D != Dark ? lightWaterName : placeKinds[kind].darkColour;
    if (group == PlaceGroup::Summit) return {peak_, colour, colour};
    if (group != PlaceGroup::Settlement) return {nullptr, colour, colour};
    if (style2D == Dark) return {darkSymbol_, colour, colour};
    return {lightSymbol_, style2D == LightOverTiles ? 0xc4ffffff : 0xffffffff, ElementPainter::black};
}

const POIRenderer::POIStyle& POIRenderer::getStyle(POIElement::POIType kind) const {
    // An unknown kind borrows the style of a country, which keeps the index within the array.
    return styles_[painter_.getStyle2D()][isKnownPlace(kind) ? kind : POIElement::COUNTRY];
}

std::wstring POIRenderer::fitName(std::wstring name) {
    constexpr std::size_t lineLength = 13, longestBroken = 30, longestUnbroken = 20;
    constexpr std::wstring_view breaks = L" \t\n_-";
    // Names of up to 13 letters stay on one line, even if they contain a space.
    if (name.size() <= lineLength) return name;
    abbreviate(name, longestBroken);

    // Searches outwards from index 13, trying the earlier place first at equal distance. In
    // "Frankfurt am Main" index 13 is the M and index 12 a space, so the result is "Frankfurt am"
    // above "Main". The bound lets the search reach both ends of the name. The character found is
    // replaced, so a hyphen at the break disappears.
    for (std::size_t distance = 0; distance <= std::max(lineLength, name.size() - lineLength); ++distance) {
        for (const std::size_t place : {lineLength - distance, lineLength + distance}) {
            // Places before the first letter wrap around, and so lie beyond the last.
            if (place >= name.size() || breaks.find(name[place]) == breaks.npos) continue;
            name[place] = L'\n';
            return name;
        }
    }
    // Reached by names with nowhere to break. They stay on one line and so get a tighter limit: 20
    // letters, the last two being dots.
    abbreviate(name, longestUnbroken);
    return name;
}

bool POIRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo& info) {
    // The second entry of the info holds the kind as a plain number, which isPlaceShown checks
    // before using it as an index.
    return isPlaceShown(info[1], map);
}

void POIRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& place = as<POIElement>(element);
    if (!isPlaceShown(place.kind, map) || !map.isInside(place.position, 0, 0, grid)) return;

    const POIStyle& style = getStyle(place.kind);
    painter_.drawer.setColor(style.symbolColor);
    map.drawSingleMapElement(style.texture, place.position, grid, getPlaceScale(place.kind));
    // The drawer keeps its colour, so without this reset later drawing would take on the tint of
    // this place.
    painter_.drawer.setColor(ElementPainter::white);

    // Between 0.095 and 0.5 a summit shows its symbol without a name. Returning here also leaves
    // the render lock unasked.
    if (isSummit(place.kind) && map.currentDegAreaOverScreenArea() > summitNamesUpTo) return;
    if (!map.handleOneTimeRenderLock(id, selected)) addLabel(place, map);
}

void POIRenderer::addLabel(const POIElement& place, Map2D& map) const {
    const POIStyle& style = getStyle(place.kind);
    std::wstring text = fitName(convertUtf8ToWString(place.name));
    // The altitude is added after fitName, so it gets a line of its own and is not cut off with a
    // long name.
    if (isSummit(place.kind) && place.altitudeFt != POIElement::noAltitude)
        text +=
            L"\n" + convertUtf8ToWString(formatAltitude(place.altitudeFt, *painter_.context.unitConverter));

    const double side = getPlaceScale(place.kind) * map.getSymbolSize();
    map.addRGDText(
        text, {place.position, 180, side, side},
        {.color = style.textColor, .alwaysShow = true, .scale = placeNameScale, .centreLines = true});
}

bool POIRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int, core::vector2di point) {
    const auto& place = as<POIElement>(element);
    // The reach is the same for all kinds, so summits, drawn at 0.28, are as easy to hit as towns
    // at 0.4, and a place without a symbol can be hit at its position.
    return isPlaceShown(place.kind, map) &&
           isOverSymbol(map, place.position, point, tapReachScale * map.getSymbolSize());
}

void POIRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    const POIStyle& style = getStyle(as<POIElement>(element).kind);
    // Kinds shown by name alone have no picture, so the settlement symbol stands in, tinted in
    // their own colour.
    painter_.drawSketchSymbol(style.texture ? style.texture : darkSymbol_, area, style.symbolColor);
}

std::string POIRenderer::getSelectionListLabel(const IChartElement& element,
                                               const units::UnitConverter& converter) {
    const auto& place = as<POIElement>(element);
    // An unknown kind gives an empty label instead of reading past the table. The name and the
    // altitude are each left out when missing, so a town with neither is just "Town".
    std::string label = isKnownPlace(place.kind) ? placeKinds[place.kind].label : "";
    if (!place.name.empty()) label += ": " + place.name;
    if (place.altitudeFt == POIElement::noAltitude) return label;
    return label + "\n(" + formatAltitude(place.altitudeFt, converter) +
           convertWStringToUtf8String(converter.getDefaultUnitLabel(units::ALTITUDE)) + ")";
}
