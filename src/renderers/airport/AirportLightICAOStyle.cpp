/*
 * Chooses and stacks chart pictures for an airport by its runways, uses and flags. Closed
 * airports, glider sites, places on water and pure heliports each leave early with a symbol of
 * their own. What remains is put together from a ring, a bar along the main runway, and marks for
 * military use and lights. The small predicates at the top serve both this choice and the
 * direction of the bar.
 */
#include "renderers/airport/AirportLightICAOStyle.h"

#include "charts/elements/airport/runways.h"
#include "map2d/labels/RGDContent.h"

using namespace irr;

namespace {

bool isLit(const Runway& runway) { return runway.lighted; }
bool isHardOrLit(const Runway& runway) {
    return isLit(runway) || isHard(runway) || runway.surface == Runway::UNKNOWN;
}
// Rests on the order of Runway::Surface: each value after CRACKED counts as soft.
bool isSoft(const Runway& runway) { return runway.surface > Runway::CRACKED; }
bool hasApproach(const Runway& runway) {
    return !runway.ends[0].approaches.empty() || !runway.ends[1].approaches.empty();
}

/// That of the longest runway; one that is hard or lit counts before all others.
float getMainDirection(const std::vector<Runway>& runways) {
    // Pairs compare the bool first: a hard runway of 2000 ft beats a soft, unlit one of 3000 ft.
    // Length decides just between equals.
    const auto main = std::ranges::max_element(
        runways, {}, [](const Runway& runway) { return std::pair(isHardOrLit(runway), runway.lengthFt); });
    return main == runways.end() ? 0 : static_cast<float>(main->directionDeg);
}

}  // namespace

AirportLightICAOStyle::AirportLightICAOStyle(const ElementPainter& painter)
    : painter_(painter),
      closed_(painter.load("icaoClosed")),
      glider_(painter.load("icaoGlider")),
      heliport_(painter.load("icaoHeli")),
      water_(painter.load("icaoWater")),
      ifr_(painter.load("icaoIfr")),
      vfr_(painter.load("icaoVfr")),
      military_(painter.load("icaoMilitary")),
      light_(painter.load("icaoLight")),
      hardBar_(painter.load("icaoSolid")),
      softBarInRing_(painter.load("icaoSoft")),
      gliderBar_(painter.load("icaoSoft2")) {}

void AirportLightICAOStyle::render2DIcon(const AirportElement& airport, core::vector2di centre,
                                         int side) const {
    const std::vector<Runway>& runways = airport.runways;
    const auto any = [&](auto test) { return std::ranges::any_of(runways, test); };
    // all_of holds for an empty range, so without the first test an airport without runways would
    // count as all soft.
    const auto all = [&](auto test) { return !runways.empty() && std::ranges::all_of(runways, test); };
    const auto draw = [&](Picture picture) { painter_.drawCentred(picture, centre, side); };
    const auto drawBar = [&](Picture picture) {
        if (!runways.empty()) painter_.drawCentred(picture, centre, side, -getMainDirection(runways));
    };

    if (airport.closed) return draw(closed_);
    const bool instrument = any(hasApproach) || any(isHardOrLit);
    const bool heliOnly = runways.empty() && airport.heliport;
    // A lit soft runway makes `instrument` true, yet all(isSoft) still lets the place pass as a
    // glider site.
    const bool isGliderSite = airport.identifier.empty() && airport.glider && (all(isSoft) || !instrument);
    if (isGliderSite && !airport.isOnWater() && !heliOnly) {
        drawBar(gliderBar_);
        return draw(glider_);
    }
    if (airport.isOnWater()) return draw(water_);
    if (heliOnly) return draw(heliport_);

    if (instrument) {
        draw(any(hasApproach) ? ifr_ : vfr_);
        if (airport.military) draw(military_);
        drawBar(hardBar_);
    } else {
        if (airport.military) draw(military_);
        // Without runways drawBar draws nothing, so this picture is all that shows, apart from a
        // military mark.
        if (runways.empty()) draw(vfr_);
        drawBar(softBarInRing_);
    }
    if (any(isLit)) draw(light_);
}

LabelLook AirportLightICAOStyle::getLabelLook(const AirportElement&) const {
    return {.color = 0xff0012b4, .scale = 0.8f};
}
