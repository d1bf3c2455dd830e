/*
 * Turns the class word of an airspace into a text for people to read. A constant table pairs class
 * words with English explanations, and one function walks through it from the top and returns a
 * copy of the explanation that belongs to the word. A word that the table lacks isn't an error:
 * the function builds a short title around it, so the caller gets a text either way and isn't told
 * which of the two it was. Nothing here changes at run time, so calls don't depend on each other
 * or on their order.
 */
#include "charts/elements/airspace/classDescriptions.h"

#include <utility>

// Each row is the class word, then its explanation. The words must stay distinct, because the
// search stops at the first match and a second row for the same word would have no effect;
// otherwise the order of the rows is free. Long explanations are split into adjacent literals that
// the compiler joins without adding anything, so a piece that ends between two words needs its own
// blank at the end. The \n in the row of "TSA" is a real line feed, so that explanation has three
// lines. The views point into literals, which live as long as the program.
constexpr std::pair<std::string_view, std::string_view> descriptions[] = {
    {"NAS", "National Airspace System"},
    {"FIR",
     "Flight information region. Airspace of defined dimensions within which flight information service and "
     "alerting service are provided."},
    {"UIR",
     "Upper flight information region. An upper airspace of defined dimensions within which flight "
     "information service and alerting service are provided."},
    {"CTA", "Control area. A controlled airspace extending upwards from a specified limit above the earth."},
    {"OCA", "Oceanic control area. A Control Area extending upwards in the upper airspace."},
    {"UTA", "Upper control area. A Control Area extending upwards in the upper airspace."},
    {"TMA",
     "Terminal control area. Control area normally established at the confluence of ATS routes in the "
     "vicinity of one or more major aerodromes."},
    {"CTR",
     "Control zone. A controlled airspace extending upwards from the surface of the earth to a specified "
     "upper limit."},
    {"OTA", "Oceanic transition area."},
    {"SECTOR",
     "Control sector. A subdivision of a designated control area within which responsibility is assigned to "
     "one controller or to a small group of controllers."},
    {"TSA",
     "Temporary segregated area (FUA). Airspace of pre-defined dimensions within which activities require "
     "the reservation of airspace for the exclusive use of specific users during a predetermined period of "
     "time.\n(NATO) An area in which there are special restrictive measures employed to prevent or minimize "
     "interference between friendly forces.\nAn area under military jurisdiction in which special security "
     "measures are employed to prevent unauthorized entry."},
    {"CBA",
     "Cross border area (FUA). Airspace of defined dimensions, above the land areas or territorial waters of "
     "more than one state."},
    {"RCA",
     "Reduced co-ordination area (FUA). Portion of airspace of defined dimensions within which general "
     "aviation traffic is permitted ,,off-route'' without requiring general aviation traffic controllers to "
     "initiate co-ordination with OAT controllers."},
    {"RAS", "Regulated airspace (not otherwise covered)."},
    {"AWY", "Airway (corridor). A control area or portion thereof established in the form of a corridor."},
    {"MTR",
     "Military Training Route buffer. A control area or portion thereof, established in the form of a "
     "corridor around a military training route in order to protect it from other traffic."},
    {"PA",
     "Prohibited area. Airspace of defined dimensions, above the land areas or territorial waters of a "
     "State, within which the flight of aircraft is prohibited."},
    {"RA",
     "Restricted area. Airspace of defined dimensions, above the land areas or territorial waters of a "
     "State, within which the flight of aircraft is restricted in accordance with certain specified "
     "conditions."},
    {"DA",
     "Danger area. Airspace of defined dimensions within which activities dangerous to the flight of "
     "aircraft may exist at specified times."},
    {"ADIZ",
     "Air Defence Identification Zone. Special designated airspace of defined dimensions within which "
     "aircraft are required to comply with special identification and/or reporting procedures additional to "
     "those related to the provision of air traffic services (ATS)."},
    {"NO_FIR", "Airspace for which not even an FIR is defined."},
    {"POLITICAL", "Political/administrative area."},
    {"TRA",
     "Temporary reserved area (FUA). Airspace of pre-defined dimensions within which activities require the "
     "reservation of airspace during a predetermined period of time."},
    {"AA",
     "Alert area. Airspace which may contain a high volume of pilot training activities or unusual type of "
     "aerial activity, neither of which is hazardous to aircraft."},
    {"WA",
     "Warning area. A non-regulatory airspace of defined dimensions designated over international waters "
     "that contains activity which may be hazardous to aircraft not participating in the activity. The "
     "purpose of such warning areas is to warn non participating pilots of the potential danger."},
    {"PROTECT", "Airspace protected from specific air traffic."},
    {"AMA",
     "Minimum altitude area. The lowest altitude to be used under instrument meteorological conditions (IMC) "
     "which will provide a minimum vertical clearance of 300 m (1 000 ft) or in designated mountainous "
     "terrain 600 m (2 000 ft) above all obstacles located in the area specified."},
    {"ASR",
     "Altimeter setting region. Airspace of defined dimensions within which standardized altimeter setting "
     "procedures apply."},
    {"ADV",
     "Advisory Area. An area of defined dimensions within which air traffic advisory service is available."},
    {"UADV",
     "Upper Advisory Area. An area of defined dimensions in upper airspace within which air traffic advisory "
     "service is available."},
    {"ATZ",
     "Airport Traffic Zone. Airspace of defined dimensions established around an airport for the protection "
     "of airport traffic."},
    {"HTZ",
     "Helicopter traffic zone. Airspace of defined dimensions usually established around an heliport for the "
     "protection of heliport traffic."},
    {"MOA",
     "A military operations area (MOA) is airspace established outside Class A airspace to separate or "
     "segregate certain nonhazardous military activities from IFR traffic and to identify for VFR traffic "
     "where these activities are conducted."},
    {"NSA",
     "A National Security Area is a designated airspace through which flight is discouraged for reasons of "
     "national security. NSAs can be temporarily converted into restricted airspace by NOTAMs."},
};

// The result is a string of its own, so it stays valid when the text behind the argument is gone.
// "CTR" gives the row that begins with "Control zone.", whereas "C", which has no row, gives
// "Class C airspace:". A new class word needs just a new row in the table, no change here.
std::string describeAirspaceClass(std::string_view airspaceClass) {
    // The whole word has to match, byte for byte: "ctr", "CTR " with a blank behind it or "CTR1"
    // don't find the row of "CTR" and end up with the title below. A linear search does for a
    // table this small, and it spares the rows from having to be sorted.
    for (const auto& [word, description] : descriptions)
        if (word == airspaceClass) return std::string(description);
    // The word goes into the title unchanged, so an unexpected one remains visible to the reader;
    // an empty one leaves two blanks in a row, "Class  airspace:". Unlike the explanations, the
    // title ends with a colon. The view is made a string first because a literal and a string_view
    // can't be joined with +.
    return "Class " + std::string(airspaceClass) + " airspace:";
}
