// The records of packages, the info bytes and the ini files of all ten kinds.

#include <gmock/gmock.h>

#include <cmath>

#include "charts/elements/AirportElement.h"
#include "charts/elements/AirspaceElement.h"
#include "charts/elements/GroundGeometryElement.h"
#include "charts/elements/altitudeCodes.h"
#include "charts/elements/elementFactories.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/ByteWriter.h"
#include "foundation/geo/earth.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/strings.h"
#include "support/corruption.h"
#include "support/fromHex.h"

namespace {

using enum IChartElement::Type;

// 8.5, 49.5, 9 and 50 as doubles
const std::string east = " 0000000000002140 ", north = " 0000000000c04840 ";
// Little-endian bytes: 00 00 00 00 00 00 21 40 is 0x4021000000000000, which is 8.5. The blanks at
// both ends keep the numbers apart when the strings are joined.
const std::string east2 = " 0000000000002240 ", north2 = " 0000000000004940 ";

// One element in three forms that have to agree. The tests go from the record to the other two and
// from the keys back to the record, so a value must be changed in all three.
struct Sample {
    std::string hex;
    // The type, then two bytes packed to suit the kind. The airspace has 0x5B and 0xB1: the upper
    // four bits are class 11, the lower twelve are 0x15B or 347, the code of its bottom at 1000 ft
    // (304.8 m).
    ElementInfo info;
    std::string keys;  ///< One a line, or with commas between them.
};

/// By type. Within a sample all numbers and texts differ.
const Sample samples[] = {
    {"00000000 01 02 00 94110000 e8030000 02000000 5450 01000000 4e 01000000 52 02000000" + east + north +
         east2 + north2,
     {0, 0x5B, 0xB1},
     "Type=AIRSPACE,excludes=1,mslReferenceTop=2,mslReferenceBottom=0,Top=4500,Bot=1000,Class=TP,name=N,Rem="
     "R,VCount=2,"
     "[0],Long=8.5,Lat=49.5,[1],Long=9,Lat=50"},
    {"01000000" + east + north + east2 + north2 +
         "01 02000000 4131 01000000 52 88130000 01 a00f0000 00 10270000 01 00 01",
     {1, 2, 0},
     "Type=AIRWAY_SEGMENT,startLong=8.5,startLat=49.5,endLong=9,endLat=50,SD=1,Name=A1,Rem=R,mea=5000,"
     "meaAvail=1,"
     "moca=4000,mocaAvail=0,maa=10000,maaAvail=1,highAltUsage=0,lowAltUsage=1"},
    {"02000000" + north + east + "01 2c010000 00000000 00 01 01000000 52",
     {2, 0x79, 0x0D},
     "Type=OBSTRUCTION,Long=8.5,Lat=49.5,Group=1,AGL=300,MSL=0,knownLighting=0,accuratePosition=1,Rem=R"},
    {"03000000" + north + east + "03000000 414243 01000000 52 01 00 01 00 01",
     {3, 0x15, 0},
     "Type=WAYPOINT,Long=8.5,Lat=49.5,Ident=ABC,Rem=R,highAltUsage=1,lowAltUsage=0,usedByAirways=1,pub=0,rp="
     "1"},
    {"04000000" + north + east + "02000000 4142 01000000 43",
     {4, 0, 0},
     "Type=MARK,Long=8.5,Lat=49.5,Name=AB,Rem=C"},
    {"05000000" + north + east + "5e010000 01000000 49 01000000 4e 01000000 52 00 01 01 00002040",
     {5, 6, 0},
     "Type=NDB,Long=8.5,Lat=49.5,Freq=350,Ident=I,Name=N,Rem=R,highAltUsage=0,lowAltUsage=1,usedByAirways=1,"
     "magneticVariation=2.5"},
    {"06000000" + north + east +
         "72000000 52030000 01000000 49 01000000 4e 01000000 46 01000000 52 02000000 "
         "03000000 373258 01 01 00 0000fac4",
     {6, 3, 0},
     "Type=VOR,Long=8.5,Lat=49.5,MHZ=114,KHZ=850,Ident=I,Name=N,FSS=F,Rem=R,VORType=VORDME,Tacan=72X,"
     "highAltUsage=1,"
     "lowAltUsage=1,usedByAirways=0,magneticVariation=-2000"},
    {"07000000" + north + east +
         "01000000 52 01000000 "
         // the runway
         "02000000 d0070000 64000000 5a000000 00000000 01000000 01" +
         east + north2 + "01" + east2 + north +
         "01 "
         "90010000 01 9a010000 01 00004040 01 00006040 01 03000000 30394c 03000000 323752 "
         "00000000 01000000 03000000 494c53 6e000000 2c010000 02 "
         // the airport again
         "95010000 01000000 49 01000000 4e 01000000 46 "
         "01000000 03000000 545752 02000000 76000000 13010000 77000000 f4010000 01 00 02 03 04 05 e8030000 "
         "03",
     {7, 0x3D, 0},
     "Type=AIRPORT,Long=8.5,Lat=49.5,Rem=R,RunCnt=1,Ele=405,Ident=I,Name=N,Fuel=F,FreqCnt=1,Clsd=1,Heli=0,"
     "Prv=2,Gldr=3,"
     "Towered=4,Military=5,TPAlt=1000,Accuracy=3,"
     "[Run0],Type=GRASS,Len=2000,Width=100,Dir=90,TP0=0,TP1=1,Light=1,Long0=8.5,Lat0=50,Long1=9,Lat1=49.5,"
     "Ele0=400,"
     "Ele1=410,Slope0=3,Slope1=3.5,Name0=09L,Name1=27R,App0Cnt=0,App1Cnt=1,App1\\00\\1.Name=ILS,App1\\00\\1."
     "MHZ=110,"
     "App1\\00\\1.KHZ=300,Accuracy=2,[Freq0],Count=2,Name=TWR,MHZ0=118,KHZ0=275,MHZ1=119,KHZ1=500"},
    {"08000000 0d 01 f6ff 6400000001000000 3900 0c00 02000000" + east + north + east2 + north2 +
         "01000000 4e 01000000 44",
     {8, 106, 13},
     "type=13,geotype=1,altitude=-10,additionalData=4294967396,maxWeight=57,maxWeightPerTire=12,posCount=2,"
     "name=N,"
     "description=D,[p0],Long=8.5,Lat=49.5,[p1],Long=9,Lat=50"},
    {"09000000 13 04000000 5065616b" + east + north + "f625",
     {9, 19, 0},
     "type=peak,name=Peak,Long=8.5,Lat=49.5,Alt=9718"},
};

// Each comma becomes a line break, so no value in the test data may contain one. "[0]" thus gets
// its own line and opens a section for the keys after it.
IniFile parseKeys(const std::string& keys) {
    IniFile ini;
    ini.setFromString(replaceString(keys, ",", "\n"));
    return ini;
}

// The type serves as index into the factories, so their order has to follow the type numbers.
std::unique_ptr<IChartElement> create(int type) { return getElementFactories()[type]->Create(); }

/// Null when the record is refused.
std::unique_ptr<IChartElement> fromRecord(int type, std::string_view record) {
    ByteReader reader(record);
    // Skips the type number, because readFromBuffer starts behind it.
    reader.little<std::int32_t>();
    auto element = create(type);
    element->readFromBuffer(reader);
    // Asked once, after the whole read, so readFromBuffer itself has to get through cut and
    // damaged records. Without the move the conditional would copy the unique_ptr, which does not
    // compile.
    return reader.ok() ? std::move(element) : nullptr;
}

// There is no refusal here as in fromRecord: the element comes back whatever the keys hold, even
// with NaN as a position.
std::unique_ptr<IChartElement> fromKeys(int type, const std::string& keys) {
    auto element = create(type);
    element->setFromIni(parseKeys(keys));
    return element;
}

// The result begins with the type number that fromRecord skips, so it can be compared with a
// sample's whole record or read again.
std::string toRecord(const IChartElement& element) {
    ByteWriter writer;
    element.write(writer);
    return writer.getBytes();
}

IniFile toIni(const IChartElement& element) {
    IniFile ini;
    element.writeToIni(ini);
    return ini;
}

ElementInfo toInfo(const IChartElement& element) {
    // Filled with 0xFF so that a byte which writeStaticData leaves untouched shows up. A mark, for
    // example, has to set its last two to 0.
    ElementInfo info = {0xFF, 0xFF, 0xFF};
    element.writeStaticData(info);
    return info;
}

// Needed for elements from ini files, where "Long=abc" becomes NaN. An element without points
// passes.
bool hasPlace(const IChartElement& element) {
    for (int i = 0; i < element.getAreaDefiningPointCount(); ++i)
        if (!isOnEarth(element.getAreaDefiningPoint(i))) return false;
    return true;
}

/// Asks for all that the database and the panels ask for.
void use(const IChartElement& element) {
    const units::UnitConverter converter(false);
    element.getIndicatedLabel(true, converter);
    element.createHTI(converter);
    element.createDescriptionString();
    element.getNavFrequencies();
    toInfo(element);
    for (int i = 0; i < element.getTrieInsertionNameCount(); ++i) element.getTrieInsertionName(i);
    for (int i = 0; i < element.getAreaDefiningPointCount(); ++i) {
        const ChartPosition point = element.getAreaDefiningPoint(i);
        // Holds for whatever gets this far: fromRecord has to refuse records with such points, and
        // elements from keys have passed hasPlace.
        EXPECT_TRUE(isOnEarth(point));
    }
}

class EachElementKind : public testing::TestWithParam<int> {
protected:
    // Members are initialised in the order of their declaration, so this one has to stand before
    // the two that depend on it.
    const int type = GetParam();
    const Sample& sample = samples[type];
    const std::string record = fromHex(sample.hex);
};

// Range leaves out its end, so the types run from 0 to typeCount - 1, and samples needs an entry
// for each of them.
INSTANTIATE_TEST_SUITE_P(All, EachElementKind, testing::Range(0, IChartElement::typeCount),
                         [](const auto& test) {
                             return getElementFactories()[test.param]->getStringDescriptor();
                         });

}  // namespace

