/*
 * Builds the two keyboard layouts as plain data. row() makes keys of width 1 from strings, and
 * keyBoardDefs adds the special keys with icons. TouchKeyboard derives the key width from the
 * column count, so the widths in a row must not add up to more than that.
 */
#include "gui/EditType.h"
#include "gui/keyboard/KeyboardDefinition.h"
#include "gui/keyboard/typing.h"

using namespace irr;

// The strings are paired by position. Where the second is shorter, the remaining keys get 0 and
// type nothing with shift.
static std::vector<KeyDefinition> row(std::wstring_view characters, std::wstring_view shiftCharacters = {}) {
    std::vector<KeyDefinition> keys;
    for (std::size_t i = 0; i < characters.size(); ++i)
        keys.push_back({characters[i], i < shiftCharacters.size() ? shiftCharacters[i] : L'\0',
                        getKeyCode(characters[i])});
    return keys;
}

std::vector<KeyboardDefinition> keyBoardDefs(bool portrait) {
    const KeyDefinition left{0, 0, KEY_LEFT, 1, "media/arrow_left.png"};
    const KeyDefinition right{0, 0, KEY_RIGHT, 1, "media/arrow_right.png"};
    const KeyDefinition backspace{8, 8, KEY_BACK, 1, "media/backspace.png"};
    const KeyDefinition enter{1, 1, KEY_RETURN, 1, "media/enter.png"};

    KeyboardDefinition texts{10, 0, {DESTINATION_EDIT, MULTILINE_STRING_EDIT, STRING_EDIT}, {}};
    texts.rows = {row(L"1234567890", L"!@#$/^&*()"), row(L"qwertyuiop", L"QWERTYUIOP"),
                  row(L"asdfghjkl=", L"ASDFGHJKL+"), row(L"zxcvbnm,.-", L"ZXCVBNM;:_")};
    KeyDefinition wideEnter = enter;
    wideEnter.width = 2;
    // The widths 1 + 1 + 1 + 4 + 2 + 1 fill the 10 columns.
    texts.rows.push_back({{0, 0, KEY_SHIFT, 1, "media/shift.png"},
                          left,
                          right,
                          {L' ', L' ', KEY_SPACE, 4, "media/alpha_dot.png"},
                          wideEnter,
                          backspace});

    // With the margins a row spans 4 + 2 * 2 = 8 units in landscape and 6 in portrait, so a key
    // takes an eighth or a sixth of the screen's width.
    KeyboardDefinition numbers{4, portrait ? 1.0 : 2.0, {DOUBLE_EDIT, INT_EDIT}, {}};
    numbers.rows = {row(L"789"), row(L"456-"), row(L"123"), row(L".0")};
    numbers.rows[0].push_back(backspace);
    numbers.rows[2].push_back(enter);
    numbers.rows[3].insert(numbers.rows[3].end(), {left, right});
    return {texts, numbers};
}
