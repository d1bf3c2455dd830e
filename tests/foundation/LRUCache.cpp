/*
 * Checks which entries a bounded cache drops, what it counts as a miss and when it releases its
 * values. Both a lookup and a replacement renew an entry's age. Shared pointers make the releases
 * visible through their use count.
 */
#include "foundation/LRUCache.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

TEST(LRUCache, ForgetsWhatWasUnusedForLongest) {
    LRUCache<int, std::string> cache(2);
    cache.addElement(1, "one");
    cache.addElement(2, "two");
    // The lookup makes key 1 the more recent one, so key 3 pushes out key 2.
    cache.find(1);
    cache.addElement(3, "three");
    EXPECT_EQ(cache.find(2), nullptr);
    ASSERT_TRUE(cache.find(1));
    EXPECT_EQ(*cache.find(1), "one");
    EXPECT_TRUE(cache.find(3));
}

TEST(LRUCache, CountsOnlyUnknownKeysAsMisses) {
    LRUCache<int, std::unique_ptr<int>> cache(2);
    EXPECT_FALSE(cache.find(1));
    // A stored null is still a hit, because find returns a pointer to the value and not the value.
    cache.addElement(1, nullptr);
    EXPECT_TRUE(cache.find(1));
    cache.clear();
    EXPECT_EQ(cache.getMissCount(), 1u);
    EXPECT_FALSE(cache.find(1));
    EXPECT_EQ(cache.getMissCount(), 2u);
}

TEST(LRUCache, AValueReplacedIsAsRecentAsANewOne) {
    LRUCache<int, int> cache(2);
    cache.addElement(1, 10);
    cache.addElement(2, 20);
    cache.addElement(1, 11);
    EXPECT_EQ(cache.getSize(), 2u);
    cache.addElement(3, 30);
    ASSERT_TRUE(cache.find(1));
    EXPECT_EQ(*cache.find(1), 11);
    EXPECT_FALSE(cache.find(2));
}

TEST(LRUCache, DeletesTheValuesItForgets) {
    const auto value = std::make_shared<int>(0);
    LRUCache<int, std::shared_ptr<int>> cache(4);
    for (int key = 0; key < 6; ++key) cache.addElement(key, value);
    // Keys 2 to 5 remain, which makes four copies besides the local one.
    EXPECT_EQ(value.use_count(), 5);
    cache.setCapacity(2);
    EXPECT_EQ(value.use_count(), 3);
    EXPECT_TRUE(cache.find(5));
    cache.removeElement(5);
    // Key 0 was dropped long ago, so only the removal of key 5 lowers the count, from 3 to 2.
    cache.removeElement(0);
    EXPECT_EQ(value.use_count(), 2);
    cache.setCapacity(0);
    cache.addElement(7, value);
    EXPECT_EQ(value.use_count(), 1);
}
