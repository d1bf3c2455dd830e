#include "gui/ExtendedEditBox.h"

#include "foundation/text/utf8.h"

void ExtendedEditBox::setDefaults() { getElement()->setText(convertUtf8ToWString(defaultValue_).c_str()); }
