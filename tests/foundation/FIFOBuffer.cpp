/*
 * Checks that index 0 gives the newest value, that unfilled places read as the initial -1 and that
 * a full buffer drops its oldest.
 */
#include "foundation/FIFOBuffer.h"

#include <gtest/gtest.h>

TEST(FIFOBuffer, KeepsTheNewestValuesInOrder) {
    FIFOBuffer<double> buffer(3, -1);
    buffer.push(1);
    EXPECT_EQ(buffer[0], 1);
    EXPECT_EQ(buffer[1], -1);
    for (double value : {2, 3, 4}) buffer.push(value);
    EXPECT_EQ(buffer[0], 4);
    EXPECT_EQ(buffer[1], 3);
    EXPECT_EQ(buffer[2], 2);
}
