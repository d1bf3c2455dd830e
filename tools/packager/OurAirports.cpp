/*
 * Turns tables of airports, runways, frequencies and radio aids into chart elements. read tells
 * the kind of a table by its headings and passes its lines to one of four add methods, which only
 * collect. finish then joins runways and frequencies to their airports by the key of the airport
 * table, not by the identifier shown, and hands the results to the sink. Tables may come in any
 * order, but all of them must be in before finish: other names, labels of stations and true
 * directions depend on what the other lines and tables hold.
 */
#include "packager/OurAirports.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/CSVParser.h"
#include "foundation/text/strings.h"

/// The current line of a table.
class OurAirports::Row {
public:
    // One row serves for the whole table: it keeps a reference to the parser, so what it returns
    // changes with each line parsed, and the parser must outlive it.
    Row(std::string_view headings, const CSVParser& parser) : parser_(parser) {
        for (const std::string& heading : parseSeparatedString(headings, ','))
            headings_.push_back(replaceString(replaceString(heading, "\"", ""), "\r", ""));
    }

    bool has(std::string_view heading) const { return std::ranges::count(headings_, heading) > 0; }
    // The lookup below takes a field by the place of its heading and does not check how long the
    // line is. So read asks this first.
    bool isWhole() const { return parser_.getFieldCount() >= headings_.size(); }

    /// Empty without that column.
    std::string operator[](std::string_view heading) const {
        const auto column = std::ranges::find(headings_, heading);
        return column == headings_.end() ? "" : parser_.getCurrentCSVLine()[column - headings_.begin()];
    }
    std::optional<double> getNumber(std::string_view heading) const { return parseNumber((*this)[heading]); }
    /// The first columns, which no other row has, and which the next edition leaves as they are.
    std::string getKey() const {
        // The comma after each field keeps "1", "23" apart from "12", "3".
        std::string key;
        for (const std::string& field : parser_.getCurrentCSVLine() | std::views::take(3)) key += field + ',';
        return key;
    }
    std::optional<ChartPosition> getPosition(const std::string& prefix = "") const {
        return makePosition(getNumber(prefix + "longitude_deg"), getNumber(prefix + "latitude_deg"));
    }

private:
    const CSVParser& parser_;
    std::vector<std::string> headings_;
};

