#pragma once

#include <string>
#include <vector>

#include "aircraft/CheckList.h"

class Context;
class IniFile;

/// What the system knows of one of the pilot's aircraft. A new one has the values below; one from a file has
/// 0 and empty texts for all that is missing there.
class Aircraft {
public:
    Aircraft() = default;
    Aircraft(const IniFile& ini, const std::string& section) { readFromIni(ini, section); }

    void readFromIni(const IniFile& ini, const std::string& section);
    /// Other keys of the section stay.
    void writeToIni(IniFile& ini, const std::string& section) const;

    /// Waits while the pilot changes all values but the checklists. False when that was cancelled.
    bool edit(Context& context);

    int getCheckListCount() const { return static_cast<int>(checkLists_.size()); }
    /// Null when there is none with that index. Valid until a list is created or removed.
    CheckList* getCheckList(int index);
    /// Adds an empty one at the end and returns its index.
    int createCheckList();
    void removeCheckList(int index);
    /// Waits while the pilot changes it. False when that was cancelled, or there is no such list.
    bool editCheckList(Context& context, int index);
    /// Adds those of the other's lists whose names are new.
    void mergeCheckLists(const Aircraft& other);

    std::string Name = "new aircraft";

    // Speeds in knots, -1 when the aircraft has none.
    int Vso = 55;   // stall in landing configuration
    int Vs = 58;    // stall
    int Vfe = 105;  // flaps extended, at most
    int Vno = 145;  // cruise, at most
    int Vne = 200;  // never exceed
    int Vsse = -1;  // safe with one engine out
    int Vbe = -1;   // least sink
    int Vbg = -1;   // best glide

    double inverseGlideRatio = -1;  // distance flown for each unit of height
    int icaoAddress = -1;           // the transponder's 24 bits; -1: none
    std::string callsign;

private:
    bool isCheckList(int index) const { return index >= 0 && index < getCheckListCount(); }

    std::vector<CheckList> checkLists_;
};
