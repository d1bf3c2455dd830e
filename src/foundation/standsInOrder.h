#pragma once

#include <cstddef>

#include "foundation/Member.h"

/// Whether the rows of a table name 0, 1, 2 and so on, so that each number of an enumeration finds its own.
template <class Row, std::size_t size, class Number>
consteval bool standsInOrder(const Row (&rows)[size], Member<Row, Number> number) {
    for (std::size_t i = 0; i < size; ++i)
        if (static_cast<std::size_t>(rows[i].*number) != i) return false;
    return true;
}