// Pairs the reader of one form with the writer of the other. A mistake made alike in the reader
// and the writer of one form would cancel out if the element just went out and back.
TEST_P(EachElementKind, IsTheSameAsRecordAndAsIniFile) {
    const auto packaged = fromRecord(type, record);
    ASSERT_TRUE(packaged);
    EXPECT_EQ(packaged->getType(), type);
    EXPECT_EQ(toIni(*packaged).toString(), parseKeys(sample.keys).toString());
    EXPECT_EQ(toInfo(*packaged), sample.info);
    // Expected of each sample, although the records differ in their order: types 2 to 7 store the
    // latitude first, the others the longitude.
    EXPECT_EQ(packaged->getAreaDefiningPoint(0), (ChartPosition{8.5, 49.5}));
    EXPECT_EQ(packaged->isLowAltitudeRelevant(), type < GROUNDGEOMETRY);

    const auto own = fromKeys(type, sample.keys);
    EXPECT_EQ(toRecord(*own), record);
    EXPECT_EQ(toInfo(*own), sample.info);
}

// Each shorter piece of a record has to be refused. Damaged records may be refused or accepted,
// but what is accepted has to survive use. The last loop puts the largest and the smallest 32-bit
// number and -1 at each offset behind the type, also across the borders of fields.
TEST_P(EachElementKind, IsRefusedWhenCutAndHarmlessWhenDamaged) {
    for (std::size_t length = 0; length < record.size(); ++length)
        EXPECT_FALSE(fromRecord(type, record.substr(0, length))) << length;

    // Seeded with the type, so that a failure comes back in the next run.
    std::mt19937 random(type);
    testing::internal::CaptureStdout();  // obstructions print their page
    for (int round = 0; round < 500; ++round) {
        if (const auto element = fromRecord(type, corrupt(record, random))) use(*element);
        if (round % 5 != 0) continue;
        if (const auto element = fromKeys(type, corrupt(sample.keys, random)); hasPlace(*element))
            use(*element);
    }
    // The extremes of every number and count
    for (const char* extreme : {"ffffff7f", "00000080", "ffffffff"})
        for (std::size_t at = 4; at + 4 <= record.size(); ++at)
            if (const auto element = fromRecord(type, std::string(record).replace(at, 4, fromHex(extreme))))
                use(*element);
    // Ends the capture and drops the text. GoogleTest allows one capture of stdout at a time, so
    // the next type could not start its own without this.
    testing::internal::GetCapturedStdout();
}

