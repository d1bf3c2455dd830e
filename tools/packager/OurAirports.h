#pragma once

#include <map>
#include <string>
#include <vector>

#include "charts/elements/airport/Runway.h"
#include "packager/Source.h"

/// Joins the tables of OurAirports, which may come in any order.
class OurAirports {
public:
    /// False when the headings are those of none of the four tables.
    [[nodiscard]] bool read(const Source& table);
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

    std::vector<Keys> airports_, radioAids_;
    std::multimap<std::string, Keys> runways_;                             // by airport
    std::map<std::string, std::map<std::string, std::vector<long>>> khz_;  // by airport and kind
};
