#pragma once

/// Makes of receivers that need special care.
enum class GDL90Flavor { Generic, Talos, Levil, PilotAware, uAvionix };