TEST(ElementRecords, OfNewElementsHoldTheDefaults) {
    // The eight zero bytes serve as a coordinate or as two four-byte numbers, such as the MHz and
    // kHz of a VOR. The other two are texts behind their four-byte lengths: "0000" and "unnamed".
    const std::string zero = " 0000000000000000 ", noIdentifier = " 04000000 30303030 ",
                      unnamed = " 07000000 756e6e616d6564 ";
    const std::string defaults[] = {
        "00000000 00 01 01 00000000 00000000 00000000 00000000 00000000 00000000",
        "01000000" + zero + zero + zero + zero + "00" + unnamed +
            "00000000 0000000000 0000000000 0000000000 00 00",
        "02000000" + zero + zero + "00 00000000 00000000 00 00 00000000",
        "03000000" + zero + zero + noIdentifier + "00000000 00 00 00 01 00",
        "04000000" + zero + zero + unnamed + "00000000",
        "05000000" + zero + zero + "00000000" + noIdentifier + unnamed + "00000000 000000 0000fac4",
        "06000000" + zero + zero + zero + noIdentifier + unnamed + zero + zero + "000000 0000fac4",
        "07000000" + zero + zero + zero + "90e8ffff" + noIdentifier + unnamed + zero +
            "000000000000 ffffffff 00",
        "08000000 14 00 ff7f" + zero + "0000 0000 00000000 00000000 00000000",
        "09000000 00 00000000" + zero + zero + "0000",
    };
    for (int type = 0; type < IChartElement::typeCount; ++type) {
        EXPECT_EQ(toRecord(*create(type)), fromHex(defaults[type])) << type;
        if (type == AIRSPACE || type == AIRPORT) continue;  // these keep their lists
        // Filled first, so that a field which setDefaults forgets keeps its sample value and
        // spoils the record.
        const auto element = fromKeys(type, samples[type].keys);
        element->setDefaults();
        EXPECT_EQ(toRecord(*element), fromHex(defaults[type])) << type;
    }

    AirportElement airport;
    EXPECT_EQ(toRecord(airport).size(), 70u);
    airport.runways.emplace_back();
    airport.name = "Other";
    airport.setDefaults();
    // A new runway takes 96 bytes, and 70 + 96 = 166. So the runway has stayed and the name is
    // "unnamed" again; with "Other", two letters shorter, it would be 164.
    EXPECT_EQ(toRecord(airport).size(), 166u);
}