namespace {

const std::string endPrefixes[] = {"le_", "he_"};

std::string flag(bool isSet) { return isSet ? "1" : "0"; }

// Finds the words anywhere in the text, in either case. The words themselves must be in capitals,
// as only the text is converted.
bool hasAnyOf(const std::string& text, std::initializer_list<const char*> words) {
    const std::string upper = convertStringToUpper(text);
    return std::ranges::any_of(words, [&](const char* word) { return upper.find(word) != upper.npos; });
}

// The first match wins, so a mixed surface counts as its hardest part: "ASPH/TURF" is SOLID, and
// "TURF/GRAVEL" is GRASS.
const char* findSurface(const std::string& surface) {
    if (hasAnyOf(surface, {"ASP", "CON", "PEM", "BIT", "TAR"})) return "SOLID";
    if (hasAnyOf(surface, {"TURF", "GRS", "GRAS", "GRE", "SOD"})) return "GRASS";
    if (hasAnyOf(surface, {"GVL", "GRV", "GRAV", "DIRT", "EARTH", "SAND"})) return "CRACKED";
    return hasAnyOf(surface, {"WAT"}) ? "WATER" : "UNKNOWN";
}

/// In degrees: 270 of "27L", 75 of "N75E", 45 of "NE", and of "NEL" beside "NER".
double findDirection(const std::string& designator) {
    static const std::vector<std::string> points{"N", "NNE", "NE", "ENE", "E", "ESE", "SE", "SSE",
                                                 "S", "SSW", "SW", "WSW", "W", "WNW", "NW", "NNW"};
    const bool fromNorth = designator.starts_with('N');
    if (fromNorth || designator.starts_with('S')) {
        // "S75W" has 75 aside, -75 eastwards, and so 180 + 75 = 255. Without a number above 0
        // after the first letter, the name goes on to the compass points below.
        const int aside = convertStringTo<int>(designator.substr(1));
        const int eastwards = designator.ends_with('W') ? -aside : aside;
        if (aside > 0) return Angle0to360(fromNorth ? eastwards : 180 - eastwards);
    }
    // Drops letters from the end until a point fits: "NEL" becomes "NE", the third of 16 points,
    // at 2 * 22.5 = 45. Of "27L" nothing is left, and its number decides.
    for (std::string name = designator; !name.empty(); name.pop_back())
        if (const auto point = std::ranges::find(points, name); point != points.end())
            return 360.0 / points.size() * (point - points.begin());
    constexpr int highestNumber = 36;
    const int number = convertStringTo<int>(designator);
    return number > highestNumber ? number : 10.0 * number;  // assault strips are named in degrees
}

/// As it is painted: "06L" of "6L". Empty without a letter or digit.
std::string writeDesignator(const std::string& name) {
    const auto isDigit = [&name](std::size_t i) {
        return i < name.size() && name[i] >= '0' && name[i] <= '9';
    };
    if (name.find_first_not_of("-.") == name.npos) return "";
    // Looking past the end counts as no digit, so a bare "6" becomes "06" as well. "27", "161" and
    // "NE" stay as they are.
    return isDigit(0) && !isDigit(1) ? "0" + name : name;
}

/// The tables hold the ends of the pavement. Displacements that leave nothing between them are wrong.
void moveThresholds(Runway& runway, const std::array<double, 2>& inwardsFt) {
    if (!runway.hasAnyThreshold()) return;
    // With a single threshold there is nothing to measure, so the length in the table has to do.
    const double metres = runway.hasBothThresholds()
                              ? calcDistance2(runway.ends[0].threshold, runway.ends[1].threshold)
                              : runway.lengthFt * metresPerFoot;
    // Both ends stay where they are if, say, 2000 and 1500 ft are to come off 3000 ft. Written as
    // a negation, this also turns back when a value is not a number.
    if (!((inwardsFt[0] + inwardsFt[1]) * metresPerFoot < metres)) return;
    for (const int end : {0, 1}) {
        double course = 0;
        selectRunwayDirection(runway, end == 0, course);
        const double radians = course / degreesPerRadian, inwards = inwardsFt[end] * metresPerFoot;
        ChartPosition& threshold = runway.ends[end].threshold;
        // East is the sine and north the cosine: a course of 90 moves the threshold due east. An
        // end without a threshold is moved, too, but addRunway does not write it.
        threshold = Vector3df642ChartPosition(threshold,
                                              {std::sin(radians) * inwards, 0, std::cos(radians) * inwards});
        threshold.longitude = Angle180(threshold.longitude);
    }
}

}  // namespace

bool OurAirports::read(const Source& table, RepeatedSources& repeated) {
    CSVParser parser(',');
    const Row row(std::string_view(table.bytes).substr(0, table.bytes.find('\n')), parser);
    // The first heading found in the table decides, whatever the table is called. The add methods
    // share a contract: false makes read complain about the line, so they return true also for a
    // line they leave out on purpose.
    static constexpr std::pair<const char*, bool (OurAirports::*)(const Row&)> kinds[] = {
        {"le_ident", &OurAirports::addRunway},
        {"frequency_mhz", &OurAirports::addFrequency},
        {"frequency_khz", &OurAirports::addRadioAid},
        {"municipality", &OurAirports::addAirport}};
    const auto kind = std::ranges::find_if(kinds, [&row](const auto& each) { return row.has(each.first); });
    if (kind == std::end(kinds)) return false;
    const auto& [heading, add] = *kind;
    int line = 0;
    // The parser completes a line at its line break, so a last line without one gets it here.
    for (const char character : table.bytes + (table.bytes.ends_with('\n') ? "" : "\n")) {
        if (character == '\n') ++line;
        if (!parser.parse(character)) continue;
        // The order matters: a line that is too short must not reach the add method. The heading
        // goes in front of the key because lines of different tables may begin alike.
        if (row.isWhole() && (this->*add)(row))
            repeated.add(heading + row.getKey());
        else
            table.complain(line, "a value is missing or wrong, skipped");
    }
    return true;
}

