#pragma once

/// What an edit box takes. It is the box's Irrlicht id, by which keyboards and input methods choose their
/// keys.
enum EditType : int {
    INT_EDIT = -1,
    DOUBLE_EDIT = -2,
    STRING_EDIT = -3,
    NO_EDIT = -4,
    MULTILINE_STRING_EDIT = -5,
    DESTINATION_EDIT = -6,
    TERMINAL_EDIT = -7,
};
