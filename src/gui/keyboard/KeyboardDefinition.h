#pragma once

#include <set>
#include <string>
#include <vector>

#include "foundation/irrlicht.h"

struct KeyDefinition {
    wchar_t character;       // 0 types none
    wchar_t shiftCharacter;  // likewise
    irr::EKEY_CODE keyCode;
    double width = 1;          // in key units
    std::string texture = {};  // path of an icon in place of the character
};

struct KeyboardDefinition {
    int columns;        // the widest row, in key units
    double sideMargin;  // kept free on each side, likewise
    std::set<int> preferredInputs;
    std::vector<std::vector<KeyDefinition>> rows;
};

/// The program's keyboards: one for texts, one for numbers, which is narrower on a wide screen.
std::vector<KeyboardDefinition> keyBoardDefs(bool portrait);
