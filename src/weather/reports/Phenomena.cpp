#include "weather/reports/Phenomena.h"

#include <algorithm>
#include <span>

namespace {

struct PhenomenonName {
    std::string_view code, phrase;
};

constexpr PhenomenonName intensityNames[] = {
    {"-", "light"}, {"", "moderate"}, {"+", "heavy"}, {"VC", "in vicinity"}, {"RE", "recent"}};
constexpr PhenomenonName descriptorNames[] = {
    {"MI", "shallow"}, {"PR", "partial"},      {"BC", "patches"},  {"DR", "low drifting"}, {"BL", "blowing"},
    {"SH", "shower"},  {"TS", "thunderstorm"}, {"FZ", "freezing"}, {"WS", "wind shear"}};
constexpr PhenomenonName precipitationNames[] = {
    {"DZ", "drizzle"},     {"RA", "rain"},         {"SN", "snow"},
    {"SG", "snow grains"}, {"IC", "ice crystals"}, {"PL", "ice pellets"},
    {"GR", "hail"},        {"GS", "small hail"},   {"UP", "unknown precipitation"}};
constexpr PhenomenonName obscurationNames[] = {
    {"BR", "mist"}, {"FG", "fog"},  {"FU", "smoke"}, {"VA", "volcanic ash"}, {"DU", "widespread dust"},
    {"SA", "sand"}, {"HZ", "haze"}, {"PY", "spray"}};
constexpr PhenomenonName otherNames[] = {{"PO", "dust/sand whirls"},
                                         {"SQ", "squalls"},
                                         {"FC", "funnel cloud tornado waterspout"},
                                         {"SS", "sandstorm"},
                                         {"DS", "duststorm"}};

/// By Phenomena::Kind.
constexpr std::span<const PhenomenonName> phenomenonNames[] = {
    intensityNames, descriptorNames, precipitationNames, obscurationNames, otherNames};

PhenomenonName getPhenomenonName(const Phenomena::Data& element) {
    if (element.kind < 0 || element.kind >= std::ssize(phenomenonNames)) return {};
    const auto names = phenomenonNames[element.kind];
    return element.index >= 0 && element.index < std::ssize(names) ? names[element.index] : PhenomenonName{};
}

}  // namespace

std::string_view Phenomena::Data::getTranslation() const { return getPhenomenonName(*this).phrase; }

bool Phenomena::Data::isOneOf(std::initializer_list<std::string_view> codes) const {
    return std::ranges::find(codes, getPhenomenonName(*this).code) != codes.end();
}

std::optional<Phenomena::Data> Phenomena::find(std::string_view code) {
    for (int kind = 0; kind < std::ssize(phenomenonNames); ++kind) {
        const auto names = phenomenonNames[kind];
        if (const auto name = std::ranges::find(names, code, &PhenomenonName::code); name != names.end())
            return Data{static_cast<int>(name - names.begin()), kind};
    }
    return std::nullopt;
}
