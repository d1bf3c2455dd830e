/*
 * Starts a POSIX thread that runs a std::function, which travels through the void pointer as a
 * heap object.
 */
#include "foundation/threads/threads.h"

#include <memory>
#include <utility>

using Function = std::function<void()>;

static void* runFunction(void* argument) {
    // Owns the function from here on, so it is deleted when the thread's work is done.
    const std::unique_ptr<Function> function(static_cast<Function*>(argument));
    (*function)();
    return nullptr;
}

bool createThread(pthread_t& id, Function function, bool joinable, int stackSize) {
    pthread_attr_t attributes;
    if (pthread_attr_init(&attributes) != 0) return false;
    pthread_attr_setdetachstate(&attributes, joinable ? PTHREAD_CREATE_JOINABLE : PTHREAD_CREATE_DETACHED);
    auto argument = std::make_unique<Function>(std::move(function));
    const bool started = (stackSize <= 0 ||
                          pthread_attr_setstacksize(&attributes, static_cast<std::size_t>(stackSize)) == 0) &&
                         pthread_create(&id, &attributes, runFunction, argument.get()) == 0;
    // The thread may have deleted the function already, so the pointer is only let go, not
    // followed. After a failure it still belongs to this scope and is deleted here.
    if (started) static_cast<void>(argument.release());  // the thread deletes it
    pthread_attr_destroy(&attributes);
    return started;
}
