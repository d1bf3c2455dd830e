#pragma once

#include <string>

/// A text of the aircraft's windows in the user's language.
std::wstring getAircraftPhrase(const std::wstring& key);
