#pragma once

#include <functional>

#include "gui/dialogs/ItemSelectElement.h"

using ItemSelectFunction =
    std::function<void(IItemSelectCallback::Action action, const IItemOrganizer::Item* item,
                       const std::string& path, ItemSelectElement* element, IItemOrganizer* organizer)>;

/// Lets the user choose a file of the computer. The function hears what IItemSelectCallback tells; most
/// callers need the action and the path.
ItemSelectElement* createItemSelectElement(irr::IrrlichtDevice& device, Drawer2D& drawer,
                                           const IItemSelectIconSource& icons, ItemSelectFunction onSelect,
                                           const ItemSelectOptions& options);
