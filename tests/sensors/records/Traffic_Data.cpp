#include "sensors/records/Traffic_Data.h"

#include <gtest/gtest.h>

#include "sensors/core/awaitFaultReports.h"
#include "sensors/core/images.h"

namespace {

TrafficElement makeTarget(std::uint32_t address, std::string name) {
    TrafficElement target;
    target.icaoAddress = address;
    target.longitude = 11.5;
    target.latitude = 48.25;
    target.altitude = 3250;
    target.velocity = 110;
    target.climbRate = -500;
    target.squawk = 7000;
    target.capabilityIndex = 9;
    target.track = 90.5;
    target.name = std::move(name);
    return target;
}

}  // namespace

TEST(Traffic_Data, IsRecordedInTheOrderOfAddresses) {
    Traffic_Data traffic;
    traffic.version = 3;
    EXPECT_EQ(toHex(traffic.serialize()), "03");

    traffic.targets[43981] = makeTarget(43981, "N10A");
    const std::string image(traffic.serialize());
    EXPECT_EQ(toHex(image),
              "03cdab000000000000000027400000000000204840b20c00006e0000000cfeffff581b0000090000000000b542"
              "4e3130410000000000");

    traffic.targets[291] = makeTarget(291, "TWELVELETTER");
    const std::string both(traffic.serialize());
    EXPECT_EQ(both.substr(1, 4), std::string("\x23\1\0\0", 4));
    EXPECT_EQ(both.substr(54), image.substr(1));

    Traffic_Data read;
    read.targets[1];
    EXPECT_TRUE(read.deserialize(both));
    EXPECT_EQ(read.version, 3);
    ASSERT_EQ(read.targets.size(), 2U);
    EXPECT_EQ(read.targets[43981].name, "N10A");
    EXPECT_EQ(read.targets[291].name, "TWELVELET");
    EXPECT_EQ(read.serialize(), both);
    EXPECT_TRUE(read.deserialize(""));
    EXPECT_TRUE(read.targets.empty());
}

TEST(Traffic_Data, ReadsWholeTargetsOnly) {
    Traffic_Data traffic;
    traffic.targets[5] = makeTarget(5, "FIRST");
    const std::string image(traffic.serialize());
    traffic.targets[5].name = "SECOND";
    const std::string second(traffic.serialize());

    awaitFaultReports();
    testing::internal::CaptureStdout();
    EXPECT_TRUE(traffic.deserialize(image + second.substr(1, 20)));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Error: Wrong traffic format.\n");
    ASSERT_EQ(traffic.targets.size(), 1U);
    EXPECT_EQ(traffic.targets[5].name, "FIRST");

    EXPECT_TRUE(traffic.deserialize(image + second.substr(1)));
    ASSERT_EQ(traffic.targets.size(), 1U);
    EXPECT_EQ(traffic.targets[5].name, "SECOND");
}

TEST(Traffic_Data, KnowsWhetherATargetHasAPosition) {
    TrafficElement target;
    EXPECT_FALSE(target.hasPosition());
    target.latitude = 48;
    EXPECT_FALSE(target.hasPosition());
    target.longitude = -359.99;
    EXPECT_TRUE(target.hasPosition());
}

TEST(Traffic_Data, IsPrinted) {
    Traffic_Data traffic;
    traffic.targets[291] = makeTarget(291, "N10A");
    testing::internal::CaptureStdout();
    traffic.print();
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "Traffic data version: 0\n"
              "-> name: N10A, icaoAddress: 291, longitude: 11.500000, latitude: 48.250000, altitude: 3250, "
              "velocity: 110, climbRate: -500, squawk: 7000, capabilityIndex: 9\n");
}
