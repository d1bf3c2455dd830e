#pragma once

/// A member of that type in any object of the class, as in `object.*member`. The versions of clang-format put
/// the space elsewhere when it is written out.
template <class Class, class Type>
using Member = Type Class::*;
