#include "charts/IChartElement.h"

#include "foundation/text/IniFile.h"

std::string IChartElement::createHTI(const units::UnitConverter&) const {
    return "\\S0\\0\\0\\0\\1\\\\T\"n/A\"\\n\\n";
}

void IChartElement::print() const {
    IniFile ini;
    writeToIni(ini);
    ini.print();
}
