#include "gui/dialogs/createItemSelectElement.h"

#include "gui/dialogs/FileSystemItemOrganizer.h"

/// Tells a function.
class EasyWindowItemSelectCallback : public IItemSelectCallback {
public:
    explicit EasyWindowItemSelectCallback(ItemSelectFunction function) : function_(std::move(function)) {}

    void OnItemSelect(Action action, const IItemOrganizer::Item* item, const std::string& path,
                      ItemSelectElement* element, IItemOrganizer* organizer) override {
        function_(action, item, path, element, organizer);
    }

private:
    const ItemSelectFunction function_;
};

ItemSelectElement* createItemSelectElement(irr::IrrlichtDevice& device, Drawer2D& drawer,
                                           const IItemSelectIconSource& icons, ItemSelectFunction onSelect,
                                           const ItemSelectOptions& options) {
    return new ItemSelectElement(device, drawer, icons, std::make_unique<FileSystemItemOrganizer>(),
                                 std::make_unique<EasyWindowItemSelectCallback>(std::move(onSelect)),
                                 options);
}
