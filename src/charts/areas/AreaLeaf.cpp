/*
 * Keeps ids and infos in two parallel vectors, which must change together.
 */
#include "charts/areas/AreaLeaf.h"

#include <cstdio>

void AreaLeaf::print() const {
    IArea::print();
    std::printf("Elements:\n");
    for (const int id : ids_) std::printf("   %i\n", id);
}

void AreaLeaf::addElement(int id, const ElementInfo& info) {
    ids_.push_back(id);
    infos_.push_back(info);
}

void AreaLeaf::removeElement(int id) {
    for (std::size_t i = 0; i < ids_.size();) {
        if (ids_[i] != id) {
            ++i;
            continue;
        }
        // i stays put, because the entry moved here may carry the same id.
        ids_[i] = ids_.back();
        infos_[i] = infos_.back();
        ids_.pop_back();
        infos_.pop_back();
    }
}
