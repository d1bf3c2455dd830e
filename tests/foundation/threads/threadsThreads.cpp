/*
 * Starts threads through createThread() and checks from inside the thread how large its stack is,
 * and that a detached thread runs without being joined.
 */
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
    std::size_t found = 0;
    const auto find = [&] { found = ownStackSize(); };
    pthread_t id;
    ASSERT_TRUE(createThread(id, find, true));
    // The join has to come before found is read, because the thread writes it through a reference.
    pthread_join(id, nullptr);
    EXPECT_LT(found, std::size_t{size});
    ASSERT_TRUE(createThread(id, find, true, size));
    pthread_join(id, nullptr);
    EXPECT_GE(found, std::size_t{size});
    // One byte is no possible stack, so createThread() must return false and never run this.
    const auto fail = [] { ADD_FAILURE(); };
    EXPECT_FALSE(createThread(id, fail, true, 1));
}

TEST(ThreadsThreads, DetachedThreadsEndAlone) {
    std::promise<void> ran;
    const auto run = [&] { ran.set_value(); };
    pthread_t id;
    ASSERT_TRUE(createThread(id, run, false, -1));
    ran.get_future().wait();
}
