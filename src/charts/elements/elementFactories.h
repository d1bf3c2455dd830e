#pragma once

#include "charts/IChartElementFactory.h"

/// The factories of all ten kinds. They have no state, so the program and its tools share one set.
const ChartElementFactories& getElementFactories();
