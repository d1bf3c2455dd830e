#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "charts/elements/airport/Runway.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/irrlicht.h"
#include "packager/RepeatedSources.h"
#include "packager/Source.h"

/// Joins the tables of OurAirports, which may come in any order.
class OurAirports {
public:
    /// False when the headings are those of none of the four tables.
    [[nodiscard]] bool read(const Source& table, RepeatedSources& repeated);
    /// Hands over the airports with their runways and frequencies, then the radio aids.
    void finish(const ElementSink& sink) const;

private:
    class Row;
    using Keys = IniFile::Section;

    /// What its ends tell: thresholds, direction and accuracy.
    static Runway survey(const Row& row);

    // False for a row that lacks what its element needs.
    bool addAirport(const Row& row);
    bool addRunway(const Row& row);
    bool addFrequency(const Row& row);
    bool addRadioAid(const Row& row);

    struct PackedAirport {
        std::string key;
        Keys keys;
        std::string municipality;
        RemarksExtension extension;
        std::string keywords;  // with its key, which may be an older code
    };
    /// Without the keywords that are the identifier of another field today.
    std::string makeRemark(const PackedAirport& airport) const;

    struct PackedRunway {
        Keys keys;
        bool isMagnetic;  // its direction, which only the painted number tells
    };
    struct Variation {
        irr::core::vector3d<double> place;  // seen from the centre of the earth
        double eastDeg;
    };
    /// By the variation at the nearest radio aid. The direction stays where none is near enough.
    void turnToTrueNorth(IniFile& airport, const std::string& runway) const;

    struct Station {
        std::string kind, name;
        long khz;
    };

    /// What the charts call it: with words by which a pilot, and the program, tell the field's own frequency.
    std::string getLabel(const Station& station) const;
    void addFrequencies(IniFile& airport, const std::vector<Station>& stations) const;

    // The tables know an airport by its key, which needn't be its identifier.
    std::vector<PackedAirport> airports_;
    std::set<std::string> identifiers_;  // of those that are open
    std::vector<Keys> radioAids_;
    std::vector<Variation> variations_;
    std::multimap<std::string, PackedRunway> runways_;      // by airport
    std::map<std::string, std::vector<Station>> stations_;  // by airport
    std::map<std::string, std::set<std::string>> served_;   // airports by the name of a station
};
