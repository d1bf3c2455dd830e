#include "graphics/engine_keys.h"

#include <algorithm>
#include <cstring>
#include <set>
#include <utility>

#include "foundation/text/utf8.h"
#include "graphics/engine.h"

#include <X11/XKBlib.h>  // these last, for their macros
#include <X11/keysym.h>

using namespace irr;

constexpr auto noKey = EKEY_CODE(0);

/// Irrlicht takes the bytes that X gives for a letter for one character.
static wchar_t decodeLetter(wchar_t bytes) {
    char utf8[sizeof bytes + 1] = {};
    std::memcpy(utf8, &bytes, sizeof bytes);
    const bool isEncoded = (utf8[0] & 0xC0) == 0xC0 && (utf8[1] & 0xC0) == 0x80;
    return isEncoded ? convertUtf8ToWString(utf8).front() : bytes;
}

static bool isPrintable(wchar_t character) { return character >= L' ' && character != L'\x7F'; }

/// These keys type nothing, but share the number pad with its digits.
static bool isCursorKey(EKEY_CODE key) { return key >= KEY_PRIOR && key <= KEY_DELETE; }

/// The letter that the key has on an American keyboard: Ctrl+C is where it always is.
static EKEY_CODE getLatinKey(s32 xKeycode) {
    constexpr std::pair<s32, std::string_view> rows[] = {
        {24, "QWERTYUIOP"}, {38, "ASDFGHJKL"}, {52, "ZXCVBNM"}};
    for (const auto& [first, letters] : rows)
        if (xKeycode >= first && xKeycode < first + std::ssize(letters))
            return EKEY_CODE(letters[static_cast<std::size_t>(xKeycode - first)]);
    return noKey;
}

namespace {

struct Accent {
    wchar_t accent;
    std::wstring_view letters, accented;
};

constexpr Accent accents[] = {
    {L'´', L"aeiouycnszlrAEIOUYCNSZLRαεηιουωΑΕΗΙΟΥΩ", L"áéíóúýćńśźĺŕÁÉÍÓÚÝĆŃŚŹĹŔάέήίόύώΆΈΉΊΌΎΏ"},
    {L'¨', L"aeiouyAEIOUYιυΙΥ", L"äëïöüÿÄËÏÖÜŸϊϋΪΫ"},
    {L'`', L"aeiouAEIOU", L"àèìòùÀÈÌÒÙ"},
    {L'^', L"aeioucghjswyAEIOUCGHJSWY", L"âêîôûĉĝĥĵŝŵŷÂÊÎÔÛĈĜĤĴŜŴŶ"},
    {L'~', L"anoiuANOIU", L"ãñõĩũÃÑÕĨŨ"},
    {L'ˇ', L"cdelnrstzCDELNRSTZ", L"čďěľňřšťžČĎĚĽŇŘŠŤŽ"},
    {L'˝', L"ouOU", L"őűŐŰ"},
    {L'¸', L"cstCST", L"çşţÇŞŢ"},
    {L'˛', L"aeiuAEIU", L"ąęįųĄĘĮŲ"},
    {L'˘', L"aguAGU", L"ăğŭĂĞŬ"},
    {L'˙', L"cegzICEGZ", L"ċėġżİĊĖĠŻ"},
};
static_assert(std::ranges::all_of(accents, [](const Accent& each) {
    return each.letters.size() == each.accented.size();
}));

}  // namespace

/// The letter alone where it never has that accent; the accent before a blank.
static wchar_t putAccent(wchar_t accent, wchar_t letter) {
    if (letter == L' ') return accent;
    for (const Accent& each : accents)
        if (const std::size_t at = each.letters.find(letter);
            each.accent == accent && at != each.letters.npos)
            return each.accented[at];
    return letter;
}

/// Asks X, over a connection that knows the keyboard as it is now.
static bool isDeadKey(s32 xKeycode) {
    Display* const display = XOpenDisplay(nullptr);
    if (!display) return false;
    XkbStateRec state{};
    XkbGetState(display, XkbUseCoreKbd, &state);
    unsigned used = 0;
    KeySym symbol = NoSymbol;
    XkbLookupKeySym(display, static_cast<KeyCode>(xKeycode), XkbBuildCoreState(state.mods, state.group),
                    &used, &symbol);
    XCloseDisplay(display);
    return symbol >= XK_dead_grave && symbol <= XK_dead_greek;
}

/// Whether the key types no more than an accent for the next letter. Some type ^, ` and ~ alone.
static bool typesAccent(const SEvent::SKeyInput& key, bool isUnknownKey) {
    const auto isAccent = [&key](const Accent& each) { return each.accent == key.Char; };
    return std::ranges::any_of(accents, isAccent) && (isUnknownKey ? isDeadKey(key.Key) : key.Char > L'\x7F');
}

static bool isUnknown = false;      // the next key
static std::set<EKEY_CODE> digits;  // keys of the number pad that are down as such
static wchar_t pendingAccent = 0;

bool engine::tellsOfUnknownKey(const SEvent::SLogEvent& line) {
    const std::string_view text = line.Text ? line.Text : "";  // an empty one stands for any event
    if (!text.starts_with("Could not find EKEY_CODE") && !text.starts_with("EKEY_CODE is 0")) return false;
    return isUnknown = true;
}

/// Whoever presses Shift or Num Lock meanwhile still lifts the key that he has pressed.
static bool isDigit(const SEvent::SKeyInput& key) {
    if (!key.PressedDown) return digits.erase(key.Key) > 0;
    digits.erase(key.Key);
    return isPrintable(key.Char) && digits.insert(key.Key).second;
}

bool engine::readKey(SEvent::SKeyInput& key) {
    const bool wasUnknown = std::exchange(isUnknown, false);
    key.Char = decodeLetter(key.Char);
    const bool isTyped = isPrintable(key.Char);
    const bool isAccent = key.PressedDown && typesAccent(key, wasUnknown);
    if (wasUnknown && key.Key != KeyBrowserBack)
        key.Key = getLatinKey(key.Key);
    else if (isCursorKey(key.Key) && isDigit(key))
        key.Key = noKey;
    if (!key.PressedDown || key.Char == 0) return isTyped || key.Key != noKey;

    const wchar_t accent = std::exchange(pendingAccent, L'\0');
    if (isAccent) {
        pendingAccent = key.Char;
        return false;
    }
    if (accent && isTyped) key.Char = putAccent(accent, key.Char);
    return true;
}
