/*
 * Turns OpenAir text into airspace elements, one for each "AC" block that has an area, and hands
 * them to a sink. readOpenAir() splits the text into commands and feeds them to one OpenAirReader,
 * which gathers keys and corners until finish() sends them off. An "AC" line has to finish the
 * airspace before it and only then reach read(), because begin() sets the defaults that later
 * lines overwrite. A line that isn't understood is reported by its number, and the rest of the
 * airspace still counts.
 */
#include "packager/openAir.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <regex>
#include <vector>

#include "charts/elements/AirspaceElement.h"
#include "foundation/geo/earth.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"

namespace {

/// Such as "52:12:33 N 014:07:13 E" or "52:12.5N 14:07.2E".
std::optional<ChartPosition> parsePosition(const std::string& text) {
    // Expects capitals. Reading stops at the first E or W, so text behind it is ignored;
    // addArcByEnds() relies on that to get the first of two positions.
    const std::size_t middle = text.find_first_of("NS"), end = text.find_first_of("EW");
    if (middle == text.npos || end == text.npos || end < middle) return std::nullopt;
    const auto parseAngle = [](std::string_view parts, bool isNegative) -> std::optional<double> {
        // The sign lies in the unit, so minutes and seconds pull the same way as the degrees:
        // "52:12:33" in the south is -52 - 12/60 - 33/3600, about -52.209.
        double degrees = 0, unit = isNegative ? -1 : 1;
        for (const std::string& part : parseSeparatedString(parts, ':')) {
            const auto number = parseNumber(stripSpaces(part));
            if (!number) return std::nullopt;
            degrees += *number * unit;
            unit /= 60;
        }
        return parts.empty() ? std::nullopt : std::optional(degrees);
    };
    return makePosition(parseAngle(text.substr(middle + 1, end - middle - 1), text[end] == 'W'),
                        parseAngle(text.substr(0, middle), text[middle] == 'S'));
}

// The place of a row in the table is its rank, which classify() compares by address.
struct ClassRow {
    const char* published;  // separated by blanks
    const char* drawn;
};
// Makes classify() write the word itself: "CTR" stays "CTR".
constexpr const char* asPublished = nullptr;
// Its row comes before that of "OTHER", so an unknown word keeps its rank against those that mean
// nothing special.
constexpr std::string_view anyOtherWord = "?";

/// Of the two words that tell what an airspace is, its class and its type, the one that stands first here
/// counts. Types with rules of their own come before the classes, those that only name a place behind them.
constexpr ClassRow classRows[] = {
    {"P GP", "PA"},
    {"R TFR OFR", "RA"},
    {"Q", "DA"},
    {"WARNING", "WA"},
    {"ALERT ASRA", "AA"},
    {"MTA", "MOA"},
    {"PA RA DA WA AA MOA NSA TSA TRA ADIZ", asPublished},
    {"A B C D", asPublished},  // who may enter these may enter a TMZ or RMZ
    {"TMZ RMZ", asPublished},
    {"GSEC", "AA"},
    {"E F", asPublished},
    {"ATZ MATZ HTZ", "ATZ"},  // often of class G, and yet not free to enter
    {"TIZ TIA", "RMZ"},
    {"MTR", "MOA"},
    {"G CTR TMA CTA UTA OCA CBA AWY FIS FIR UIR RAS TP AMA PROTECT O DO", asPublished},
    {"LTA", "CTA"},
    {"? N NOTAM", "AA"},
    {"UNC UNCLASSIFIED OTHER NONE W ACCSEC VFRSEC VFRR TRZ", "OTHER"},
};

// Compares whole words, so "R" isn't found in "TFR". An unknown word gives the end of the table,
// which must not be read from.
const ClassRow* findClassRow(std::string_view word) {
    return std::ranges::find_if(classRows, [word](const ClassRow& row) {
        return std::ranges::count(parseSeparatedString(row.published, ' '), word) > 0;
    });
}

// Flight levels are in feet as well: "FL 95" is 9500 with the reference FL.
struct Limit {
    int feet;
    AirspaceElement::AltitudeReference reference;
};

/// Such as "2500ft MSL", "2.500ft", "450 m AGL", "FL 95", "8500ft STD", "GND" or "UNLIM". Nothing when
/// anything else stands there.
std::optional<Limit> parseLimit(const std::string& text) {
    // Matches only before exactly three digits: "2.500" becomes 2500, while "2.5" keeps its
    // fraction.
    static const std::regex thousandsSeparator("[.,'](?=[0-9]{3}(?![0-9]))");
    std::string rest =
        std::regex_replace(replaceString(convertStringToUpper(text), " ", ""), thousandsSeparator, "");
    // Cuts out the first word of the list that occurs, and tells whether there was one. Longer
    // words must stand before those they contain: with "UNL" first, "UNLIMITED" would leave
    // "IMITED" and be refused.
    const auto take = [&rest](std::initializer_list<const char*> words) {
        for (const char* word : words) {
            const std::size_t place = rest.find(word);
            if (place == rest.npos) continue;
            rest.erase(place, std::string_view(word).size());
            return true;
        }
        return false;
    };
    if (take({"UNLIMITED", "UNLIM", "UNLTD", "UNL"}))
        return rest.empty() ? std::optional(Limit{AirspaceElement::noLimit, AirspaceElement::MSL})
                            : std::nullopt;
    // Has to come before the units, or the "F" of "FL" would pass for feet. "STD" is looked for
    // even after "FL", so that it can't stay behind and spoil the number.
    const bool isLevel = take({"FL"}), isPressureAltitude = take({"STD"}) || isLevel,
               isAboveGround = take({"GND", "AGL", "ASFC", "SFC"});
    // These must be gone before metres are looked for, since "MSL" has an "M" too. The result
    // isn't needed: sea level is what remains without another reference.
    take({"AMSL", "MSL", "ASL", "ALT", "QNH"});
    const bool isInMetres = !take({"FEET", "FT", "F"}) && take({"M"});
    // "450 m AGL" is down to "450" by now and gives 450 / 0.3048, about 1476 ft.
    const double unitFt = isLevel ? 100 : isInMetres ? 1 / metresPerFoot : 1;
    constexpr double highestFt = 100000;
    const double feet = rest.empty() && isAboveGround ? 0 : parseNumber(rest).value_or(NAN) * unitFt;
    // Negated so that NaN, which stands for text that is no number, fails as well. The bound also
    // keeps the rounded value within an int.
    if (!(std::abs(feet) <= highestFt)) return std::nullopt;
    return Limit{static_cast<int>(std::lround(feet)), isPressureAltitude ? AirspaceElement::FL
                                                      : isAboveGround    ? AirspaceElement::AGL
                                                                         : AirspaceElement::MSL};
}

class OpenAirReader {
public:
    explicit OpenAirReader(const ElementSink& sink) : sink_(sink) {}

