#include "charts/elements/airport/Runway.h"

#include "charts/elements/airport/runways.h"
#include "charts/elements/base/fields.h"
#include "foundation/geo/geodesy.h"

static void recordFields(auto& record, auto& runway) {
    record(runway.surface, runway.lengthFt, runway.widthFt, runway.directionDeg);
    for (auto& end : runway.ends) record(end.trafficPattern);
    record(runway.lighted);
    for (auto& end : runway.ends) record.optional(end.threshold, end.hasThreshold);
    for (auto& end : runway.ends) record(end.elevationFt, end.hasElevation);
    for (auto& end : runway.ends) record(end.glideSlopeDeg, end.hasGlideSlope);
    for (auto& end : runway.ends) record(end.name);
    for (auto& end : runway.ends) record(end.approaches);
    record.byte(runway.accuracy);
}

static void endKeys(const auto& keys, const std::string& number, auto& end) {
    keys("TP" + number, end.trafficPattern);
    keys.optionalPosition(number, end.threshold, end.hasThreshold);
    keys.optional("Ele" + number, end.elevationFt, end.hasElevation);
    keys.optional("Slope" + number, end.glideSlopeDeg, end.hasGlideSlope);
    keys("Name" + number, end.name);
    keys.count("App" + number + "Cnt", end.approaches);
    for (std::size_t i = 0; i < end.approaches.size(); ++i) {
        const std::string prefix = "App" + number + "[" + std::to_string(i) + "]";
        keys(prefix + ".Name", end.approaches[i].name);
        keys(prefix + ".MHZ", end.approaches[i].frequency.megahertz);
        keys(prefix + ".KHZ", end.approaches[i].frequency.thousandths);
    }
}

static void iniKeys(const auto& keys, auto& runway) {
    keys("Len", runway.lengthFt);
    keys("Width", runway.widthFt);
    keys.flag("Light", runway.lighted);
    endKeys(keys, "0", runway.ends[0]);
    endKeys(keys, "1", runway.ends[1]);
    keys("Accuracy", runway.accuracy);
}

void Approach::write(RecordWriter& record) const { record(name, frequency); }

void Approach::read(RecordReader& record) { record(name, frequency); }

bool Runway::hasThreshold(bool end0) const {
    const bool areBothStored = ends[0].hasThreshold && ends[1].hasThreshold;
    if (areBothStored && calcDistance2(ends[0].threshold, ends[1].threshold) < samePlaceMetres) return false;
    return getEnd(end0).hasThreshold;
}

void Runway::write(RecordWriter& record) const { recordFields(record, *this); }

void Runway::read(RecordReader& record) { recordFields(record, *this); }

void Runway::writeToIni(const std::string& section, IniFile& ini) const {
    const KeyWriter keys(ini, section);
    iniKeys(keys, *this);
    keys("Type", getWord(surfaceWords, surface, "UNKNOWN"));
    keys("Dir", directionDeg);
}

void Runway::setFromIni(const std::string& section, const IniFile& ini) {
    const KeyReader keys(ini, section);
    iniKeys(keys, *this);
    surface = findWord(surfaceWords, keys.getText("Type"), UNKNOWN);
    const auto direction = convertStringTo<double>(keys.getText("Dir"));
    directionDeg = static_cast<std::int32_t>(std::clamp<double>(direction, INT32_MIN, INT32_MAX));
}
