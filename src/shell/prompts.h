#pragma once

#include <optional>
#include <string>
#include <vector>

#include "graphics/skin/looks.h"

class Context;
struct EditBoxOptions;
struct ItemSelectOptions;

// Small dialogs that wait for the user. Sensors and guidance stay alive, but map and instruments aren't
// drawn: for a mere yes or no take a Question. A change of the screen cancels them, except for
// startChooseFromListDialog().

/// Nothing when the user cancels. A field that is higher by `lineFactor` takes several lines.
std::optional<std::string> startEditBoxDialog(Context& context, const EditBoxOptions& options,
                                              float lineFactor = 1);

/// The path of a file to open or to save. Nothing when the user cancels.
std::optional<std::string> askForFile(Context& context, const ItemSelectOptions& options);

/// The position of the caption tapped. Nothing for "Cancel", which comes last, and when the program ends
/// meanwhile.
std::optional<int> startChooseFromListDialog(Context& context, const std::wstring& title,
                                             std::vector<std::wstring> captions, bool withCancel = true,
                                             int listLook = looks::Clear);

/// A box with "OK".
void tellAndWait(Context& context, const std::wstring& message);

/// For news that come by themselves, whatever the pilot does meanwhile. They never wait for him: a failure
/// gets a box only in the window that waits for it, which shows a success by itself. Else they are a message,
/// which leaves him menu and instruments and replaces the owner's last one.
void tellNews(Context& context, const void* owner, const std::wstring& text, bool isFailure,
              bool isWindowOpen);