TEST(ElementRecords, NeedNumbersAsPositions) {
    const std::string notANumber = " 000000000000f87f ";
    EXPECT_FALSE(fromRecord(MARK, fromHex("04000000" + notANumber + east + "00000000 00000000")));

    AirportElement airport;
    RunwayEnd& end = airport.runways.emplace_back().ends[1];
    end.threshold.latitude = std::nan("");
    EXPECT_TRUE(fromRecord(AIRPORT, toRecord(airport)));
    // The NaN was ignored as long as the end had no threshold. With the flag set, the same value
    // makes the record invalid.
    end.hasThreshold = true;
    EXPECT_FALSE(fromRecord(AIRPORT, toRecord(airport)));
}

// Flags are read as numbers: "pub=2" sets its bit, "pub=true" does not. The airports without a
// runway also have 0x40, so "Heli=1" gives 0x40 + 0x02, while the case with RunCnt=1 lacks it.
TEST(ElementInfoBytes, HaveABitForEachFlag) {
    const struct {
        int type;
        const char* keys;
        // Altitudes beyond the range are clamped, so an obstruction at 30000 ft gets 0xFFFF. With
        // geotype=1, byte1 holds additionalData on a logarithmic scale of 255 / 16 steps for each
        // doubling: 2 gives 15.9, rounded to 16.
        int byte1, byte2;
    } cases[] = {
        {AIRWAY_SEGMENT, "highAltUsage=1", 1, 0},
        {WAYPOINT, "highAltUsage=1", 1, 0},
        {WAYPOINT, "lowAltUsage=1", 2, 0},
        {WAYPOINT, "usedByAirways=1", 4, 0},
        {WAYPOINT, "pub=2", 8, 0},
        {WAYPOINT, "pub=true", 0, 0},
        {WAYPOINT, "rp=1", 16, 0},
        {VOR, "highAltUsage=1", 1, 0},
        {VOR, "lowAltUsage=1", 2, 0},
        {NDB, "usedByAirways=1", 4, 0},
        {AIRPORT, "Heli=1", 0x42, 0},
        {AIRPORT, "RunCnt=1,Clsd=1,Towered=1", 0x11, 0},
        {AIRPORT, "Prv=1", 0x44, 0},
        {AIRPORT, "Gldr=1", 0x48, 0},
        {AIRPORT, "Military=1", 0x60, 0},
        {AIRSPACE, "Class=tp", 216, 0},
        {AIRSPACE, "Class=TSA,Bot=-999999", 0, 0xE0},
        {OBSTRUCTION, "MSL=-2000", 0, 0},
        {OBSTRUCTION, "MSL=30000", 0xFF, 0xFF},
        {GROUNDGEOMETRY, "type=9,additionalData=100", 0, 0xC9},
        {GROUNDGEOMETRY, "geotype=1", 0, 0xA0},
        {GROUNDGEOMETRY, "geotype=1,additionalData=2", 16, 0x80},
        {GROUNDGEOMETRY, "geotype=1,additionalData=65535", 255, 0x80},
        {GROUNDGEOMETRY, "geotype=2,additionalData=100", 0, 0x80},
    };
    for (const auto& [type, keys, byte1, byte2] : cases)
        EXPECT_THAT(toInfo(*fromKeys(type, keys)), testing::ElementsAre(type, byte1, byte2)) << keys;
}

