#pragma once

#include <string>
#include <string_view>

/// What a class word such as "CTR" means. Letter case counts; other words get just a title.
std::string describeAirspaceClass(std::string_view airspaceClass);
