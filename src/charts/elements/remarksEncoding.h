#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

// An element's remark may end in attributes that have no field of their own: behind its last byte 0x02 stand
// pairs as in "i=FRA;g=EDDF". A backslash makes the next byte an ordinary one.

using RemarksExtension = std::map<std::string, std::string, std::less<>>;

namespace remarkKeys {
// Of airports
inline constexpr char iataCode[] = "i";
inline constexpr char otherNames[] = "g";  ///< Older and local identifiers too, separated by commas.
inline constexpr char onWater[] = "w";     ///< There when seaplanes land on runways that nobody knows.
// Of airspaces
inline constexpr char transponderCode[] = "t";
inline constexpr char monitorFrequency[] = "m";
inline constexpr char frequency[] = "fr";
inline constexpr char frequencyName[] = "fn";
}  // namespace remarkKeys

/// The length of the text that is meant for people.
int findEndOfRealRemarks(std::string_view remark);

/// Sets the text and adds to the extension, in which a key keeps its first value. Either may be null.
void parseRemarksExtension(std::string_view remark, std::string* text, RemarksExtension* extension);

/// Replaces an extension that the text has, unless the new one is empty.
std::string addExtensionsToRemark(std::string_view text, const RemarksExtension& extension);

/// Joins the texts; of two values for one key the second counts. An empty remark gives the other one.
std::string mergeRemarksWithExtensions(std::string_view first, std::string_view separator,
                                       std::string_view second);
