#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sensors/records/UATUplink_Data.h"

class AMetarTafBase;

// The weather that ground stations broadcast as text.

/// The texts among the frames of an uplink. With `trace` all frames go to the console.
std::vector<std::string> readTextProducts(const UATUplinkPackage& uplink, bool trace);

/// Null when the text is no METAR, SPECI or TAF, or names no station.
std::unique_ptr<AMetarTafBase> makeReportOfTextProduct(std::string_view text);
