#pragma once

#include "packager/Source.h"

/// Airspaces in OpenAir format. Arcs and circles become corners, 5° apart at most.
void readOpenAir(const Source& source, const ElementSink& sink);
