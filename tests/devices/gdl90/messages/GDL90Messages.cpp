/*
 * Checks a store that keeps messages by type, forgets them after a while and smooths those of a
 * Talos. Each is stored with the program's time and, for a Talos, carries a time stamp of its own;
 * asking needs the time again, to judge the age.
 */
#include "devices/gdl90/messages/GDL90Messages.h"

#include <gtest/gtest.h>

namespace {

TalosPressureMessage air(double time, float pressure) {
    TalosPressureMessage message;
    message.valid = true;
    message.timeStamp = time;
    message.staticPressure = pressure;
    return message;
}

// Gives 0 when there is no message, a pressure that no test stores.
float getPressure(const GDL90Messages& messages, double now) {
    const auto* const message = messages.getMsgIfValid<TalosPressureMessage>(now);
    return message ? message->staticPressure : 0;
}

TEST(GDL90Messages, AreForgottenAfterAWhile) {
    GDL90Messages messages;
    EXPECT_FALSE(messages.getMsgIfValid<FFAHRSMessage>(0));
    messages.store(FFAHRSMessage(), 10);
    // The age has to stay below 1.
    EXPECT_TRUE(messages.getMsgIfValid<FFAHRSMessage>(10.99));
    EXPECT_FALSE(messages.getMsgIfValid<FFAHRSMessage>(11));
}

TEST(GDL90Messages, OfATalosAreTakenInTheirOrderAndSmoothed) {
    GDL90Messages messages;
    messages.store(air(5, 1000), 10);
    EXPECT_EQ(getPressure(messages, 10), 1000);
    messages.store(air(6, 900), 11);
    // The new value counts for 0.3: 0.7 * 1000 + 0.3 * 900.
    EXPECT_FLOAT_EQ(getPressure(messages, 11), 970);

    // The other link was slower.
    messages.store(air(6, 900), 12);
    // The repeated stamp 6 is passed over; smoothing again would give 949.
    EXPECT_FLOAT_EQ(getPressure(messages, 12), 970);
    // The device was switched off and on.
    messages.store(air(1, 870), 12.6);
    EXPECT_FLOAT_EQ(getPressure(messages, 12.6), 940);
    // It was in another valley.
    messages.store(air(2, 800), 20);
    // After the long gap smoothing starts afresh, or this would be 898.
    EXPECT_FLOAT_EQ(getPressure(messages, 20), 800);

    auto invalid = air(3, 700);
    invalid.valid = false;
    messages.store(invalid, 21);
    EXPECT_FLOAT_EQ(getPressure(messages, 21), 800);
}

TEST(GDL90Messages, OfATalosAreSmoothedTheShorterWayRound) {
    GDL90Messages messages;
    TalosCompassMessage compass;
    TalosAttitudeMessage attitude;
    compass.valid = attitude.valid = true;
    compass.timeStamp = attitude.timeStamp = 1;
    compass.heading = 350;
    compass.trueHeading = 10;
    attitude.yaw = 3.1F;
    messages.store(compass, 10);
    messages.store(attitude, 10);
    compass.timeStamp = attitude.timeStamp = 2;
    compass.heading = 20;
    compass.trueHeading = 340;
    attitude.yaw = -3.1F;
    messages.store(compass, 10);
    messages.store(attitude, 10);
    const auto* const smoothed = messages.getMsgIfValid<TalosCompassMessage>(10);
    ASSERT_TRUE(smoothed);
    // From 350 to 20 is 30 degrees across north, and 0.3 of that is 9; the true heading goes 9
    // back from 10.
    EXPECT_NEAR(smoothed->heading, 359, 1e-4);
    EXPECT_NEAR(smoothed->trueHeading, 1, 1e-4);
    EXPECT_NEAR(messages.getMsgIfValid<TalosAttitudeMessage>(10)->yaw, 3.1249, 1e-3);
}

}  // namespace
