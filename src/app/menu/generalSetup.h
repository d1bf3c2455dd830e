#pragma once

class Context;

/// Lets the user edit the settings of the whole system, and applies them.
void runGeneralSetup(Context& context);
