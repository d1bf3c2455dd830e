#include "sensors/records/UATUplink_Data.h"

#include <gtest/gtest.h>

#include "sensors/core/images.h"

TEST(UATUplink_Data, IsRecordedPackageByPackage) {
    UATUplink_Data uplink;
    EXPECT_EQ(toHex(uplink.serialize()), "00000000");

    uplink.packages = {{1, 2, 3}, {}, {255}};
    const std::string image(uplink.serialize());
    EXPECT_EQ(toHex(image),
              "03000000"
              "03000000010203"
              "00000000"
              "01000000ff");

    UATUplink_Data read;
    EXPECT_TRUE(read.deserialize(image));
    EXPECT_EQ(read.packages, uplink.packages);
    EXPECT_TRUE(read.deserialize(std::string(4, '\0')));
    EXPECT_TRUE(read.packages.empty());
}

TEST(UATUplink_Data, NeverBelievesItsImage) {
    using Packages = std::vector<UATUplinkPackage>;
    struct {
        std::string image;
        Packages packages;
    } cases[] = {
        {"", {}},
        {std::string("\3\0\0", 3), {}},
        {std::string("\3\0\0\0"
                     "\1\0\0\0\x41"
                     "\1\0\0\0\x42"
                     "\2\0\0\0\x43",
                     19),
         {{0x41}, {0x42}, {}}},
        {std::string("\xff\xff\xff\xff"
                     "\0\0\0\0"
                     "\0\0\0\0"
                     "\0",
                     13),
         {{}, {}}},
        {std::string("\2\0\0\0"
                     "\xff\xff\xff\xff"
                     "\1\0\0\0\x42",
                     13),
         {{}, {}}},
    };
    UATUplink_Data uplink;
    for (const auto& c : cases) {
        uplink.packages = {{1}};
        EXPECT_TRUE(uplink.deserialize(c.image));
        EXPECT_EQ(uplink.packages, c.packages) << toHex(c.image);
    }
}

TEST(UATUplink_Data, TellsWhenItsImageOutgrowsTheBuffer) {
    testing::internal::CaptureStdout();
    UATUplink_Data uplink;
    uplink.packages.assign(2, UATUplinkPackage(432));
    EXPECT_EQ(uplink.serialize().size(), 876U);
    uplink.packages.emplace_back(432);
    EXPECT_EQ(uplink.serialize().size(), 1312U);
    uplink.serialize();
    uplink.packages.resize(1);
    uplink.print();
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "realloc bufLen: 2048\nUAT Package Count: 1\nUAT Package 0 has length 432\n");
}
