#pragma once

#include <memory>

#include "foundation/irrlicht.h"

struct Drop {
    void operator()(const irr::IReferenceCounted* object) const { object->drop(); }
};

/// Owns one reference to an object that Irrlicht counts, such as that of an object just made.
template <class T>
using Counted = std::unique_ptr<T, Drop>;
