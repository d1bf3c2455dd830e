/*
 * Builds a table from class name to look, and picks the entry for an airspace. The constructor
 * enters the dark rows and, for the light style, puts the light rows over them, so a class that
 * these leave out keeps its dark look. For some classes find also weighs the lower limit or the
 * airspace's name. Names that are looked up with at(), such as "Default", "RA", "WA" and "CTR",
 * must keep a row, since at() throws when there is none.
 */
#include "renderers/airspace/AirspaceStyle.h"

#include <span>

#include "charts/elements/AirspaceElement.h"
#include "foundation/text/strings.h"
#include "renderers/base/ElementPainter.h"

using namespace irr;

namespace {

// Line widths grow with the screen. 1920 × 1080 has a measure of 1440, which makes a line unit
// 5.46 pixels, and a row with 1.25 units 6.83 pixels wide.
constexpr double lineUnitPerScreenMeasure = 0.0037947;
// The first byte is the alpha: 0x80 is about half opaque.
constexpr u32 controlZoneFill = 0x80ff6b3d, radioZoneFill = 0x80b1cfff;
constexpr bool asStrip = true, inPieces = false, filled = true;

// All classes listed in a row share its look. A row that ends after `joined` takes the defaults
// below, so it isn't filled.
struct ClassRow {
    const char* classes;  // separated by blanks
    const char* picture;
    u32 colour;
    float textureScale;
    float lineUnits;
    bool joined;
    bool fillAtSurface = false;
    u32 fillColour = controlZoneFill;
};

// These rows serve both styles, so a class needs a row here unless "Default" will do in the dark
// style. MRT, for one, has only a light row and falls back to "Default" in the dark.
constexpr ClassRow darkRows[] = {
    {"Default", "airspaceLine", 0xffffffff, 1, 1.0f, asStrip},
    {"A B", "airspaceLine", 0xff339bff, 1, 1.25f, asStrip, filled},
    {"C CTR", "airspaceLine", 0xfff700f7, 1, 1.25f, asStrip, filled},
    {"D", "dashed", 0xff8ac6ff, 1, 1.5f, inPieces, filled},
    {"E DO O OTHER", "airspaceLine", 0xc4404040, 1, 0.9f, asStrip},
    {"F G", "airspaceLine", 0xff004080, 1, 0.9f, asStrip},
    {"WA AA DA", "dashed", 0xffffff00, 1.5f, 1.5f, inPieces},
    {"RA PA TSA TRA", "dashedStrong", 0xffff3c3c, 1.5f, 1.5f, inPieces},
    {"MOA ADIZ", "dashed", 0xffff00ff, 1.5f, 1.5f, inPieces},
    {"NSA", "dashed", 0xffef00b6, 0.5f, 2.14f, inPieces},
    {"RAS", "airspaceLine", 0xc400a5a5, 1, 1.0f, asStrip},
    {"CTA FIS", "dashed", 0xff00c602, 1, 1.25f, inPieces},
    {"FIR UIR", "dashed", 0xff00ffff, 1, 1.0f, inPieces},
    {"RMZ ATZ", "noShadeDashed", 0xff0010b2, 1.5f, 0.9f, inPieces, filled, radioZoneFill},
    {"TMZ", "icaoTMZ", 0xe6101112, 0.6f, 2.0f, inPieces},
    {"PROTECT", "dashed", 0xffc0c0c0, 0.5f, 1.0f, inPieces},
    {"UTA TMA OCA CBA", "airspaceLine", 0xffe0b400, 1, 1.0f, asStrip},
    {"AMA", "airspaceLine", 0xff906b00, 1, 0.9f, asStrip},
    {"AWY", "dashed", 0xffe1e100, 2.5f, 1.0f, inPieces},
    {"TP", "airspaceLine", 0xffaaaaaa, 1, 1.25f, asStrip},
    {"Border", "dashed", 0xff000000, 0.5f, 1.0f, inPieces},
};

/// Where the light styles differ.
constexpr ClassRow lightRows[] = {
    {"A", "icao_CD", 0xffd11a3f, 1, 2.0f, asStrip, filled},
    {"B C D", "icao_CD", 0xff122484, 1, 2.0f, asStrip, filled},
    {"E", "airspaceLine", 0xff001185, 1, 1.0f, asStrip},
    {"CTR", "airspaceLineDashed", 0xff122484, 1, 1.0f, inPieces, filled},
    {"RA PA TRA TSA DA", "icaoRA", 0xffff003a, 2, 2.0f, inPieces},
    {"AA", "airspaceLineDashed", 0xffb80028, 1.5f, 0.9f, inPieces},
    {"FIS", "noShadeDashed", 0xff00c01d, 0.75f, 1.25f, inPieces},
    {"MRT", "airspaceLine", 0xdcb3001b, 1, 0.5f, asStrip},
};

/// Canada's class F tells its use in the name: CYR is restricted, CYA advisory, CYD dangerous.
const char* getUseOfClassF(const std::string& name) {
    // Runs backwards, so the last code in the name wins. "CYR 101" is tried as "101", " 10", "R
    // 1", "YR " and then "CYR", which gives "RA". A name of fewer than three letters skips the
    // loop, so end - 3 can't wrap around.
    for (std::size_t end = name.size(); end >= 3; --end) {
        const std::string_view letters = std::string_view(name).substr(end - 3, 3);
        if (letters == "CYR") return "RA";
        if (letters == "CYA" || letters == "CYD") return "WA";
    }
    return "F";
}

}  // namespace

AirspaceStyle::AirspaceStyle(const ElementPainter& painter, bool light) : light_(light) {
    const auto lineUnit = static_cast<float>(lineUnitPerScreenMeasure * painter.screenMeasure);
    const auto enter = [&](std::span<const ClassRow> rows) {
        for (const ClassRow& row : rows) {
            // Made once per row, so its classes share one loaded texture.
            const ClassStyle style{painter.load(row.picture),
                                   row.colour,
                                   row.textureScale,
                                   row.lineUnits * lineUnit,
                                   row.joined,
                                   row.fillAtSurface,
                                   row.fillColour};
            // Assignment replaces an entry that is there already. With emplace, the dark look
            // would survive the light one.
            for (const std::string& name : parseSeparatedString(row.classes, ' ')) classes_[name] = style;
        }
    };
    enter(darkRows);
    // Has to come second, or the dark rows would overwrite the light ones.
    if (light) enter(lightRows);
}

// The reference points into classes_, which doesn't change after construction. `otherwise` must
// have a row.
const AirspaceStyle::ClassStyle& AirspaceStyle::findOr(const std::string& name, const char* otherwise) const {
    const auto found = classes_.find(name);
    return found != classes_.end() ? found->second : classes_.at(otherwise);
}

const AirspaceStyle::ClassStyle& AirspaceStyle::find(const AirspaceElement& airspace) const {
    const std::string& name = airspace.airspaceClass;
    const bool isControlZone = airspace.beginsAtSurface() && (name == "B" || name == "C" || name == "D");
    // Comes before the lookup by class, because B, C and D have light rows of their own. A class D
    // from the surface gets the dashed "CTR" line, one that begins higher the "icao_CD" band. The
    // dark style goes on to the class's own row.
    if (light_ && isControlZone) return classes_.at("CTR");
    // A RAS looks like the local type taken from its name, and like a plain RAS when that type has
    // no row.
    if (name == "RAS") return findOr(extractRASLocalType(airspace.name), "RAS");
    if (name == "F") return classes_.at(getUseOfClassF(airspace.name));
    return findOr(name, "Default");
}
