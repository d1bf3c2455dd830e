#pragma once

#include <vector>

#include "charts/ElementInfo.h"
#include "charts/areas/IArea.h"

/// Half a degree by half a degree, with the elements that touch it: the user's own, then each package's.
class AreaLeaf final : public IArea {
public:
    using IArea::IArea;

    bool isLeaf() const override { return true; }
    void print() const override;

    /// Chart element ids.
    const std::vector<int>& getElements() const { return ids_; }
    /// One for each id, in the same order.
    const std::vector<ElementInfo>& getElementInfos() const { return infos_; }

    void addElement(int id, const ElementInfo& info);
    /// The last entry takes its place.
    void removeElement(int id);

private:
    std::vector<int> ids_;
    std::vector<ElementInfo> infos_;
};