bool OurAirports::addAirport(const Row& row) {
    const auto position = row.getPosition();
    if (!position || row["ident"].empty()) return false;
    // Left out on purpose, so without a complaint.
    if (hasAnyOf(row["name"], {"[DUPLICATE]", "(DUPLICATE)"})) return true;
    // The key is an older code of some fields, and made up for those that had none when they were entered.
    const std::string key = row["ident"];
    std::string identifier = key;
    // From the weakest to the strongest, since a later code replaces an earlier one: with all
    // three present, icao_code wins.
    for (const char* better : {"local_code", "gps_code", "icao_code"})
        if (!row[better].empty()) identifier = row[better];
    if (key.size() == identifier.size() + 1 && key.ends_with(identifier))
        identifier = key;  // with the country's letter, as in weather reports: "K05U" of "05U"

    RemarksExtension extension;
    if (!row["iata_code"].empty()) extension[remarkKeys::iataCode] = row["iata_code"];
    const bool hasPadOnly = row["type"] == "heliport" || row["type"] == "balloonport";
    if (row["type"] == "seaplane_base") extension[remarkKeys::onWater] = "1";
    // Not of all its strips and heliports: a search lists no more than 100 names that begin alike.
    const std::string town = row["icao_code"].empty() ? "" : row["municipality"],
                      townInWords = replaceString(town, "-", " ");
    // The set drops spellings that turn out the same. "St.-Denis" gives three: itself, "St. Denis"
    // and "St Denis".
    for (const std::string& name :
         std::set{row["gps_code"], row["local_code"], town, townInWords, replaceString(townInWords, ".", "")})
        if (!name.empty() && name != identifier) extension[remarkKeys::otherNames] += name + ",";
    // Only collected here. Whether a keyword is the code of another field is known once all
    // airports are read, so makeRemark sorts them out during finish. The key is among them, so
    // that the field can still be found by it when it shows a better code.
    std::string keywords = key;
    if (row["type"] != "closed") {  // the keywords of closed fields are mostly those of their successors
        keywords += "," + row["keywords"];
        identifiers_.insert({identifier, row["gps_code"], row["local_code"], row["iata_code"]});
    }
    // The key stays beside the identifier shown, because the tables of runways and frequencies
    // refer to the airport by it.
    airports_.push_back({key,
                         Keys{{"Type", "AIRPORT"},
                              {"Long", formatNumber(position->longitude)},
                              {"Lat", formatNumber(position->latitude)},
                              {"Ident", identifier},
                              {"Name", row["name"]},
                              {"Ele", formatNumber(row.getNumber("elevation_ft").value_or(-6000))},
                              {"Clsd", flag(row["type"] == "closed")},
                              {"Heli", flag(hasPadOnly)},
                              {"Gldr", flag(hasAnyOf(row["name"], {"GLID", "SEGELFLUG", "ULTRALIGHT"}))},
                              {"Military", flag(hasAnyOf(row["name"], {"AIR BASE", "AIR FORCE", "NAVAL"}))},
                              {"TPAlt", "-1"},
                              {"Accuracy", "3"}},
                         row["municipality"], extension, keywords});
    return true;
}

