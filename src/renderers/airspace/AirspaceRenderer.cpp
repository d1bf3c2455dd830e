/*
 * Decides which airspaces are shown, and draws them on the map, in lists and in the side view.
 * Whether one is shown depends on its class, the zoom and how high it begins; this is first judged
 * roughly from the info bytes of an element and then exactly from the element itself. On the map
 * the outline is projected into outline_, filled if it is a zone at the surface, turned so that
 * the airspace lies on its right, and stroked as a band. The map and the side view share drawBand.
 * outline_ holds one airspace at a time, so its begin has to come before any other use of it.
 */
#include "renderers/airspace/AirspaceRenderer.h"

#include <algorithm>
#include <cmath>

#include "charts/elements/AirspaceElement.h"
#include "charts/elements/airspace/airspaceTexts.h"
#include "charts/elements/altitudeCodes.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/polygons.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/drawing/outlines.h"
#include "graphics/fonts/FlexibleFont.h"
#include "graphics/fonts/FontScope.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

namespace {

/// The first lies on top.
constexpr std::string_view classPriorities[] = {
    "A",  "B",  "C",   "CTR",     "D",   "RA",   "PA",  "UTA", "TMA", "TSA",    "OCA",
    "WA", "AA", "DA",  "CTA",     "MOA", "ADIZ", "NSA", "RAS", "AWY", "AMA",    "E",
    "F",  "G",  "TRA", "PROTECT", "TP",  "FIR",  "UIR", "DO",  "O",   "Border", "OTHER"};

// Zoom measures
constexpr double patternsUpTo = 0.3, filledAbove = 0.02, labelledBelow = 2, fullWidthUpTo = 30;

constexpr double shownAboveAircraftFt = 2000;
// 5000 square kilometres, a square with sides of about 71 km.
constexpr double filledBelowSquareMetres = 5e9;
constexpr float labelScale = 0.5f, glowRepeatsPerPixel = 0.1f;
constexpr float softEdgePixels = 0.8f;  // tiles have no anti-aliasing
constexpr u32 labelColor = 0xff000000, sideFillAlpha = 0x60;
constexpr u32 lightSidePlate = 0xc0ffffff, darkSidePlate = 0xc0000000;
constexpr float darkBelowLuminance = 90;  // of 255
constexpr int sidePlateMargin = 3;

// The part of a band that lies on the left of its ring
constexpr float bandOnTheRight = 0, bandCentred = 0.5f;

// Works on the first letter only: "CTR" gives 2, as "C" does. An empty class reads as the
// terminating zero and gives 65, which is why callers cap the result.
int getDistanceFromA(const AirspaceElement& airspace) {
    return std::abs(static_cast<unsigned char>(airspace.airspaceClass[0]) - 'A');
}

/// How high an airspace may begin that is shown, in feet. The altitude is that of the aircraft, in metres;
/// at 0 it is unknown. Nobody leaves an airspace by losing his altitude.
double getHighestBottom(const Map2D& map, double altitude) {
    const double chosen = map.getOptions().airspacesBelow;
    if (altitude == 0) altitude = map.getChartAltitude();
    // With no altitude from either source only the user's choice counts.
    if (altitude == 0) return chosen;
    // The aircraft can raise the limit but not lower it. At 3048 m, which is 10000 ft, a choice of
    // 5000 becomes 12000, while a choice of 18000 stays.
    return std::max(chosen, std::round(altitude / metresPerFoot) + shownAboveAircraftFt);
}

/// As the info bytes tell it, whose codes are 8 ft apart. What begins right at a limit still does so when
/// both are rounded alike.
double roundAsInfo(double feet) { return decode12BitAltitude(encode12BitAltitude(feet * metresPerFoot)); }

std::string readClassName(const ElementInfo& info) {
    return std::string(AirspaceElement::staticAirspaceClassNames[readStaticAirspaceClass(info)]);
}

/// Makes the ring run so that the airspace lies on its right: inside it, or outside when it is a hole. The
/// band's stroke then lies on the outline, and its shade in the airspace.
void orient(ProjectedOutline::Points& ring, bool isHole) {
    // On the screen, where Y grows downwards, a positive area means clockwise. An ordinary ring
    // has to end up clockwise and a hole counterclockwise, so it is reversed just when the two
    // flags agree. This happens in the caller's ring.
    const bool isClockwise = Triangulate::Area(ring) > 0;
    if (isClockwise == isHole) std::reverse(ring.pointer(), ring.pointer() + ring.size());
}

ChartPosition getHalfway(ChartPosition from, ChartPosition to) {
    return Vector3df642ChartPosition(from, ChartPosition2Vector3df64(from, to) / 2);
}

}  // namespace

