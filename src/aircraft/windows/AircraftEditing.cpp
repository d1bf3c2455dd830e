// How the pilot changes an aircraft.

#include "aircraft/Aircraft.h"
#include "aircraft/windows/CheckListEditor.h"
#include "aircraft/windows/aircraftPhrases.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/IniEditor.h"

namespace {

struct Field {
    const char* key;
    const wchar_t* phrase;
    IniEntry::ValueType type = IniEntry::INT;
};

// The editor gets its entries in this order. Each key has to be one that writeToIni writes, since
// edit looks up the value to show under it.
constexpr Field fields[] = {
    {"Name", L"Aircraft::NAME", IniEntry::STRING},
    {"Vso", L"Aircraft::VSO"},
    {"Vs", L"Aircraft::VS"},
    {"Vfe", L"Aircraft::VFE"},
    {"Vno", L"Aircraft::VNO"},
    {"Vne", L"Aircraft::VNE"},
    {"Vsse", L"Aircraft::VSSE"},
    {"Vbe", L"Aircraft::VBE"},
    {"Vbg", L"Aircraft::VBG"},
    {"inverseGlideRatio", L"Aircraft::INV_GLIDE_RATIO", IniEntry::DOUBLE},
    {"icaoAddress", L"Aircraft::ICAO_ADDRESS"},
    {"callsign", L"Aircraft::CALL_SIGN", IniEntry::STRING},
};

}  // namespace

// The editor works on a copy in an IniFile. The aircraft takes the values back only after a
// confirmation, so cancelling leaves it as it was.
bool Aircraft::edit(Context& context) {
    const std::string section = "Aircraft";
    IniFile values;
    writeToIni(values, section);
    std::vector<IniEntry> entries;
    // The phrases may hold a comma as "\,", which the pilot shall see without its backslash.
    for (const Field& field : fields)
        entries.push_back({field.key, replaceString(getAircraftPhrase(field.phrase), L"\\,", L","),
                           values.get(section, field.key), field.type});

    IScreen& screen = *context.screen;
    const bool accepting = screen.isAcceptMessagesEnabled();
    screen.setAcceptMessagesEnabled(false);
    IniEditor editor(context, section, std::move(entries), "AircraftData.hti");
    editor.translateButtons();
    const bool confirmed = editor.run(values);
    // Puts back what was set before instead of switching it on, as the caller may have had it off.
    screen.setAcceptMessagesEnabled(accepting);

    if (confirmed) readFromIni(values, section);
    return confirmed;
}

// The index is tested first, so a wrong one opens no editor and gives false, as cancelling does.
bool Aircraft::editCheckList(Context& context, int index) {
    return isCheckList(index) && CheckListEditor(context).run(checkLists_[index]);
}