// Adds the keywords to the other names, except those longer than three characters that are codes
// of a field still open. Otherwise the name of one field would lead to another as well. It works
// on a copy of the extension, so finish leaves the collected airports unchanged.
std::string OurAirports::makeRemark(const PackedAirport& airport) const {
    constexpr std::size_t cityCodeLength = 3;  // "PAR" means Paris, though a strip in Mexico has it, too
    RemarksExtension extension = airport.extension;
    for (const std::string& keyword : parseSeparatedString(airport.keywords, ',')) {
        const std::string name = stripSpaces(keyword);
        const bool isTaken = name.size() > cityCodeLength && identifiers_.contains(name);
        if (!name.empty() && !isTaken && name != airport.keys.at("Ident"))
            extension[remarkKeys::otherNames] += name + ",";
    }
    return addExtensionsToRemark(airport.municipality, extension);
}

Runway OurAirports::survey(const Row& row) {
    Runway runway;
    runway.lengthFt = convertStringTo<int>(row["length_ft"]);
    runway.accuracy = GOOD_ACCURACY;
    std::array<double, 2> displacedFt{};
    for (const int end : {0, 1}) {
        const auto position = row.getPosition(endPrefixes[end]);
        runway.ends[end].threshold = position.value_or(ChartPosition());
        runway.ends[end].hasThreshold = position.has_value();
        // A negative displacement would move the threshold outwards, off the pavement, and counts
        // as none.
        displacedFt[end] =
            std::max(0.0, row.getNumber(endPrefixes[end] + "displaced_threshold_ft").value_or(0));
    }
    double direction = 0;
    // From the weakest source to the strongest: the name counts only if the thresholds give no
    // direction, the heading of the high end goes before both, turned round from 270 to 90, and
    // that of the low end before everything.
    if (!selectRunwayDirection(runway, true, direction)) direction = findDirection(row["le_ident"]);
    if (const auto heading = row.getNumber("he_heading_degT")) direction = Angle0to360(*heading + 180);
    direction = row.getNumber("le_heading_degT").value_or(direction);
    runway.directionDeg = static_cast<int>(std::lround(direction));
    // Has to come before the thresholds move, while they still mark the ends of the pavement. With
    // 500 ft displaced at either end of 5000 ft, they would lie only 4000 ft apart and no longer
    // fit the length.
    checkPosLengthAccuracy(runway);
    moveThresholds(runway, displacedFt);
    return runway;
}

bool OurAirports::addRunway(const Row& row) {
    // A runway without an airport is a fault in the table and gets a complaint. The closed ones
    // and helipads below are passed over silently.
    if (row["airport_ident"].empty()) return false;
    if (row["closed"] == "1" || row["le_ident"].starts_with('H')) return true;  // neither is for aeroplanes
    const Runway runway = survey(row);
    Keys keys{{"Type", findSurface(row["surface"])},
              {"Len", row["length_ft"]},
              {"Width", row["width_ft"]},
              {"Dir", std::to_string(runway.directionDeg)},
              {"TP0", "2"},
              {"TP1", "2"},
              {"Light", row["lighted"]},
              {"Accuracy", std::to_string(runway.accuracy)}};
    for (const int end : {0, 1}) {
        const std::string number = std::to_string(end);
        keys["Name" + number] = writeDesignator(row[endPrefixes[end] + "ident"]);
        keys["Ele" + number] = row[endPrefixes[end] + "elevation_ft"];
        // Name and elevation are written even without a position, but no coordinates: the
        // threshold then holds just a default.
        if (!runway.hasThreshold(end == 0)) continue;
        keys["Long" + number] = formatNumber(runway.ends[end].threshold.longitude);
        keys["Lat" + number] = formatNumber(runway.ends[end].threshold.latitude);
    }
    // A direction from two positions or a given heading is true already, and turning it again
    // would spoil it.
    const bool isSurveyed =
        runway.hasBothThresholds() || row.getNumber("le_heading_degT") || row.getNumber("he_heading_degT");
    // "13" and "161" are magnetic, "13T" is true, and "NE" too coarse to matter.
    const bool isMagnetic = convertStringTo<int>(row["le_ident"]) > 0 && !row["le_ident"].ends_with('T');
    // Only marked here, as the variations come with the radio aids, whose table may be read later.
    // An airport may have several runways under its key.
    runways_.emplace(row["airport_ident"], PackedRunway{std::move(keys), isMagnetic && !isSurveyed});
    return true;
}