TEST(ElementInfoBytes, TellAltitudeClassAndSize) {
    // Twelve bits cover -500 to 9000 m: (metres + 500) / 9500 * 4095, rounded and clamped. 0 m
    // gives 215.5 and so 216, 304.8 m gives 346.9 and so 347.
    for (const auto& [metres, code] :
         {std::pair{-600.0, 0}, {0, 216}, {304.8, 347}, {762, 544}, {9000, 4095}, {9500, 4095}})
        EXPECT_EQ(encode12BitAltitude(metres), code);
    EXPECT_NEAR(decode12BitAltitude(216), 1.0989, 1e-4);
    EXPECT_EQ(decode12BitAltitude(0x1FFF), 9000);
    // Sixteen bits over 9500 m make steps of about 0.145 m, so the tolerance is little more than
    // half a step.
    for (double metres = -500; metres <= 9000; metres += 47.5)
        EXPECT_NEAR(decode16BitAltitude(encode16BitObstacleAltitude(metres)), metres, 0.08);

    EXPECT_EQ(readStaticAirspaceClass({0, 0x5B, 0xB1}), 11);
    EXPECT_EQ(readStaticAirspaceClass({0, 0, 0xF0}), 0);

    // The scale has 255 steps for 16 doublings, starting at 15258. A thousand times that is 9.97
    // doublings, and 9.97 * 255 / 16 = 158.8 gives 159. Areas outside are clamped to 0 or 255.
    for (const auto& [area, code] : {std::pair{0.0, 0}, {100, 0}, {15258, 0}, {15258e3, 159}, {1e12, 255}})
        EXPECT_EQ(ggeAreaToByte(area), code);
    EXPECT_EQ(ggeByteToArea(0), 15258);
    EXPECT_NEAR(ggeByteToArea(255), 9.9995e8, 1e4);
}

