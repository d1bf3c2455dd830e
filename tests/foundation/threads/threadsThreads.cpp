#include <gtest/gtest.h>

#include <future>

#include "foundation/threads/threads.h"

/// The size of the stack that the calling thread runs on.
static std::size_t ownStackSize() {
    pthread_attr_t attributes;
    pthread_getattr_np(pthread_self(), &attributes);
    void* lowest = nullptr;
    std::size_t size = 0;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    return size;
}

TEST(ThreadsThreads, RunsOnAStackOfTheSizeAskedFor) {
    constexpr int size = 64 << 20;
    std::size_t usual = 0;
    std::size_t large = 0;
    pthread_t id;
    ASSERT_TRUE(createThread(
        id, [&] { usual = ownStackSize(); }, true));
    pthread_join(id, nullptr);
    ASSERT_TRUE(createThread(
        id, [&] { large = ownStackSize(); }, true, size));
    pthread_join(id, nullptr);
    EXPECT_GE(large, std::size_t{size});
    EXPECT_LT(usual, std::size_t{size});
    EXPECT_FALSE(createThread(
        id, [] { ADD_FAILURE(); }, true, 1));
}

TEST(ThreadsThreads, DetachedThreadsEndAlone) {
    std::promise<void> ran;
    pthread_t id;
    ASSERT_TRUE(createThread(
        id, [&] { ran.set_value(); }, false, -1));
    ran.get_future().wait();
}
