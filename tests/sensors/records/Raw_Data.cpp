#include "sensors/records/Raw_Data.h"

#include <gtest/gtest.h>

#include "sensors/core/awaitFaultReports.h"

namespace {

Raw_Data makeSample() {
    Raw_Data sample;
    sample.gps.latitude = 48.5;
    sample.nmea = "ABC";
    sample.acc = {0.5, -9.81, 0};
    sample.gyr = {0, 0.25, 0};
    sample.magAvail = true;
    sample.integratedMatrix = {0, 1, 0, 1, 0, 0, 0, 0, 1};
    sample.deltaT1 = 0.02;
    return sample;
}

}  // namespace

TEST(Raw_Data, IsRecordedWithItsText) {
    const std::string empty(Raw_Data().serialize());
    EXPECT_EQ(empty.size(), 372U);
    EXPECT_EQ(empty.substr(0, 4), std::string("\x80\0\0\0", 4));
    EXPECT_EQ(empty.substr(4, 128), GPS_Data().serialize());

    const std::string image(makeSample().serialize());
    EXPECT_EQ(image.size(), 375U);
    EXPECT_EQ(image.substr(132, 7), std::string("\3\0\0\0ABC", 7));
    EXPECT_EQ(image.substr(139, 8), std::string("\0\0\0\0\0\0\xe0\x3f", 8));  // 0.5, acc.X
    EXPECT_EQ(image.substr(211, 4), std::string("\0\0\1\0", 4));

    Raw_Data read;
    EXPECT_TRUE(read.deserialize(image));
    EXPECT_EQ(read.nmea, "ABC");
    EXPECT_EQ(read.gps.latitude, 48.5);
    EXPECT_EQ(read.serialize(), image);
    Raw_Data copy = read;
    EXPECT_EQ(copy.serialize(), image);
}

TEST(Raw_Data, KeepsItsValuesWhenAnImageMakesNoSense) {
    const std::string image(makeSample().serialize());
    Raw_Data record;
    const std::string before(record.serialize());

    struct {
        std::size_t at;
        std::string bytes;
        std::string complaint;
    } cases[] = {
        {0, "\xff\xff\xff\xff", "Length error len: 375 length: -1\n"},
        {0, std::string("\x78\1\0\0", 4), "Length error len: 375 length: 376\n"},
        {0, std::string("\x7f\0\0\0", 4), ""},
        {132, "\xff\xff\xff\xff", ""},
        {132, "\xff\xff\xff\x7f", ""},
    };
    awaitFaultReports();
    for (const auto& c : cases) {
        testing::internal::CaptureStdout();
        EXPECT_FALSE(record.deserialize(std::string(image).replace(c.at, 4, c.bytes)));
        EXPECT_EQ(testing::internal::GetCapturedStdout(), c.complaint);
        EXPECT_EQ(record.serialize(), before);
    }

    // Last, since only the first complaints of a second are written.
    for (std::size_t size = 0; size < image.size(); ++size) {
        EXPECT_FALSE(record.deserialize(std::string(image, 0, size)));
        ASSERT_EQ(record.serialize(), before) << size;
    }
}

TEST(Raw_Data, IsPrinted) {
    EXPECT_EQ(makeSample().toString(),
              "acc: 0.5, -9.81, 0\n"
              "gyr: 0, 0.25, 0\n"
              "mag: 0, 0, 0\n"
              "accAvail: 0,  gyrAvail: 0,  magAvail: 1\n"
              "m: \n/0, 1, 0\\\n|1, 0, 0|\n\\0, 0, 1/\n\n"
              "delta: \n/1, 0, 0\\\n|0, 1, 0|\n\\0, 0, 1/\n\n"
              "deltaT0: 0 deltaT1: 0.02");
}
