#pragma once

#include "ahrs/fusion/FusionPlatform.h"

class Context;

/// This computer with the program's screen and its files in data/. The context has to outlive the result.
FusionPlatform createFusionPlatform(Context& context);
