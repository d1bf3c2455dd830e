/*
 * Reads positions and frequency groups from a record, and makes the byte reader fail on positions
 * that aren't on earth.
 */
#include "charts/elements/base/RecordReader.h"

#include "foundation/geo/earth.h"

void RecordReader::latitudeFirst(ChartPosition& position) {
    (*this)(position.latitude, position.longitude);
    check(position);
}

void RecordReader::optional(ChartPosition& position, std::uint8_t& present) {
    (*this)(position.longitude, position.latitude, present);
    // An absent position may hold anything, so it isn't checked.
    if (present) check(position);
}

void RecordReader::read(ChartPosition& position) {
    (*this)(position.longitude, position.latitude);
    check(position);
}

void RecordReader::read(FrequencyMap& groups) {
    groups.clear();
    // Stops at the first failure, so a damaged count can't keep the loop running.
    for (std::size_t left = readCount(); left > 0 && bytes_.ok(); --left) {
        std::string label;
        std::vector<Frequency> frequencies;
        (*this)(label, frequencies);
        // Groups that repeat a label are joined.
        for (const Frequency& frequency : frequencies) groups[label].push_back(frequency);
    }
}

void RecordReader::check(ChartPosition& position) {
    if (isOnEarth(position)) return;
    position = {};
    bytes_.fail();
}
