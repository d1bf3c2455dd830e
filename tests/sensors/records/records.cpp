// The records that hold a fixed number of values.

#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <vector>

#include "sensors/core/images.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

constexpr float none = std::numeric_limits<float>::quiet_NaN();

struct Case {
    std::shared_ptr<ISensorData> record;
    std::shared_ptr<ISensorData> other;  // of the same type, with other values
    int type;
    std::string image;
    std::string text;
};

template <class Record>
Case makeCase(Record record, int type, std::string image, std::string text, Record other = {}) {
    return {std::make_shared<Record>(record), std::make_shared<Record>(other), type, std::move(image),
            std::move(text)};
}

Attitude_Data makeAttitude() {
    Attitude_Data attitude({0.5, -0.25, 2, 0, 1, 0, -1, 0, 3});
    attitude.resetMode = 2;
    attitude.timeStamp = 7;
    return attitude;
}

LocGs_Data makeLocalizer() {
    LocGs_Data localizer(true);
    localizer.amplitude90Hz = 0.25;
    localizer.amplitude150Hz = 0.5;
    return localizer;
}

GPS_Data makeFix() {
    GPS_Data fix;
    fix.hours = 12;
    fix.minutes = 34;
    fix.seconds = 56;
    fix.milliseconds = 780;
    fix.timeStamp = 99;
    fix.latitude = 48.5;
    fix.longitude = -11.2;
    fix.fixQuality = 1;
    fix.satellites = 9;
    fix.altitude = 512.25;
    fix.fixType = 3;
    fix.pdop = 1.5;
    fix.hdop = 0.9;
    fix.vdop = 1.25;
    fix.status = 1;
    fix.day = 24;
    fix.month = 12;
    fix.year = 21;
    fix.groundSpeed = 98.5;
    fix.groundTrack = 271;
    fix.magneticVariation = 2.75;
    fix.timeAvailable = fix.altitudeAvailable = fix.dateAvailable = fix.trackAvailable = true;
    return fix;
}

