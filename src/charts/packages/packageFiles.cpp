#include "charts/packages/packageFiles.h"

#include "foundation/files/Logger.h"

void packageFiles::logDamage(const std::string& path) { writeLog("Damaged chart file: " + path + "\n"); }
