/*
 * Saves and loads a line or an area of the ground picture, and derives its label, its hypertext
 * and its packed kind info. A field list and a key list, each shared by saving and loading, fix
 * what is stored. The bounding box is in neither list, so both ways of loading compute it anew
 * once the vertices are there, and getKindInfo() relies on it. The two functions at the end press
 * an area into one byte on a logarithmic scale and undo this, up to rounding.
 */
#include "charts/elements/GroundGeometryElement.h"

#include <cmath>

#include "charts/elements/base/DetailsPage.h"
#include "charts/elements/base/fields.h"
#include "foundation/geo/geodesy.h"
#include "gui/hypertext/hti.h"

/// The logarithm of the factor from one area code to the next.
constexpr double areaCodeStep = 0.0434915877998397;
// Compared with the area of the bounding box, not of the shape itself: a thin strip lying
// diagonally can cover little ground and still not count as small.
constexpr double smallBelowSquareMetres = 200000;

// Indexed by Kind, so the order must follow the enum. The last entry, for UNSPECIFIED, is empty on
// purpose: such an element shows its bare name.
const std::array<std::string_view, GroundGeometryElement::UNSPECIFIED + 1>
    GroundGeometryElement::defaultLabel = {"Taxiway (lighted)",
                                           "Taxiway",
                                           "Taxiway (closed)",
                                           "Apron (lighted)",
                                           "Apron",
                                           "Apron (closed)",
                                           "Terminal",
                                           "Helipad",
                                           "Hangar",
                                           "Highway",
                                           "Railway",
                                           "River",
                                           "Coastline",
                                           "Lake",
                                           "Country Border",
                                           "Country Border/Highway",
                                           "Country Border/Railway",
                                           "Country Border/River",
                                           "Country Border/Coastline",
                                           "Runway",
                                           ""};

// Used in both directions, with a const element for writing and a mutable one for reading. The
// order of these calls is the record's layout, so a change here makes existing records unreadable.
static void groundGeometryFields(auto record, auto& ground) {
    record.byte(ground.kind);
    record.byte(ground.geotype);
    record(ground.altitudeFt, ground.additionalData, ground.maxWeight, ground.maxWeightPerTire,
           ground.vertices, ground.name, ground.description);
}

static void groundGeometryKeys(const auto& keys, auto& ground) {
    keys("type", ground.kind);
    keys("geotype", ground.geotype);
    keys("altitude", ground.altitudeFt);
    keys("additionalData", ground.additionalData);
    keys("maxWeight", ground.maxWeight);
    keys("maxWeightPerTire", ground.maxWeightPerTire);
    // Must come before the loop, which runs over as many vertices as there are after this call.
    // Vertex 0 then has its position in section "p0", vertex 1 in "p1".
    keys.count("posCount", ground.vertices);
    for (std::size_t i = 0; i < ground.vertices.size(); ++i)
        keys.inSection(GroundGeometryElement::getVertexSection(i)).position(ground.vertices[i]);
    keys("name", ground.name);
    keys("description", ground.description);
}

static std::string formatKilograms(int weightCode) {
    return std::to_string(weightCode * GroundGeometryElement::kilogramsPerWeightCode);
}

std::string GroundGeometryElement::getIndicatedLabel(bool longForm, const units::UnitConverter&) const {
    const std::string label(getWord(defaultLabel, kind));
    if (name.empty()) return label;
    // A terminal named "T2" gives "Terminal: T2" in the long form and "T2" in the short one.
    // Without a name, both forms give "Terminal".
    return longForm && !label.empty() ? label + ": " + name : name;
}

