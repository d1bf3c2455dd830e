#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "gui/settings/CommonIniEditor.h"

class Context;

/// The settings form as the whole program uses it, in its own look and with its help pages.
class IniEditor : public CommonIniEditor {
public:
    IniEditor(Context& context, std::string section, std::vector<IniEntry> entries,
              std::string helpPage = {});
    /// For descriptions see IniEntry::parse().
    IniEditor(Context& context, std::string section, std::wstring_view description,
              std::string helpPage = {});

    /// Shows the form until the user is done with it. True when that was with Ok: then the document has the
    /// new values.
    bool run(IniFile& file);

private:
    Context& context_;
};