    /// False for a line that it doesn't understand.
    bool read(const std::string& command, const std::string& rawText) {
        // The name keeps its case. The line then runs on to the last return, which accepts it.
        if (command == "AN") airspace_.set("", "name", rawText);
        const std::string text = convertStringToUpper(rawText);
        if (command == "AC") return begin(text);
        if (command == "AY") return classify(text);
        if (command == "AH") return setLimit("Top", "mslReferenceTop", text);
        if (command == "AL") return setLimit("Bot", "mslReferenceBottom", text);
        if (command == "V") return setVariable(replaceString(text, " ", ""));
        if (command == "DP") return addCorner(text);
        // A circle is an arc once round: "5" becomes "5,0,360".
        if (command == "DC") return addArcByAngles(text + ",0,360");
        if (command == "DA") return addArcByAngles(text);
        if (command == "DB") return addArcByEnds(text);
        return command.starts_with('A') || command.starts_with('S');  // labels, radio, times and colours
    }

    /// False when the airspace has no area; it is then left out.
    bool finish() {
        for (std::size_t i = 0; i < corners_.size(); ++i)
            setPosition(airspace_, std::to_string(i), corners_[i]);
        airspace_.set("", "VCount", std::to_string(corners_.size()));
        airspace_.set("", "Type", "AIRSPACE");
        const bool isArea = corners_.size() >= 3;
        if (isArea) sink_(airspace_);
        // Cleared even when nothing was sent, so that no key or corner of a skipped airspace gets
        // into the next one.
        airspace_ = {};
        corners_.clear();
        return isArea;
    }

private:
    bool begin(const std::string& openAirClass) {
        isClockwise_ = true;
        setLimit("Bot", "mslReferenceBottom", "GND");
        setLimit("Top", "mslReferenceTop", "UNL");
        // Ranks behind all rows, so the word of the "AC" line is entered whatever it is.
        classRow_ = std::end(classRows);
        return classify(openAirClass);
    }

    /// By its class, then its type.
    bool classify(const std::string& word) {
        const ClassRow* row = findClassRow(word);
        const bool isKnown = row != std::end(classRows);
        if (!isKnown) row = findClassRow(anyOtherWord);
        // Only a better rank replaces the class: after "D", an "R" makes it "RA", while "TMZ"
        // changes nothing. An unknown word is entered as "AA", not as itself.
        if (row < classRow_) airspace_.set("", "Class", row->drawn ? row->drawn : word);
        classRow_ = std::min(classRow_, row);
        return isKnown;
    }

    /// Leaves the cautious one of begin() when the text isn't understood.
    bool setLimit(const char* key, const char* referenceKey, const std::string& text) {
        const auto limit = parseLimit(text);
        if (!limit) return false;
        airspace_.set("", key, std::to_string(limit->feet));
        airspace_.set("", referenceKey, std::to_string(limit->reference));
        return true;
    }

    bool setVariable(const std::string& text) {
        if (text.starts_with("D=")) isClockwise_ = text.find('-') == text.npos;
        // A centre that can't be read also clears the old one, so the arcs after it are refused
        // instead of drawn round another place.
        if (text.starts_with('X'))
            return (centre_ = parsePosition(text.substr(text.find('=') + 1))).has_value();
        return true;
    }

