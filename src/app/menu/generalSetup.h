#pragma once

class Context;
class IniFile;

/// Lets the user edit the settings of the whole system. Sensors and recordings go on with others.
void runGeneralSetup(Context& context);

/// Hands the settings of the whole system to all who can take them over at any time.
void applyGeneralSettings(Context& context, const IniFile& settings);
