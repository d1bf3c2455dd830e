#include "procedures/procedureRecord.h"

#include <cmath>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

double keepUsable(double number) {
    constexpr double beyondAnyFlight = 1e9;
    return std::abs(number) <= beyondAnyFlight ? number : 0;
}

static std::string makePrefix(unsigned index) { return "proc[" + std::to_string(index) + "]."; }

ProcedureReader::ProcedureReader(const IniFile& file, std::string section, unsigned index)
    : file_(file), section_(std::move(section)), prefix_(makePrefix(index)) {}

const std::string& ProcedureReader::getText(std::string_view key) const {
    return file_.get(section_, prefix_ + std::string(key));
}

double ProcedureReader::getNumber(std::string_view key) const {
    return keepUsable(convertStringTo<double>(getText(key)));
}

int ProcedureReader::getInteger(std::string_view key) const { return convertStringTo<int>(getText(key)); }

ChartPosition ProcedureReader::getPosition(const std::string& key) const {
    return {getNumber(key + ".longitude"), getNumber(key + ".latitude")};
}

ProcedureWriter::ProcedureWriter(IniFile& file, std::string section, unsigned index)
    : file_(file), section_(std::move(section)), prefix_(makePrefix(index)) {}

void ProcedureWriter::setText(std::string_view key, std::string text) {
    file_.set(section_, prefix_ + std::string(key), std::move(text));
}

void ProcedureWriter::setNumber(std::string_view key, double number) {
    setText(key, convertToString(number));
}

void ProcedureWriter::setPosition(const std::string& key, const ChartPosition& position) {
    setNumber(key + ".longitude", position.longitude);
    setNumber(key + ".latitude", position.latitude);
}
