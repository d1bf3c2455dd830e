#pragma once

#include "packager/Source.h"

/// A collection of features; README.md tells their properties. False when it is none.
[[nodiscard]] bool readGeoJson(const Source& source, const ElementSink& sink);
