#pragma once

#include <string>
#include <vector>

/// What a pilot goes through before a phase of the flight, such as the landing.
struct CheckList {
    std::string name;
    std::vector<std::string> items;  // each a line; '|' makes two of one when it is stored
};
