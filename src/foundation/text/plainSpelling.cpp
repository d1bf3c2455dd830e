/*
 * Looks up each letter of a text in a table and builds two spellings side by side, one with the
 * bare letters and one with the customary letter pairs. The second is given only where it differs
 * from the first.
 */
#include "foundation/text/plainSpelling.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

namespace {

struct Spelling {
    std::wstring_view letters;
    std::string_view plain;
    // The default needs `plain` to be declared before it.
    std::string_view full = plain;  // as one writes where the letter is at home
};

// Both cases of a letter share a group and give capitals. The first group that holds the letter
// decides.
constexpr Spelling spellings[] = {
    {L"ÀÁÂÃĀĂĄẢẶàáâãāăąảặ", "A"},
    {L"Ää", "A", "AE"},
    {L"Åå", "A", "AA"},
    {L"Ææ", "AE"},
    {L"ÇĆĈĊČçćĉċč", "C"},
    {L"ÐĎĐðďđ", "D"},
    {L"ÈÉÊËĒĔĖĘĚȨẾèéêëēĕėęěȩế", "E"},
    {L"ĜĞĠĢĝğġģ", "G"},
    {L"ĤĦĥħ", "H"},
    {L"ÌÍÎÏĨĪĬĮİìíîïĩīĭįı", "I"},
    {L"Ĵĵ", "J"},
    {L"Ķķ", "K"},
    {L"ĹĻĽŁĺļľł", "L"},
    {L"ÑŃŅŇñńņň", "N"},
    {L"ÒÓÔÕŌŎŐƠỐỒỚỜòóôõōŏőơốồớờ", "O"},
    {L"ÖØöø", "O", "OE"},
    {L"Œœ", "OE"},
    {L"ŔŖŘŕŗř", "R"},
    {L"ŚŜŞŠȘśŝşšș", "S"},
    {L"ẞß", "SS"},
    {L"ŢŤŦȚţťŧț", "T"},
    {L"Þþ", "TH"},
    {L"ÙÚÛŨŪŬŮŰŲƯỬùúûũūŭůűųưử", "U"},
    {L"Üü", "U", "UE"},
    {L"Ŵŵ", "W"},
    {L"ÝŶŸýŷÿ", "Y"},
    {L"ŹŻŽźżž", "Z"},
    {L"‘’´", "'"},
    {L"–", "-"},
};

}  // namespace

std::vector<std::string> listPlainSpellings(std::string_view utf8) {
    const auto isAscii = [](char byte) { return (byte & 0x80) == 0; };
    if (std::ranges::all_of(utf8, isAscii)) return {};
    std::string plain, full;
    for (const wchar_t letter : convertUtf8ToWString(utf8)) {
        const auto spelling = std::ranges::find_if(spellings, [letter](const Spelling& each) {
            return each.letters.find(letter) != each.letters.npos;
        });
        const bool isKnown = spelling != std::end(spellings);
        const std::string same = convertWStringToUtf8String({&letter, 1});
        plain += isKnown ? spelling->plain : same;
        full += isKnown ? spelling->full : same;
    }
    // Not ASCII, but without a letter from the table, such as a Greek text.
    if (plain == utf8) return {};
    // Letters that were not replaced still have their case: Fürth has become FUrth and FUErth by
    // now.
    std::vector<std::string> all{convertStringToUpper(plain)};
    if (full != plain) all.push_back(convertStringToUpper(full));
    return all;
}