std::vector<Case> makeCases() {
    return {
        makeCase(makeFix(), 0,
                 "0c00000022000000380000000c03000063000000000000000040484066666666666626c00100000009000000"
                 "000000000002804003000000000000000000f83fcdccccccccccec3f000000000000f43f0100000018000000"
                 "0c000000150000000000000000a058400000000000f0704000000000000006400100010001000100",
                 "Available Data: Time:1 Position:0 Altitude:1 DilutionOfPrecision:0 Date:1 Speed:0 "
                 "GroundTrack:1 MagneticVariation:0\n"
                 "Time (UTC): 12:34:56  Milliseconds: 780\n"
                 "timeStamp: 99\n"
                 "Date: 24.12.21\n"
                 "Latitude: 48° 30' N (48.500000°) Longitude: 11° 12' W (-11.200000°)\n"
                 "Fix Quality: 1\n"
                 "#Satellites: 9\n"
                 "Altitude: 512.250000 meters\n"
                 "Fix Type: 3\n"
                 "PDOP: 1.500000 HDOP: 0.900000 VDOP: 1.250000\n"
                 "Position/Velocity/Track Status: 1\n"
                 "GroundSpeed: 98.500000 knots\n"
                 "GroundTrack: 271.000000°\n"
                 "Magnetic Variation: 2.750000°\n"),
        makeCase(makeAttitude(), 1,
                 "000000000000e03f000000000000d0bf00000000000000400000000000000000000000000000f03f"
                 "0000000000000000000000000000f0bf000000000000000000000000000008400200000007000000",
                 "/0.5, -0.25, 2\\\n|0, 1, 0|\n\\-1, 0, 3/\n\ntimeStamp: 7\nReset Installation Matrix\n"),
        makeCase(Heading_Data(90.5, 0x01020304), 2, "0000000000a0564004030201",
                 "Heading: 90.5°  timeStamp: 16909060\n"),
        makeCase(Acceleration_Data(1, -9.81, 0.5), 3,
                 "000000000000f03f1f85eb51b89e23c0000000000000e03f00000000",
                 "Acceleration: X=1, Y=-9.81, Z=0.5  timeStamp: 0\n"),
        makeCase(Position_Data(11.5, 48.25, 5), 4, "0000000000002740000000000020484005000000",
                 "Longitude: 11.5 Latitude: 48.25 timeStamp: 5\n"),
        makeCase(Altitude_Data(), 5, "000000000000794000000000",
                 "Altitude: 400meters above MSL   timeStamp: 0\n", Altitude_Data(1, 2)),
        makeCase(GroundSpeed_Data(120, 1), 6, "0000000000005e4001000000",
                 "GroundSpeed: 120Knots  timeStamp: 1\n"),
        makeCase(VerticalSpeed_Data(-2.5, 2), 7, "00000000000004c002000000",
                 "Vertical Speed: -2.500000 m/s    timeStamp: 2\n"),
        makeCase(TurnRate_Data(3, 3), 8, "000000000000084003000000",
                 "TurnRate: 3.000000 °/s    timeStamp: 3\n"),
        makeCase(AirSpeed_Data(95, 4), 9, "0000000000c0574004000000",
                 "AirSpeed: 95.000000 Knots    timeStamp: 4\n"),
        makeCase(Pressure_Data(950, true, 4294967295), 10, "0000000000b08d40ffffffff",
                 "InsidePressure: 950.000000 mbars    timeStamp: 4294967295\n"),
        makeCase(Pressure_Data(Pressure_Data::missing, false, 0), 11, "0000000000c072c000000000",
                 "OutsidePressure: -300.000000 mbars    timeStamp: 0\n", Pressure_Data(1, false, 2)),
        makeCase(Temperature_Data(-12.5, true, 6), 12, "00000000000029c006000000",
                 "InsideTemperature: -12.500000 °C    timeStamp: 6\n"),
        makeCase(Temperature_Data(-12.5, false, 6), 13, "00000000000029c006000000",
                 "OutsideTemperature: -12.500000 °C    timeStamp: 6\n", Temperature_Data(1, false, 2)),
        makeCase(makeLocalizer(), 16, "0000803e0000003f",
                 "Localizer data: amplitude90Hz: 0.250000, amplitude150Hz: 0.500000\n", LocGs_Data(true)),
        makeCase(LocGs_Data(false), 17, "0000000000000000",
                 "Glideslope data: amplitude90Hz: 0.000000, amplitude150Hz: 0.000000\n", LocGs_Data(false)),
        makeCase(AngleOfAttack_Data(0.5, 1, AngleOfAttack_Data::PARTS, 8), 19, "0000003f0000803f0800000001",
                 "AngleOfAttack: 0.5 parts maxAngle: 1 parts  timeStamp: 8\n"),
        makeCase(AngleOfAttack_Data(0.5, 1, AngleOfAttack_Data::DEGREES, 8), 19, "0000003f0000803f0800000000",
                 "AngleOfAttack: 0.5° maxAngle: 1°  timeStamp: 8\n"),
        makeCase(ExtendedHeading_Data(none, 270, 9), 20, "0000c07f0000874309000000",
                 "True Heading: nan°  Magnetic Heading: 270°  timeStamp: 9\n"),
    };
}

}  // namespace

TEST(SensorRecords, AreRecordedByteForByte) {
    for (const Case& c : makeCases()) {
        SCOPED_TRACE(c.type);
        EXPECT_EQ(c.record->getType(), c.type);
        const std::string image(c.record->serialize());
        EXPECT_EQ(toHex(image), c.image);

        const std::string before(c.other->serialize());
        for (std::size_t size = 0; size < image.size(); ++size) {
            ASSERT_FALSE(c.other->deserialize(std::string(image, 0, size)));
            ASSERT_EQ(c.other->serialize(), before) << "after " << size << " bytes";
        }
        EXPECT_TRUE(c.other->deserialize(image + "what follows doesn't matter"));
        EXPECT_EQ(toHex(c.other->serialize()), c.image);
        EXPECT_EQ(c.other->getType(), c.type);
    }
}

