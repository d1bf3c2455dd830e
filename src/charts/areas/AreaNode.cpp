/*
 * Prints a divided area's edges, then the indices of its children.
 */
#include "charts/areas/AreaNode.h"

#include <cstdio>

void AreaNode::print() const {
    IArea::print();
    std::printf("Children:\n");
    for (const int child : children_) std::printf("   %i\n", child);
}
