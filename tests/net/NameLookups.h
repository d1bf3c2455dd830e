#pragma once

#include <dlfcn.h>
#include <netdb.h>

#include <atomic>
#include <chrono>
#include <string_view>
#include <thread>

/// Look-ups of names that end in ".test". They fail, after 5 s while `areSlow` is set.
struct NameLookups {
    static inline std::atomic<int> count = 0;
    static inline std::atomic<bool> areSlow = false;
};

// libcurl finds this function before the system's.
extern "C" [[gnu::weak]] int getaddrinfo(const char* name, const char* service, const addrinfo* hints,
                                         addrinfo** result) {
    if (name && std::string_view(name).ends_with(".test")) {
        ++NameLookups::count;
        for (int ms = 0; ms < 5000 && NameLookups::areSlow; ++ms)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return EAI_AGAIN;
    }
    static const auto system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return system(name, service, hints, result);
}
