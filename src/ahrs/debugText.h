#pragma once

#include <ostream>

/// Writes the parts as one line and flushes. Without a stream nothing is formatted, so it may stand in the
/// fusion's every pass.
template <class... Parts>
void writeDebugLine(std::ostream* stream, const Parts&... parts) {
    if (stream) (*stream << ... << parts) << std::endl;
}
