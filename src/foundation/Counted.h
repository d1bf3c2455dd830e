#pragma once

#include <memory>

#include "foundation/irrlicht.h"

struct Drop {
    void operator()(const irr::IReferenceCounted* object) const { object->drop(); }
};

/// Owns one reference to an object that Irrlicht counts, such as that of an object just made.
template <class T>
using Counted = std::unique_ptr<T, Drop>;

/// One more reference, for as long as a callback may remove the object. Null stays null.
template <class T>
Counted<T> hold(T* object) {
    if (object) object->grab();
    return Counted<T>(object);
}