bool OurAirports::addFrequency(const Row& row) {
    const auto mhz = row.getNumber("frequency_mhz");
    // The upper limit keeps the product below within 1e9, which fits a long of 32 bits, too.
    // Rounding matters there: 118.005 MHz has no exact binary form, and cutting off could give
    // 118004 kHz.
    if (!mhz || *mhz <= 0 || *mhz > 1e6) return false;
    stations_[row["airport_ident"]].push_back({row["type"], row["description"], std::lround(*mhz * 1000)});
    // Counts airports, not lines: a station listed twice at one airport adds nothing. getLabel
    // relies on finding each description here.
    served_[row["description"]].insert(row["airport_ident"]);
    return true;
}

bool OurAirports::addRadioAid(const Row& row) {
    const auto position = row.getPosition();
    const int khz = convertStringTo<int>(row["frequency_khz"]);
    if (!position || khz <= 0) return false;
    const std::string kind = row["type"], usage = row["usageType"];
    // Before the test for a lone DME, so that its variation still helps to turn runways.
    if (const auto variation = row.getNumber("magnetic_variation_deg"))
        variations_.push_back(
            {calcVectorFromChartPositionf64(position->longitude, position->latitude), *variation});
    if (kind == "DME") return true;  // the chart has no element for one that stands alone
    Keys aid{{"Long", formatNumber(position->longitude)},
             {"Lat", formatNumber(position->latitude)},
             {"Ident", row["ident"]},
             {"Name", row["name"]},
             {"highAltUsage", flag(usage == "HI" || usage == "BOTH")},
             {"lowAltUsage", flag(usage != "HI")},
             {"magneticVariation", formatNumber(row.getNumber("magnetic_variation_deg").value_or(-2000))}};
    // An NDB keeps its kHz whole. Anything else is written as a VOR, with its frequency split:
    // 117050 gives 117 and 50, without a leading zero.
    if (kind.starts_with("NDB"))
        aid.insert({{"Type", "NDB"}, {"Freq", std::to_string(khz)}});
    else
        aid.insert({{"Type", "VOR"},
                    {"VORType", replaceString(kind, "-", "")},
                    {"MHZ", std::to_string(khz / 1000)},
                    {"KHZ", std::to_string(khz % 1000)},
                    {"Tacan", row["dme_channel"]}});
    radioAids_.push_back(std::move(aid));
    return true;
}

std::string OurAirports::getLabel(const Station& station) const {
    // The information service of a whole region is listed at its airports as if it were their own.
    constexpr std::size_t fewestInRegion = 3;
    // An information service heard at three airports or more is regional. At one or two it keeps
    // the label of its kind. The counts are complete only when all frequencies have been read, so
    // this must wait for finish.
    if (hasAnyOf(station.name, {" INFO", " FIS"}) && !hasAnyOf(station.name, {"AFIS"}) &&
        served_.at(station.name).size() >= fewestInRegion)
        return "FIS";
    static const std::map<std::string, std::string> labels{
        {"UNIC", "UNICOM"},      {"ATF", "CTAF"},     {"TFC", "CTAF"},   {"MF", "MF/CTAF"},
        {"INFORMATION", "INFO"}, {"FIS", "AFIS/FIS"}, {"A/D", "APP/DEP"}};
    // Looked up in capitals, but a kind that is not in the list keeps its own spelling.
    const auto known = labels.find(convertStringToUpper(station.kind));
    return known == labels.end() ? station.kind : known->second;
}

