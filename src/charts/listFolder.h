#pragma once

#include <string>
#include <vector>

/// The full paths of the files in a folder, without the hidden ones, sorted without regard to letter case.
/// This order numbers the chart packages, and so is part of the element ids that flight plans store.
std::vector<std::string> listFolder(const std::string& folder);
