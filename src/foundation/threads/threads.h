#pragma once

#include <pthread.h>

#include <functional>

/// For threads that need a stack of their own size or may outlive their owner; all others are std::jthreads.
/// A stack size of 0 or less takes the system's default. The id of a joinable thread has to go to
/// pthread_join(). False when no thread could be started; the function is then gone without having run.
bool createThread(pthread_t& id, std::function<void()> function, bool joinable, int stackSize = 0);

/// Tells thread-aware operations who calls them. Each thread that calls such operations makes its own.
struct ThreadInfo {
    void* context = nullptr;
};