void OurAirports::addFrequencies(IniFile& airport, const std::vector<Station>& stations) const {
    std::map<std::string, std::vector<long>> groups;
    for (const Station& station : stations) {
        // Grouped by label, not by kind: "ATF" and "TFC" share one CTAF section, and a frequency
        // that both have is listed once.
        std::vector<long>& group = groups[getLabel(station)];
        if (std::ranges::count(group, station.khz) == 0) group.push_back(station.khz);
    }
    int count = 0;
    bool isTowered = false;
    for (const auto& [name, frequencies] : groups) {
        const std::string section = "Freq" + std::to_string(count++);
        airport.set(section, "Name", name);
        airport.set(section, "Count", std::to_string(frequencies.size()));
        for (std::size_t i = 0; i < frequencies.size(); ++i) {
            airport.set(section, "MHZ" + std::to_string(i), std::to_string(frequencies[i] / 1000));
            airport.set(section, "KHZ" + std::to_string(i), std::to_string(frequencies[i] % 1000));
        }
        // Judged by the labels, so one group named "TWR" or "Tower" is enough.
        isTowered = isTowered || hasAnyOf(name, {"TWR", "TOWER"});
    }
    airport.set("", "FreqCnt", std::to_string(count));
    airport.set("", "Towered", flag(isTowered));
}

void OurAirports::turnToTrueNorth(IniFile& airport, const std::string& runway) const {
    const double longitude = airport.getDouble("", "Long"), latitude = airport.getDouble("", "Lat");
    // In the Canadian Arctic, where compasses fail, numbers are true even without a T.
    if (latitude > 64 && longitude > -120 && longitude < -60) return;
    const auto place = calcVectorFromChartPositionf64(longitude, latitude);
    // Squared distances suffice to find the nearest aid and spare a root for each. The real
    // distance is needed only for the limit below.
    const auto nearest = std::ranges::min_element(
        variations_, {}, [&place](const Variation& aid) { return aid.place.getDistanceFromSQ(place); });
    constexpr double farthestMetres = 400'000;
    // The test for an empty list comes first, as there would be nothing to dereference. Without an
    // aid within 400 km, the direction stays magnetic.
    if (nearest == variations_.end() || calcDistance(nearest->place, place) > farthestMetres) return;
    // East counts as positive: 130 with a variation of 10 becomes 140, and with -12 it becomes
    // 118. The magnetic value is kept for the name below, since "Dir" is overwritten.
    const int magneticDeg = airport.getInt(runway, "Dir");
    airport.set(runway, "Dir", std::to_string(std::lround(Angle360(magneticDeg + nearest->eastDeg))));
    // A missing name would be made from the true direction.
    if (airport.get(runway, "Name1").empty()) airport.set(runway, "Name1", dir2Label(magneticDeg + 180));
}

void OurAirports::finish(const ElementSink& sink) const {
    for (const PackedAirport& packed : airports_) {
        const std::string& key = packed.key;
        IniFile airport;
        // These keys come first: turnToTrueNorth reads the position of the airport from them.
        airport.setSection("", packed.keys);
        airport.set("", "Rem", makeRemark(packed));
        int count = 0;
        // Runways whose key matches no airport, such as those of one left out as a duplicate, are
        // never written. An airport without runways gets a count of 0.
        for (auto [runway, end] = runways_.equal_range(key); runway != end; ++runway) {
            const std::string section = "Run" + std::to_string(count++);
            airport.setSection(section, runway->second.keys);
            // After the section is set, because the direction is read from it and replaced there.
            // The collected runways stay as they are.
            if (runway->second.isMagnetic) turnToTrueNorth(airport, section);
        }
        airport.set("", "RunCnt", std::to_string(count));
        if (const auto stations = stations_.find(key); stations != stations_.end())
            addFrequencies(airport, stations->second);
        sink(airport);
    }
    for (const Keys& keys : radioAids_) {
        IniFile aid;
        aid.setSection("", keys);
        sink(aid);
    }
}
