#pragma once

#include <string>

#include "gui/dialogs/IItemOrganizer.h"

class ItemSelectElement;

/// Hears what the user does in a file chooser.
class IItemSelectCallback {
public:
    enum Action {
        ITEM_SELECTED,      // an item that is no folder was tapped
        SELECTION_CLEARED,  // no item is selected any more
        SAVE_CONFIRMED,     // the path is that of the name entered; an existing file may be overwritten
        OPEN_CONFIRMED,     // the path is that of the item selected
        CANCELLED,
    };

    virtual ~IItemSelectCallback() = default;

    /// The item is null and the path empty where the action has none. After the last three actions the
    /// chooser goes away.
    virtual void OnItemSelect(Action action, const IItemOrganizer::Item* item, const std::string& path,
                              ItemSelectElement* element, IItemOrganizer* organizer) = 0;
};