AirspaceRenderer::AirspaceRenderer(Context& context)
    : ElementRenderer(context),
      darkStyle_(painter_, false),
      lightStyle_(painter_, true),
      white_(painter_.load("white")),
      glow_(painter_.load("airspace_glow")) {}

const AirspaceRenderer::Style::ClassStyle& AirspaceRenderer::getStyle(const AirspaceElement& airspace) const {
    // Any 2D style other than Dark takes the light one.
    return (painter_.getStyle2D() == Dark ? darkStyle_ : lightStyle_).find(airspace);
}

// Which are shown, and in what order

bool AirspaceRenderer::isIrrelevant(const std::string& className) const {
    return painter_.context.panelManager->isIrrelevantAirspace(className);
}

// The one rule that the rough and the exact tests share. Traffic patterns depend on the zoom
// alone, whatever their height. For the others the height has to fit, and a class that the user
// finds irrelevant needs the option that shows such classes. An empty class is never irrelevant.
bool AirspaceRenderer::isClassAndHeightShown(const std::string& className, bool isLowEnough,
                                             const Map2D& map) const {
    if (!map.getOptions().airspaces) return false;
    if (className == "TP") return map.currentDegAreaOverScreenArea() <= patternsUpTo;
    return isLowEnough && (map.getOptions().irrelevant || className.empty() || !isIrrelevant(className));
}

// A first choice without the element. The limit is rounded like the coded bottom, as an exact
// limit could reject an airspace that begins right at it. The local type of a "RAS" isn't looked
// at here, since it comes from the name.
bool AirspaceRenderer::isPotentiallyRenderable(int, Map2D& map, const ElementInfo& info) {
    const double highest = getHighestBottom(map, map.getChartAltitude());
    return isClassAndHeightShown(readClassName(info),
                                 decode12BitAltitude(readKindInfo(info)) <= roundAsInfo(highest), map);
}

bool AirspaceRenderer::isEnabled2D(const AirspaceElement& airspace, const Map2D& map) const {
    return isShownFrom(map.getChartAltitude(), airspace, map);
}

// Takes the altitude as a parameter so that will2DMapChange can compare two of them.
bool AirspaceRenderer::isShownFrom(double altitude, const AirspaceElement& airspace, const Map2D& map) const {
    // "RAS" covers several local types, which only the name tells apart, so relevance is judged by
    // that type too.
    if (airspace.airspaceClass == "RAS" && isIrrelevant(extractRASLocalType(airspace.name))) return false;
    return isClassAndHeightShown(airspace.airspaceClass, airspace.bottomFt <= getHighestBottom(map, altitude),
                                 map);
}

// Whether a change of altitude could show or hide the airspace, judged from the info bytes. Only a
// bottom between the old and the new limit matters: with limits of 12000 and 14000 ft one at 13000
// may change, one at 9000 can't. Both limits count as between, because the rounding blurs on which
// side of them a bottom lies.
bool AirspaceRenderer::may2DMapPotentiallyChange(Map2D& map, const ElementInfo& info, double tilesAltitude,
                                                 double currentAltitude) {
    const auto [lower, upper] =
        std::minmax({getHighestBottom(map, tilesAltitude), getHighestBottom(map, currentAltitude)});
    const double bottom = decode12BitAltitude(readKindInfo(info));
    if (lower == upper || bottom < roundAsInfo(lower) || bottom > roundAsInfo(upper)) return false;
    const std::string className = readClassName(info);
    // True only if the height decides. Traffic patterns, irrelevant classes and switched-off
    // airspaces give the same answer for both heights.
    return isClassAndHeightShown(className, true, map) && !isClassAndHeightShown(className, false, map);
}

// The exact counterpart of may2DMapPotentiallyChange, with unrounded heights.
bool AirspaceRenderer::will2DMapChange(Map2D& map, const IChartElement& element, double tilesAltitude,
                                       double currentAltitude) {
    const auto& airspace = as<AirspaceElement>(element);
    return isShownFrom(tilesAltitude, airspace, map) != isShownFrom(currentAltitude, airspace, map);
}

