/*
 * Holds the English texts of the aircraft windows and passes them, together with the wanted key,
 * to translate(), which picks the text. Callers give the key in full, so "Aircraft::VNE" and not
 * "VNE"; general ones such as "OK" have no prefix. The table is an ordinary static object, so
 * don't ask for a phrase while other static objects are still being built.
 */
#include "aircraft/windows/aircraftPhrases.h"

#include "foundation/text/LanguageManager.h"

// Labels of the settings form are written as in its descriptions, with a backslash before each comma.
static const ConstantLanguagePhrases defaultPhrases{
    {L"OK", L"OK"},
    {L"HELP", L"Help"},
    {L"CANCEL", L"Cancel"},
    {L"DELETE", L"Delete"},
    {L"EDIT", L"Edit"},
    {L"NEW", L"New"},
    {L"Aircraft::CHECKLIST_NAME", L"Checklist Name: "},
    {L"Aircraft::CHECKLIST_TITLE", L"Checklist (each line corresponds to a checklist item):"},
    {L"Aircraft::NAME", L"Aircraft name:"},
    {L"Aircraft::VSO", L"Vso (stall speed in landing config\\, lower end of white arc) [knots]:"},
    {L"Aircraft::VS", L"Vs (normal stall speed\\, lower end of green arc) [knots]:"},
    {L"Aircraft::VFE", L"Vfe (max. flap extended speed\\, upper end of white arc) [knots]:"},
    {L"Aircraft::VNO", L"Vno (max. structural cruising speed\\, lower end of yellow arc) [knots]:"},
    {L"Aircraft::VNE", L"Vne (never exceed speed\\, red line) [knots]:"},
    {L"Aircraft::VSSE", L"Vsse (safe single engine speed\\, -1 if n/A\\, blue line) [knots]:"},
    {L"Aircraft::VBE", L"Vbe (minimum sink speed) [knots]:"},
    {L"Aircraft::VBG", L"Vbg (best glide speed) [knots]:"},
    {L"Aircraft::INV_GLIDE_RATIO", L"Inverse Glide Ratio (= 1/GlideRatio):"},
    {L"Aircraft::ICAO_ADDRESS", L"ICAO Adress (useful to filter traffic):"},
    {L"Aircraft::CALL_SIGN", L"Call Sign / Name (useful to filter traffic):"},
    {L"AircraftManager::CURRENT", L"Current Aircraft: "},
    {L"AircraftManager::CONFIRM_DELETE", L"Do you really want to delete the selected aircraft?"},
    {L"AircraftManager::ERROR_DELETE", L"Error: You can not delete the last available aircraft."},
    {L"AircraftManager::NO", L"No"},
    {L"AircraftManager::YES", L"Yes"},
};

// The table goes along with each call as the source of defaults, so a new key needs its entry
// there. Its entry for "Aircraft::VNE" has the backslash in it: "never exceed speed\, red line".
std::wstring getAircraftPhrase(const std::wstring& key) { return translate(key, defaultPhrases); }
