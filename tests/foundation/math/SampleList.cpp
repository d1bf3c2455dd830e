/*
 * Checks a list of timed samples that gives a weighted mean in which recent samples count more. A
 * list can feed derivatives and integrals, which are lists themselves and can feed others in turn;
 * adding or removing a sample passes on to them. Values come before times in the arguments. The
 * resolution is the gap that a new sample must exceed, and sigma sets the width of the weights
 * and, with the resolution, the number of samples kept.
 */
#include "foundation/math/SampleList.h"

#include <gtest/gtest.h>

using Vector = irr::core::vector3d<double>;

// The capacity is 3 * sigma / resolution as a whole number: 3 * 1 / 0.05 = 60, while 3 * 1 / 1000
// leaves 0. A negative width gives 0 as well.
TEST(SampleList, KeepsThreeWidthsOfSamples) {
    struct {
        double resolution, sigma;
        std::size_t capacity;
    } const cases[] = {
        {1, 3, 9},        {0.05, 0.6666666666666666, 40},    {0.05, 1, 60}, {0.001, 0.667, 2001},
        {0.001, 1, 3000}, {0.001, 1.9166666666666665, 5750}, {1000, 1, 0},  {1, -1, 0},
    };
    for (const auto& [resolution, sigma, capacity] : cases)
        EXPECT_EQ(SampleList<double>({resolution, sigma}).capacity(), capacity)
            << sigma << " / " << resolution;
}

TEST(SampleList, ForgetsTheOldestSamples) {
    SampleList<double> list({.resolution = 0.5, .sigma = 1.5}, 0, 0);
    for (int i = 1; i <= 100; ++i) {
        list.addSample(i, i);
        ASSERT_EQ(list.newest().value, i);
        // The sample from the constructor counts too, hence i + 1 until the nine places are full.
        ASSERT_EQ(list.size(), std::min(i + 1, 9));
        // Index 0 is the oldest sample: after 100 rounds the times run from 92 to 100.
        for (std::size_t k = 0; k < list.size(); ++k) ASSERT_EQ(list[k].time, i + 1.0 - list.size() + k);
    }
}

TEST(SampleList, IgnoresSamplesThatComeTooSoon) {
    SampleList<double> list({.resolution = 1, .sigma = 3}, 5, 0);
    SampleList<double>& derivative = list.addDerivative({.resolution = 0.1, .sigma = 3}, 0, 0);
    list.addSample(6, 0.5);
    // A gap of exactly the resolution is still too short. A sample that is ignored does not reach
    // the derivative either.
    list.addSample(6, 1);
    EXPECT_EQ(list.size(), 1u);
    EXPECT_EQ(derivative.size(), 1u);
    list.addSample(7, 1.5);
    EXPECT_EQ(list.newest().value, 7);
    EXPECT_EQ(derivative.size(), 2u);
}

TEST(SampleList, GoesOnWhenTheClockStartsAgain) {
    SampleList<double> list({.resolution = 1, .sigma = 3}, 100, 86399);
    SampleList<double>& derivative = list.addDerivative({.resolution = 0.025, .sigma = 1}, 0, 86398);
    // Time jumps back from 86399 to 0, which must not count as too soon.
    list.addSample(200, 0);
    list.addSample(210, 2);
    EXPECT_EQ(list.newest().value, 210);
    // From 200 to 210 in 2 seconds is 5 per second. The mean below weighs 200 by gauss(2, 3),
    // about 0.80, and the 100 from before the restart has no part in it.
    EXPECT_EQ(derivative.newest().value, 5);
    EXPECT_NEAR(list.calcLastValueBlured(), 205.55, 0.01);
}

TEST(SampleList, WithoutRoomDropsEverySample) {
    SampleList<double> list({.resolution = 1000, .sigma = 1}, 5, 7);
    EXPECT_EQ(list.newest().value, 5);
    // The first sample stays despite a capacity of 0, and this one comes just 893 after it, less
    // than the resolution. The next is far enough away to be taken, and the list is then cut to
    // nothing.
    list.addSample(6, 900);
    EXPECT_EQ(list.size(), 1u);
    list.addSample(6, 2000);
    EXPECT_EQ(list.size(), 0u);
    EXPECT_EQ(list.newest().time, 0);
    EXPECT_EQ(list.calcLastValueBlured(), 0);
    EXPECT_FALSE(list.popLastSample());
}