// Numbers too large for 16 bits are clamped, flags become 0 or 1, and a negative count gives an
// empty list. A runway end needs both coordinates, so Lat0 stays empty when Long0 stands alone.
// Frequency lists of the same name are merged: MHZ0 of the second becomes MHZ1 of the first.
TEST(ElementIniFiles, GiveSoundValuesForMissingAndOddOnes) {
    const struct {
        int type;
        // One key is looked up after reading and writing back. The empty section is the part
        // before the first header, and "absent" means that the key was not written.
        const char *keys, *section, *key, *writtenBack;
    } cases[] = {
        {MARK, "Long=11.583333", "", "Long", "11.5833"},
        {MARK, "Long= \t8.5 \t", "", "Long", "8.5"},
        {MARK, "Long=abc", "", "Long", "nan"},  // the chart refuses it
        {MARK, "", "", "Name", ""},
        {AIRWAY_SEGMENT, "SD=2", "", "SD", "1"},
        {VOR, "VORType=vortac", "", "VORType", "VOR"},
        {VOR, "", "", "magneticVariation", "0"},
        {POI, "type=Peak", "", "type", ""},
        {POI, "Alt=40000", "", "Alt", "32767"},
        {POI, "Alt=-40000", "", "Alt", "-32768"},
        {AIRSPACE, "", "", "mslReferenceTop", "1"},
        {AIRSPACE, "mslReferenceBottom=0", "", "mslReferenceBottom", "0"},
        {AIRSPACE, "VCount=3,[0],Long=1,[1],Long=2", "2", "Long", "nan"},
        {AIRSPACE, "VCount=-1", "", "VCount", "0"},
        {GROUNDGEOMETRY, "posCount=-1", "", "posCount", "0"},
        {GROUNDGEOMETRY, "posCount=2000000000", "", "posCount", "1002"},
        {GROUNDGEOMETRY, "maxWeight=40000", "", "maxWeight", "32767"},
        {AIRPORT, "RunCnt=1", "Run0", "TP0", "0"},
        {AIRPORT, "RunCnt=1,[Run0],Type=grass", "Run0", "Type", "UNKNOWN"},
        {AIRPORT, "RunCnt=1,[Run0],Dir=271.9", "Run0", "Dir", "271"},
        {AIRPORT, "RunCnt=1,[Run0],Light=2", "Run0", "Light", "1"},
        {AIRPORT, "RunCnt=1,[Run0],Long0=8", "Run0", "Lat0", ""},
        {AIRPORT, "RunCnt=1,[Run0],Lat0=49", "Run0", "Lat0", ""},
        {AIRPORT, "RunCnt=1,[Run0],Ele1=12.7", "Run0", "Ele1", "12"},
        {AIRPORT, "RunCnt=1,[Run0],Slope1=3.5", "Run0", "Slope0", ""},
        {AIRPORT, "FreqCnt=2,[Freq0],Name=A,Count=1,[Freq1],Name=A,Count=1,MHZ0=120", "Freq0", "MHZ1", "120"},
        {AIRPORT, "FreqCnt=1,[Freq0],Name=A", "Freq0", "Name", "absent"},
    };
    for (const auto& [type, keys, section, key, writtenBack] : cases)
        EXPECT_EQ(toIni(*fromKeys(type, keys)).get(section, key, "absent"), writtenBack) << keys;
}

TEST(ElementIniFiles, LoseTheSectionsThatAnAirportNoLongerHas) {
    IniFile ini = toIni(*fromKeys(AIRPORT, "RunCnt=3,FreqCnt=1"));
    // Written over a file that has Run0 to Run2. The airport has to remove Run2 and not just
    // replace the sections it writes itself.
    fromKeys(AIRPORT, "RunCnt=2")->writeToIni(ini);
    EXPECT_THAT(ini.getSections(),
                testing::ElementsAre(testing::Key(""), testing::Key("Run0"), testing::Key("Run1")));
}