    bool addCorner(const std::string& text) {
        const auto corner = parsePosition(text);
        if (corner) corners_.push_back(*corner);
        return corner.has_value();
    }

    /// Radius in nautical miles, first and last bearing.
    bool addArcByAngles(const std::string& text) {
        double radius = 0, from = 0, to = 0;
        const bool isWhole = std::sscanf(text.c_str(), "%lf ,%lf ,%lf", &radius, &from, &to) == 3;
        // sscanf() accepts "nan" and "inf" as numbers; one of them is enough to make the sum not
        // finite. addArc() relies on the centre being there.
        if (!centre_ || !isWhole || !std::isfinite(radius + from + to)) return false;
        return addArc(radius * metresPerNauticalMile, radius * metresPerNauticalMile, from, to);
    }

    bool addArcByEnds(const std::string& text) {
        const std::size_t comma = text.find(',');
        // Without a comma, npos + 1 is 0 and the whole text is read again, which does no harm as
        // the next line refuses it.
        const auto first = parsePosition(text), last = parsePosition(text.substr(comma + 1));
        if (!centre_ || comma == text.npos || !first || !last) return false;
        // X points east and Z north, so atan2(X, Z) is the bearing, clockwise from north.
        const auto from = ChartPosition2Vector3df64(*centre_, *first),
                   to = ChartPosition2Vector3df64(*centre_, *last);
        return addArc(from.getLength(), to.getLength(), std::atan2(from.X, from.Z) * degreesPerRadian,
                      std::atan2(to.X, to.Z) * degreesPerRadian);
    }

    /// The radius goes from the first to the last, so that the arc meets both ends. Equal bearings make a
    /// circle. False, and nothing is added, when it leaves the earth.
    bool addArc(double firstRadius, double lastRadius, double fromDeg, double toDeg) {
        constexpr double longestStepDeg = 5;
        // Clockwise from 350 to 10 is a sweep of 20: 4 steps and 5 corners.
        double sweep = Angle0to360(isClockwise_ ? toDeg - fromDeg : fromDeg - toDeg);
        const bool isCircle = sweep == 0;
        if (isCircle) sweep = 360;
        // Rounded up, so that no step is wider than 5°. The sweep is above 0 here, which leaves at
        // least one step to divide by.
        const int steps = static_cast<int>(std::ceil(sweep / longestStepDeg));
        const std::size_t cornersBefore = corners_.size();
        // A circle has 72 steps and leaves out corner 0, which would lie on the last one.
        for (int i = isCircle ? 1 : 0; i <= steps; ++i) {
            const double share = static_cast<double>(i) / steps,
                         radius = std::lerp(firstRadius, lastRadius, share);
            const double bearing = (fromDeg + (isClockwise_ ? sweep : -sweep) * share) / degreesPerRadian;
            ChartPosition corner = Vector3df642ChartPosition(
                *centre_, {radius * std::sin(bearing), 0, radius * std::cos(bearing)});
            corner.longitude = Angle180(corner.longitude);
            corners_.push_back(corner);
            if (isOnEarth(corner)) continue;
            // Takes back the corners of this arc alone; those of earlier lines stay.
            corners_.resize(cornersBefore);
            return false;
        }
        return true;
    }

    // Only a reference, so the sink has to outlive the reader.
    const ElementSink& sink_;
    IniFile airspace_;
    const ClassRow* classRow_ = std::end(classRows);
    std::vector<ChartPosition> corners_;
    std::optional<ChartPosition> centre_;
    bool isClockwise_ = true;
};

}  // namespace

void readOpenAir(const Source& source, const ElementSink& sink) {
    OpenAirReader reader(sink);
    int number = 0, begun = 0;
    bool isTerrain = false;  // rivers and the like, up to the next airspace
    // An airspace is reported under the line of its "AC". Before the first one and after terrain,
    // begun is 0 and there is nothing to report.
    const auto finish = [&] {
        if (!reader.finish() && begun > 0)
            source.complain(begun, "an airspace of fewer than three points, skipped");
    };
    // Pairs go first, or each "\r\n" would become two line ends and the reported line numbers
    // would be too high.
    const std::string text = replaceString(replaceString(source.bytes, "\r\n", "\n"), "\r", "\n");
    for (const std::string& rawLine : parseSeparatedString(text, '\n')) {
        ++number;
        const std::string line = stripSpaces(replaceString(rawLine.substr(0, rawLine.find('*')), "\t", " "));
        const std::string word = line.substr(0, line.find(' ')), command = convertStringToUpper(word);
        if (command == "AC" || command == "TO" || command == "TC") {
            finish();
            isTerrain = command != "AC";
            begun = isTerrain ? 0 : number;
        }
        if (isTerrain || line.empty() || reader.read(command, stripSpaces(line.substr(word.size()))))
            continue;
        source.complain(number, command == "AL"   ? "not understood, taken as the ground"
                                : command == "AH" ? "not understood, taken as without end"
                                : command == "AC" || command == "AY"
                                    ? "not understood, an alert area unless its class or type tells more"
                                    : "not understood, skipped");
    }
    // The last airspace has no "AC" behind it that would finish it.
    finish();
}