int AirspaceRenderer::getPriority(const IChartElement& element) {
    const auto& airspace = as<AirspaceElement>(element);
    const auto found = std::ranges::find(classPriorities, airspace.airspaceClass);
    // The table has 33 entries, so "A" gets 433 and "OTHER" 401.
    if (found != std::end(classPriorities)) return 400 + static_cast<int>(std::end(classPriorities) - found);
    // Classes that aren't in the table get 434 to 460, the more the nearer their first letter is
    // to A.
    return 427 + static_cast<int>(std::size(classPriorities)) - std::min(getDistanceFromA(airspace), 26);
}

// The size weighs most, then the class, then the height, so that a small airspace can be picked
// from within a large one. A class D from the ground whose area equals a square of 20.5 km gets
// 400 + 700 + 100 + 79000 = 80200.
int AirspaceRenderer::getSelectPriority(const IChartElement& element) {
    const auto& airspace = as<AirspaceElement>(element);
    const int byClass = 1000 - 100 * std::min(getDistanceFromA(airspace), 10);
    const int byHeight = 100 - std::clamp(airspace.bottomFt, 0, 40000) / 400;
    const double sideKm = std::sqrt(airspace.boundingBox.areaSquareMetres / 1e6);
    // The division and multiplication by 1000 drop the fraction, so sizes count in steps of a
    // whole kilometre and the class can decide within a step. Above 100 km the size adds nothing.
    const int bySize = sideKm <= 100 ? (100000 - static_cast<int>(sideKm * 1000)) / 1000 * 1000 : 0;
    return 400 + byClass + byHeight + bySize;
}

// On the map

void AirspaceRenderer::render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) {
    const auto& airspace = as<AirspaceElement>(element);
    if (!isEnabled2D(airspace, map)) return;
    outline_.begin(airspace, map.getProjection(grid));
    // shallDraw is asked only about what lies in view.
    if (!outline_.isBoxInView() || !drawn_.shallDraw(map, id, selected)) return;

    const Style::ClassStyle& style = getStyle(airspace);
    const double zoomMeasure = map.currentDegAreaOverScreenArea();
    const bool isZone = airspace.beginsAtSurface() && style.fillAtSurface;
    const BoundingBox& box = airspace.boundingBox;
    const bool isVast = box.valid && box.areaSquareMetres >= filledBelowSquareMetres;
    // This is a reference into outline_, and the steps below change the points in place. The fill
    // comes before them and gets the full outline.
    Points& ring = outline_.projectPoints();
    // A selected zone loses its fill, and a vast one never has it, as it would tint the whole map.
    if (isZone && !selected && !isVast && zoomMeasure > filledAbove) fill(ring, style.fillColour);

    const float width = zoomMeasure > fullWidthUpTo ? style.width / 2 : style.width;
    if (outline_.isAnyEdgeInView(roundToPixel(2 * width))) {  // else the map lies inside, maybe of a country
        // A zone's band straddles its outline. Others have theirs wholly on the right, which after
        // orient is the side of the airspace, so neighbours with a common border don't cover each
        // other's bands.
        const float alignment = isZone && !airspace.excludes ? bandCentred : bandOnTheRight;
        orient(ring, airspace.excludes);
        // Leaves out detail that the band would hide anyway. The tolerance is a quarter of the
        // width, squared: 4 for a band of 8 pixels.
        optimizePolygon(ring, (width / 4) * (width / 4), true);
        drawBand(ring, style, width, alignment);
        // The glow goes over the band with the same ring, width and alignment, so that the two
        // coincide.
        if (selected)
            painter_.drawer.drawPolygon(ring, ElementPainter::white, width, glowRepeatsPerPixel, glow_, true,
                                        alignment, true);
    }

    // Stands outside the test for edges, so an airspace that surrounds the whole view can still
    // get its label.
    if (zoomMeasure < labelledBelow && !map.handleOneTimeRenderLock(id, selected)) addLabel(airspace, map);
}

