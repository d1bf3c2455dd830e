/*
 * Flies from {10, 50} to {12, 49} in steps of 0.1 and expects no allocation after the course list
 * has been calculated.
 */
#include <gtest/gtest.h>

#include "bench/support.h"
#include "procedures/TestPlan.h"

TEST(Guidance, AllocatesNothing) {
    PlainFactory factory;
    const std::unique_ptr<IProcedure> direct = factory.to({12, 49});
    direct->calculateCourseList({10, 50}, 1000, 0);
    const long before = allocations;
    for (double east = 0; east < 2; east += 0.1)
        direct->updatePosRelated({10 + east, 50 - east / 2}, 1000, 100, 130);
    EXPECT_EQ(allocations, before);
    EXPECT_LT(direct->getLength(), 6);
}