TEST(SampleList, FeedsItsDerivative) {
    SampleList<double> headings({.resolution = 0.1, .sigma = 1, .angles = true}, 350, 0);
    SampleList<double>& turnRate = headings.addDerivative({.resolution = 0.1, .sigma = 1}, 0, 0);
    SampleList<double>& change = turnRate.addDerivative({.resolution = 0.1, .sigma = 1}, 0, 0);
    headings.addSample(10, 1);
    // With angles set, 350 to 10 is a step of 20 and not of -340. The rate is dated halfway
    // between its two samples.
    EXPECT_EQ(turnRate.newest().value, 20);
    EXPECT_EQ(turnRate.newest().time, 0.5);
    headings.addSample(20, 2);
    EXPECT_EQ(turnRate.newest().value, 10);
    // The rates 20 at 0.5 and 10 at 1.5 give -10 per second, dated 1.
    EXPECT_EQ(change.newest().value, -10);
    EXPECT_EQ(change.newest().time, 1);

    SampleList<Vector> angles({.resolution = 0.1, .sigma = 1, .angles = true}, {170, 0, 359}, 0);
    const SampleList<Vector>& rates = angles.addDerivative({.resolution = 0.1, .sigma = 1}, {}, 0);
    angles.addSample({-170, 3, 1}, 1);
    // Each component takes its own short way round.
    EXPECT_EQ(rates.newest().value, Vector(20, 3, 2));
}

TEST(SampleList, FeedsItsIntegral) {
    SampleList<double> speeds({.resolution = 0.1, .sigma = 1}, 0, 0);
    const SampleList<double>& way = speeds.addIntegral({.resolution = 0.1, .sigma = 1}, 0, 0);
    speeds.addSample(1, 1);
    // The mean of both speeds times the gap: (0 + 1) / 2 is 0.5, then (1 + 3) / 2 adds 2. Unlike a
    // rate, the sum is dated at the newest sample.
    EXPECT_EQ(way.newest().value, 0.5);
    speeds.addSample(3, 2);
    EXPECT_EQ(way.newest().value, 2.5);
    EXPECT_EQ(way.newest().time, 2);
}

TEST(SampleList, TakesBackTheNewestSampleEverywhere) {
    SampleList<double> list({.resolution = 0.1, .sigma = 1}, 1, 0);
    const SampleList<double>& derivative = list.addDerivative({.resolution = 0.1, .sigma = 1}, 0, 0);
    const SampleList<double>& integral = list.addIntegral({.resolution = 0.1, .sigma = 1}, 0, 0);
    list.addSample(5, 1);
    EXPECT_GT(list.calcLastValueBlured(), 1);
    EXPECT_TRUE(list.popLastSample());
    EXPECT_EQ(list.newest().value, 1);
    EXPECT_EQ(derivative.size(), 1u);
    EXPECT_EQ(integral.size(), 1u);
    EXPECT_EQ(list.calcLastValueBlured(), 1);
    // The last remaining sample cannot be taken back.
    EXPECT_FALSE(list.popLastSample());
    EXPECT_EQ(list.size(), 1u);
}

TEST(SampleList, CountsRecentSamplesMore) {
    SampleList<double> list({.resolution = 0.1, .sigma = 1}, 4, 10);
    EXPECT_EQ(list.calcLastValueBlured(), 4);
    EXPECT_EQ(list.bluredTime(), 10);
    list.addSample(8, 11);
    // The older sample is one second from the newest, so it weighs about 0.607 against 1 and the
    // mean is about 6.49. The time is blurred with the same weights.
    const double weight = gauss(1, 1);
    EXPECT_NEAR(list.calcLastValueBlured(), (4 * weight + 8) / (weight + 1), 1e-12);
    EXPECT_NEAR(list.bluredTime(), (10 * weight + 11) / (weight + 1), 1e-12);
}

TEST(SampleList, TakesAnotherWindowWithTheNextSample) {
    SampleList<double> list({.resolution = 1, .sigma = 3}, 0, 0);
    for (int i = 2; i < 40; i += 2) list.addSample(i, i);
    const double blured = list.calcLastValueBlured();
    list.setWindow(0.5, 0.7);
    // The new window allows 3 * 0.7 / 0.5 = 4 samples, but nothing is cut and the mean stays as it
    // was until the next sample arrives.
    EXPECT_EQ(list.size(), 9u);
    EXPECT_EQ(list.calcLastValueBlured(), blured);
    // A gap of 1 would be too short for the old resolution, so the new one already decides here.
    // Samples 34, 36, 38 and 39 remain.
    list.addSample(39, 39);
    EXPECT_EQ(list.size(), 4u);
    EXPECT_EQ(list[0].value, 34);

    list.setWindow(0.5, 10);
    // Room for 3 * 10 / 0.5 = 60 samples keeps 140 to 199.
    for (int i = 40; i < 200; ++i) list.addSample(i, i);
    EXPECT_EQ(list.size(), 60u);
    EXPECT_EQ(list[0].value, 140);
}