// The ring has to be that of the current outline_, whose box is passed along with it. The material
// is switched so that the alpha of the colour takes effect, and then set back, as the drawer is
// shared.
void AirspaceRenderer::fill(const Points& ring, video::SColor colour) const {
    Drawer2D& drawer = painter_.drawer;
    const video::E_MATERIAL_TYPE usualMaterial = drawer.getMaterialType();
    drawer.setMaterialType(video::EMT_TRANSPARENT_VERTEX_ALPHA);
    const core::rectf& box = outline_.getBox();
    drawer.drawFilledPolygon(ring, colour, box.UpperLeftCorner, box.LowerRightCorner, white_, 1);
    drawer.setMaterialType(usualMaterial);
}

void AirspaceRenderer::drawBand(const Points& ring, const Style::ClassStyle& style, float width,
                                float alignment) const {
    // Divided by the screen's measure, so the pattern keeps its size relative to the screen. With
    // a texture scale of 1 and a measure of 1000 it repeats about every 21 pixels.
    const auto repeatsPerPixel =
        static_cast<float>(style.textureScale * 60 / (1.2649 * painter_.screenMeasure));
    Drawer2D& drawer = painter_.drawer;
    const float usualSoftness = drawer.getDefaultPolygonAAValue();
    // The soft edge is given as a share of the width: 0.1 for a band of 8 pixels. Bands of 1.6
    // pixels or less reach the cap of a half, where the two edges meet.
    drawer.setDefaultPolygonAAValue(std::min(softEdgePixels / width, 0.5f));
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_CLAMP);  // the two edges differ
    drawer.drawPolygon(ring, style.colour, width, repeatsPerPixel, style.texture, true, alignment,
                       style.joined);
    // The wrap isn't read beforehand but set to repeat in both directions, which later drawing
    // then finds.
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawer.setDefaultPolygonAAValue(usualSoftness);
}

// Adds nothing for an airspace without a radio text. The check for vertices protects the call of
// front below.
void AirspaceRenderer::addLabel(const AirspaceElement& airspace, Map2D& map) const {
    const std::string text = createRadioLabel(airspace);
    if (text.empty() || airspace.vertices.empty()) return;
    // Off the middle, where the airport usually lies.
    const ChartPosition middle = getHalfway(airspace.boundingBox.northWest, airspace.boundingBox.southEast);
    // Halfway from the middle of the bounding box to the first vertex, so the place depends on
    // where the outline begins.
    map.addRGDText(convertUtf8ToWString(text), {getHalfway(middle, airspace.vertices.front())},
                   {.color = labelColor, .scale = labelScale});
}

bool AirspaceRenderer::isMouseOver2D(Map2D& map, const IChartElement& element, int, core::vector2di point) {
    const auto& airspace = as<AirspaceElement>(element);
    // What isn't drawn can't be picked either.
    if (!isEnabled2D(airspace, map)) return false;
    // Replaces whatever outline_ held, so no ring from an earlier drawing may be used after this.
    outline_.begin(airspace, map.getProjection(false));
    return outline_.contains(point);
}

// In lists and in the side view

void AirspaceRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    FlexibleFont* const font = painter_.context.getFlexibleFont();
    if (!font) return;
    const auto& airspace = as<AirspaceElement>(element);
    std::string name = airspace.isTrafficPattern() ? "Traffic Pattern" : "Class: " + airspace.airspaceClass;
    if (airspace.airspaceClass == "RAS") name += " (" + extractRASLocalType(airspace.name) + ")";

    const std::wstring text = convertUtf8ToWString(name);
    const core::vector2di size(core::dimension2di(font->getDimension(text.c_str())));
    // The centre plus and minus the full size makes the plate twice as wide and high as the text:
    // 160 by 40 for a text of 80 by 20. What exceeds the area is clipped.
    const core::recti plate(area.getCenter() - size, area.getCenter() + size);
    painter_.driver.draw2DRectangle(ElementPainter::black, plate, &area);

    const FontScope fontScope(*font);
    font->setDefaultBorderColor(ElementPainter::white);
    font->setDefaultBorderSize(0.025f);
    font->setDefaultFatness(0.4f);
    font->draw(text.c_str(), plate, getStyle(airspace).colour, true, true, &area);
}

