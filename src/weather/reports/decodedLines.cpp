#include "weather/reports/decodedLines.h"

#include <algorithm>

namespace {

std::optional<WeatherGroup::Keyword> findWeatherKeyword(std::string_view token) {
    // In the order of the enumeration
    static constexpr std::string_view keywords[] = {"CAVOK", "TEMPO", "INTER", "BECMG", "NOSIG", "TCU", "CB"};
    const auto found = std::ranges::find(keywords, token);
    if (found == std::end(keywords)) return std::nullopt;
    return static_cast<WeatherGroup::Keyword>(found - keywords);
}

/// Decodes the tokens of one line, from left to right.
class GroupDecoder {
public:
    /// `following` is null at the end of the line.
    std::optional<WeatherGroup::Any> decode(const std::string& token, const std::string* following);

private:
    double gustKt_ = -1;
    int visibilityM_ = -1;
};

std::optional<WeatherGroup::Any> GroupDecoder::decode(const std::string& token,
                                                      const std::string* following) {
    using G = WeatherGroup;
    if (token.empty()) return std::nullopt;  // it would pass for a visibility of 0

    // The order matters: 121218 is a period and no visibility, 1212/1318 no temperature.
    if (G::Validity g{}; parseValidity(g.fromDay, g.fromHour, g.toDay, g.toHour, token)) return g;
    if (G::ChangeTime g{}; parseFM(g.day, g.hour, g.minute, token)) return g;
    if (G::Wind g{}; parseWind(g.directionDeg, g.speedKt, gustKt_, token))
        return G::Wind{g.directionDeg, g.speedKt, gustKt_};
    if (G::WindRange g{}; parseVariableWind(g.fromDeg, g.toDeg, token)) return g;
    if (G::Clouds g{}; parseClouds(g.cover, g.heightFt, g.cumulonimbus, token)) return g;
    if (G::ObscuredSky g{}; parseVerticalVisibility(g.verticalVisibilityFt, token)) return g;
    if (const auto keyword = findWeatherKeyword(token)) return *keyword;
    if (G::Probability g{}; parseProbability(g.percent, token)) return g;
    if (G::Temperatures g{}; parseTempAndDewpoint(g.airC, g.dewPointC, token)) return g;
    if (G::Pressure g{}; parseAltimeterSetting(g.hPa, token)) return g;
    if (G::IssueTime g{}; parseIssueTime(g.day, g.hour, g.minute, token)) return g;
    if (G::Weather g{}; parsePhenomena(g.elements, token)) return g;
    if (following && parseVisibility(visibilityM_, token, *following)) return G::Visibility{visibilityM_};
    return std::nullopt;
}

bool isIssueTime(std::string_view token) {
    int day = 0, hour = 0, minute = 0;
    return parseIssueTime(day, hour, minute, token);
}

bool isOfForecast(const WeatherGroup::Any& group) {
    using G = WeatherGroup;
    using enum G::Keyword;
    const auto* const keyword = std::get_if<G::Keyword>(&group);
    return std::holds_alternative<G::Validity>(group) || std::holds_alternative<G::ChangeTime>(group) ||
           std::holds_alternative<G::Probability>(group) ||
           (keyword && (*keyword == TEMPO || *keyword == INTER || *keyword == BECMG));
}

}  // namespace

std::vector<DecodedLine> decodeLines(const AMetarTafBase::Lines& lines) {
    std::vector<DecodedLine> decoded(lines.size());
    for (std::size_t row = 0; row < lines.size(); ++row) {
        const AMetarTafBase::Line& line = lines[row];
        GroupDecoder decoder;
        for (std::size_t i = 0; i < line.size(); ++i) {
            if (line[i] == "RMK") return decoded;
            // A number that ends a forecast is a visibility: PROB30 2310/2318 4000.
            static const std::string end;
            const std::string* const following = i + 1 < line.size() ? &line[i + 1]
                                                 : std::ranges::any_of(decoded[row], isOfForecast) ? &end
                                                                                                   : nullptr;
            const bool isStation = following && isIssueTime(*following);
            if (isStation) continue;
            if (auto group = decoder.decode(line[i], following)) decoded[row].push_back(std::move(*group));
        }
    }
    return decoded;
}
