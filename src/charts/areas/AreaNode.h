#pragma once

#include <vector>

#include "charts/areas/IArea.h"

/// An area that is divided further.
class AreaNode final : public IArea {
public:
    using IArea::IArea;

    bool isLeaf() const override { return false; }
    void print() const override;

    /// Area indices, column by column from the west, each from north to south.
    const std::vector<int>& getChildren() const { return children_; }
    void addChild(int index) { children_.push_back(index); }

private:
    std::vector<int> children_;
};

/// Of an area that is no leaf.
inline const std::vector<int>& getChildren(const IArea& node) {
    return static_cast<const AreaNode&>(node).getChildren();
}