std::string GroundGeometryElement::createDescriptionString() const {
    std::string text = "type: " + std::to_string(kind);
    text += "\ngeotype: " + std::to_string(geotype);
    text += "\naltitude (ft): " + std::to_string(altitudeFt);
    text += "\nadditionalData: " + std::to_string(additionalData);
    text += "\nmaxWeight (kg): " + formatKilograms(maxWeight);
    text += "\nmaxWeightPerTire (kg): " + formatKilograms(maxWeightPerTire);
    text += "\nname: " + name;
    text += "\ndescription: " + description;
    text += "\n#vertices: " + std::to_string(vertices.size());
    text += "\nbbArea (m^2): " + convertToString(boundingBox.areaSquareMetres);
    text += "\npolyArea (m^2): " + convertToString(calcPolyLineArea(vertices));
    // The product fits an int even for the highest code: 65535 * 15258 = 999933030.
    text += "\nwidth as area (m^2): " + std::to_string(getWidthCode() * squareMetresPerWidthCode);
    return text;
}

std::string GroundGeometryElement::createHTI(const units::UnitConverter& converter) const {
    std::string text = getIndicatedLabel(true, converter);
    if (!description.empty()) text += "\n\nRemarks: " + description;
    if (altitudeFt != noAltitude) text += "\n\nElevation: " + formatAltitude(altitudeFt, converter);
    if (maxWeight != 0) text += "\n\nMax. weight: " + formatKilograms(maxWeight) + " kg";
    if (maxWeightPerTire != 0)
        text += "\n\nMax. weight per tire: " + formatKilograms(maxWeightPerTire) + " kg";
    return makeHTIText(text);
}

unsigned GroundGeometryElement::getKindInfo() const {
    // A line's width code is a width, not an area, so it gets 0 here. Areas with a width code of 0
    // or 1 get 0 too; noWidthBit tells these two apart.
    const unsigned areaCode = geotype == AREA ? ggeAreaToByte(getWidthCode() * squareMetresPerWidthCode) : 0;
    const unsigned flags = (getWidthCode() == 0 ? noWidthBit : 0) | (geotype == LINE ? lineBit : 0) |
                           (boundingBox.areaSquareMetres < smallBelowSquareMetres ? smallBit : 0);
    // The area code fills the low byte, the kind and its flags the next one. A lake (13) with
    // width code 2 and a box of 200000 m² or more gives 0x0D10. The mask keeps higher stored kinds
    // out of the flag bits.
    return areaCode | ((kind & kindMask) | flags) << 8;
}

void GroundGeometryElement::setDefaults() {
    // The assignment below resets the inherited fields as well, so the box has to be saved first
    // to outlast it.
    const BoundingBox box = boundingBox;
    *this = {};
    boundingBox = box;
}

void GroundGeometryElement::write(ByteWriter& record) const {
    groundGeometryFields(RecordWriter(record, type), *this);
}

void GroundGeometryElement::readFromBuffer(ByteReader& record) {
    groundGeometryFields(RecordReader(record), *this);
    recalculateBoundingBox();
}

void GroundGeometryElement::writeToIni(IniFile& ini) const { groundGeometryKeys(KeyWriter(ini), *this); }

void GroundGeometryElement::setFromIni(const IniFile& ini) {
    groundGeometryKeys(KeyReader(ini), *this);
    recalculateBoundingBox();
}

std::uint8_t ggeAreaToByte(double squareMetres) {
    // Width code 2 gives the multiple 2, and ln 2 / 0.0435 = 15.94 rounds to code 16.
    // ggeByteToArea(16) returns about 30600 m² for the original 30516.
    const double multiple = squareMetres / GroundGeometryElement::squareMetresPerWidthCode;
    // Written as a negation so that NaN also ends here. Below 1 the logarithm would be negative,
    // which an unsigned byte can't hold.
    if (!(multiple > 1)) return 0;
    // The limit has to apply before the cast, because converting a double beyond the byte's range
    // is undefined. Code 255 stands for 65536 times the base area.
    return static_cast<std::uint8_t>(
        std::min(std::round(std::log(multiple) / areaCodeStep), double{UINT8_MAX}));
}

double ggeByteToArea(std::uint8_t code) {
    return std::exp(code * areaCodeStep) * GroundGeometryElement::squareMetresPerWidthCode;
}