/// In the middle of the part of the box that can be seen. A plate sets it off from a fill of its own colour.
void AirspaceRenderer::writeSideName(const std::string& name, const core::recti& box, video::SColor colour) {
    FlexibleFont* const font = painter_.context.getFlexibleFont();
    if (!font) return;
    // Converted names are kept by their UTF-8 form, so a name is converted once and not at each
    // drawing.
    auto text = sideTexts_.find(name);
    if (text == sideTexts_.end()) text = sideTexts_.emplace(name, convertUtf8ToWString(name).c_str()).first;

    const core::recti panel = painter_.driver.getViewPort();
    // The box is relative to the panel, but the viewport and the font use pixels of the window. In
    // a panel at (100, 50) a box that begins at (10, 10) is seen at (110, 60). The plate below is
    // drawn relative to the panel again, hence the subtraction there.
    core::recti seen = box + panel.UpperLeftCorner;
    seen.clipAgainst(panel);
    const core::dimension2di size(font->getDimension(text->second.c_str()));
    const core::vector2di half(size.Width / 2 + sidePlateMargin, size.Height / 2);
    core::recti plate(seen.getCenter() - half, seen.getCenter() + half);
    plate.clipAgainst(seen);
    // Dark colours get a light plate and light ones a dark plate. Pure blue has a luminance of
    // about 28 and gets the light one, yellow with about 227 the dark one.
    if (!name.empty())
        painter_.draw(white_, plate.UpperLeftCorner - panel.UpperLeftCorner, plate.getSize(), {0, 0},
                      colour.getLuminance() < darkBelowLuminance ? lightSidePlate : darkSidePlate);
    font->draw(text->second, seen, colour, true, true, &seen);
}

void AirspaceRenderer::renderSide(const IChartElement& element, const core::recti& box) {
    const auto& airspace = as<AirspaceElement>(element);
    const bool isRegulated = airspace.airspaceClass == "RAS";
    const std::string name = isRegulated ? extractRASLocalType(airspace.name) : airspace.airspaceClass;
    // Flight information areas are left out of this view whatever the user finds irrelevant.
    if (isRegulated && (name == "FIS" || isIrrelevant(name))) return;

    const Style::ClassStyle& style = getStyle(airspace);
    video::SColor tint = style.colour;
    // The fill takes the colour of the band at 96 of 255, so what lies behind it shows through.
    tint.setAlpha(sideFillAlpha);
    painter_.draw(white_, box.UpperLeftCorner, box.getSize(), {0, 0}, tint);
    writeSideName(name, box, style.colour);

    const core::vector2df low = toFloat(box.UpperLeftCorner), high = toFloat(box.LowerRightCorner);
    // Empties the array but keeps its storage for the next box.
    sideBox_.set_used(0);
    // The corners run clockwise from the upper left. With a centred band the direction only
    // decides which edge of the texture lies outside, so orient isn't needed.
    for (const core::vector2df& corner : {low, {high.X, low.Y}, high, {low.X, high.Y}})
        sideBox_.push_back(corner);
    drawBand(sideBox_, style, style.width, bandCentred);
}

std::string AirspaceRenderer::getSelectionListLabel(const IChartElement& element,
                                                    const units::UnitConverter&) {
    const auto& airspace = as<AirspaceElement>(element);
    if (airspace.airspaceClass == "RAS") return extractRASLocalType(airspace.name);
    return airspace.isTrafficPattern() ? "Traffic Pattern" : "Class " + airspace.airspaceClass;
}

// The limits are there in any case. With the name they stand between it and the radio lines;
// without it they are the only line.
std::vector<std::string> AirspaceRenderer::getSelectionListDetails(const IChartElement& element,
                                                                   const units::UnitConverter& converter,
                                                                   bool withName) {
    const auto& airspace = as<AirspaceElement>(element);
    std::vector<std::string> lines;
    if (withName && !airspace.name.empty()) lines.push_back(airspace.name);
    lines.push_back(createLimitsLine(airspace, converter));
    if (withName) std::ranges::move(createRadioLines(airspace), std::back_inserter(lines));
    return lines;
}

AirspaceRenderer::Titles AirspaceRenderer::getTitles(const IChartElement& element,
                                                     const units::UnitConverter& converter) {
    const auto& airspace = as<AirspaceElement>(element);
    return {convertUtf8ToWString("Airspace " + airspace.airspaceClass + " " +
                                 airspace.createAltitudeLabel(converter)),
            convertUtf8ToWString(airspace.name)};
}
