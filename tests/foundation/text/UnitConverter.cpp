/*
 * Tests the default units per quantity: the two built-in sets, reading them from an INI section,
 * converting values into them and the text that describes them to the settings editor. Labels
 * serve as the visible sign of the chosen unit. The factor tables are also checked against
 * themselves, so a wrong entry is found without a second table.
 */
#include "foundation/text/UnitConverter.h"

#include <gmock/gmock.h>

#include "foundation/text/IniFile.h"
#include "foundation/text/UnicodeCfgParser.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

using namespace units;
using testing::ElementsAre;

namespace {

// The expected labels in the tests below follow this order.
constexpr Quantity quantities[] = {DISTANCE, ALTITUDE, SPEED, VERTICAL_SPEED, PRESSURE, TEMPERATURE};

std::vector<std::wstring> labels(const UnitConverter& converter) {
    std::vector<std::wstring> result;
    for (Quantity quantity : quantities) result.push_back(converter.getDefaultUnitLabel(quantity));
    return result;
}

}  // namespace

TEST(UnitConverter, StartsWithEitherSetOfUnits) {
    EXPECT_THAT(labels(UnitConverter(true)), ElementsAre(L"NM", L"ft", L"kts", L"ft/min", L"Hg", L"\u00B0F"));
    EXPECT_THAT(labels(UnitConverter(false)), ElementsAre(L"km", L"m", L"km/h", L"m/s", L"mbar", L"\u00B0C"));
}

TEST(UnitConverter, ReadsKnownUnitsOnly) {
    IniFile ini;
    // ALTITUDE accepts any length unit, even NM, and knots is another name for kts. MBAR is not
    // known in capitals, so the pressure keeps its former unit, as does the distance, which is not
    // mentioned. The spelling Celcius is accepted.
    ini.setFromString(
        "ALTITUDE = NM\nSPEED = kts\nVERTICAL_SPEED = knots\nPRESSURE = MBAR\nTEMPERATURE = Celcius\n");
    UnitConverter converter(true);
    converter.readDefaultUnitsFromIni(ini, "");
    EXPECT_THAT(labels(converter), ElementsAre(L"NM", L"NM", L"kts", L"kts", L"Hg", L"\u00B0C"));
}

TEST(UnitConverter, Converts) {
    const UnitConverter aviation(true), metric(false);
    EXPECT_DOUBLE_EQ(metric.convertToDefaultUnit(ALTITUDE, 1000, FT), 304.8);
    EXPECT_DOUBLE_EQ(aviation.convertToDefaultUnit(ALTITUDE, 100, M), 328.08);
    EXPECT_DOUBLE_EQ(metric.convertToDefaultUnit(SPEED, 100, KNOTS), 185.2);
    // The result is in inches of mercury, and 29.92 is itself rounded, hence the wide tolerance.
    EXPECT_NEAR(aviation.convertToDefaultUnit(PRESSURE, 1013.25, MBAR), 29.92, 0.005);
    // Temperatures need an offset as well as a factor: 20 * 9 / 5 + 32 = 68.
    EXPECT_DOUBLE_EQ(aviation.convertToDefaultUnit(TEMPERATURE, 20, CELSIUS), 68);
    EXPECT_DOUBLE_EQ(metric.convertToDefaultUnit(TEMPERATURE, 68, FAHRENHEIT), 20);
}

// A slip of a digit or a row in the tables would show here: there and back is the same to 0.01 %.
TEST(UnitConverter, FactorsFitTogether) {
    for (int to = 0; to < 5; ++to) {
        for (int from = 0; from < 5; ++from) {
            for (const auto& factors : {UnitConverter::lengthFactors, UnitConverter::speedFactors}) {
                EXPECT_NEAR(factors[to][from] * factors[from][to], 1, 1e-4) << to << ' ' << from;
                // Going through unit 0 has to give the same as going directly. This finds a pair
                // of entries that are wrong but still each other's inverse.
                EXPECT_NEAR(factors[to][from] / (factors[to][0] * factors[0][from]), 1, 1e-4)
                    << to << ' ' << from;
            }
        }
    }
}

TEST(UnitConverter, UnderstandsEveryUnitThatTheEditorOffers) {
    UnicodeCfgParser description(4);
    description.parse(UnitConverter::getIniEditorCfg());
    ASSERT_EQ(description.getResult().size(), 6u);
    for (Quantity quantity : quantities) {
        // The quantity serves as index, so the entries of the description have to stand in the
        // order of the enumeration.
        const auto& entry = description.getResult()[quantity];
        // The first token is the key in the INI file and the third lists the options, separated by
        // semicolons.
        for (const std::string& option : parseSeparatedString(convertWStringToUtf8String(entry[2]), ';')) {
            IniFile ini;
            ini.set("S", convertWStringToUtf8String(entry[0]), option);
            // The two converters start with different units for each quantity. An option that is
            // not understood would leave both as they were, so equal units afterwards prove that
            // it was read.
            UnitConverter one(true), other(false);
            one.readDefaultUnitsFromIni(ini, "S");
            other.readDefaultUnitsFromIni(ini, "S");
            EXPECT_EQ(one.getDefaultUnit(quantity), other.getDefaultUnit(quantity)) << option;
        }
    }
}