TEST(SensorRecords, ArePrinted) {
    for (const Case& c : makeCases()) {
        testing::internal::CaptureStdout();
        c.record->print();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), c.text);
    }
}

TEST(SensorRecords, CanBeCopied) {
    GPS_Data fix = makeFix();
    const std::string image(fix.serialize());
    GPS_Data copy = fix;
    EXPECT_EQ(copy.serialize(), image);
    copy = GPS_Data();
    EXPECT_EQ(toHex(copy.serialize()),
              "ffffffffffffffffffffffffffffffff00000000000000000000f0bf000000000000f0bf00000000ffffffff"
              "000000000000f0bf01000000000000000000f0bf000000000000f0bf000000000000f0bf00000000ffffffff"
              "ffffffffffffffff000000000000f0bf000000000000f0bf000000008087c3c00000000000000000");
}

TEST(SensorRecords, TakeNothingThatCannotBeMeasured) {
    constexpr double nothing = std::numeric_limits<double>::quiet_NaN();
    constexpr double infinite = std::numeric_limits<double>::infinity();
    const auto refuses = []<class Record>(Record record, Record bad) {
        const std::string before(record.serialize());
        EXPECT_FALSE(record.deserialize(bad.serialize())) << record.getType();
        EXPECT_EQ(record.serialize(), before) << record.getType();
    };
    for (const double bad : {nothing, infinite, -infinite, 1e300}) {
        refuses(Heading_Data(), Heading_Data(bad, 1));
        refuses(Pressure_Data(900, false, 1), Pressure_Data(bad, false, 2));
        refuses(Temperature_Data(20, false, 1), Temperature_Data(bad, false, 2));
        refuses(Altitude_Data(), Altitude_Data(bad, 1));
        refuses(Acceleration_Data(), Acceleration_Data(0, 0, bad));
        refuses(Attitude_Data(), Attitude_Data(Matrix3x3{1, 0, 0, 0, 1, 0, 0, 0, bad}));
        GPS_Data fix = makeFix();
        fix.groundTrack = bad;
        refuses(makeFix(), fix);
    }
    refuses(Position_Data(), Position_Data(10, 91, 1));
    refuses(Altitude_Data(), Altitude_Data(50000, 1));
}

TEST(SensorRecords, KnowWhetherAValueIsMissing) {
    for (const double missing : {Pressure_Data::missing, 0.0, std::nan("")})
        EXPECT_FALSE(Pressure_Data(missing, true, 5).hasPressure()) << missing;
    EXPECT_TRUE(Pressure_Data(300, true, 5).hasPressure());

    for (const double missing : {Temperature_Data::missing, -274.0, std::nan("")})
        EXPECT_FALSE(Temperature_Data(missing, true, 5).hasTemperature()) << missing;
    EXPECT_TRUE(Temperature_Data(-60, true, 5).hasTemperature());

    EXPECT_FALSE(AirSpeed_Data().hasAirSpeed());
    EXPECT_TRUE(AirSpeed_Data(0, 5).hasAirSpeed()) << "the aircraft stands";

    EXPECT_FALSE(AngleOfAttack_Data().hasAngle());
    EXPECT_TRUE(AngleOfAttack_Data(0, 1, AngleOfAttack_Data::PARTS, 5).hasAngle());
}

TEST(GPS_Data, TellsThePositionToTheUser) {
    struct {
        double latitude;
        std::wstring text;
    } cases[] = {{48.5, L"48° 30' N"}, {-0.25, L"0° 15' S"}, {0, L"0° 0' N"}, {47.999999, L"47° 59.9999' N"}};
    GPS_Data fix;
    for (const auto& c : cases) {
        fix.latitude = c.latitude;
        EXPECT_EQ(fix.calcLatitudeString(), c.text);
    }
    fix.longitude = 11.2;
    EXPECT_EQ(fix.calcLongitudeString(), L"11° 12' E");
    fix.longitude = -180;
    EXPECT_EQ(fix.calcLongitudeString(), L"180° 0' W");
}
