#pragma once

#include <string>
#include <string_view>

#include "foundation/geo/ChartPosition.h"

class IniFile;

// A saved plan is a section in which each procedure has keys such as "proc[2].name". A position is two keys,
// ending in ".longitude" and ".latitude". Numbers keep 6 significant digits.

/// A number from a file or the keyboard, or 0 for one so large that its products might not be finite.
double keepUsable(double number);

/// Whatever is missing or makes no sense reads as 0.
class ProcedureReader {
public:
    ProcedureReader(const IniFile& file, std::string section, unsigned index);

    const std::string& getText(std::string_view key) const;
    double getNumber(std::string_view key) const;
    int getInteger(std::string_view key) const;
    bool getFlag(std::string_view key) const { return getInteger(key) != 0; }
    ChartPosition getPosition(const std::string& key) const;

private:
    const IniFile& file_;
    const std::string section_;
    const std::string prefix_;
};

class ProcedureWriter {
public:
    ProcedureWriter(IniFile& file, std::string section, unsigned index);

    void setText(std::string_view key, std::string text);
    void setNumber(std::string_view key, double number);
    void setInteger(std::string_view key, int number) { setText(key, std::to_string(number)); }
    void setFlag(std::string_view key, bool flag) { setInteger(key, flag); }
    void setPosition(const std::string& key, const ChartPosition& position);

private:
    IniFile& file_;
    const std::string section_;
    const std::string prefix_;
};
