#include <gtest/gtest.h>

#if defined(__SANITIZE_ADDRESS__)
#include <dlfcn.h>
#include <sanitizer/lsan_interface.h>

#include <GL/glx.h>  // last, for its macros

// Mesa unloads its driver before the leak check, which could then no longer tell whose memory is left.
extern "C" int dlclose(void*) { return 0; }

// Mesa 25 leaks memory when a connection first uses it. So that happens here, where nothing of ours runs, and
// the leak check leaves it out. All later leaks count.
extern "C" Display* XOpenDisplay(const char* name) {
    static const auto open = reinterpret_cast<decltype(&XOpenDisplay)>(dlsym(RTLD_NEXT, "XOpenDisplay"));
    Display* const display = open(name);
    const __lsan::ScopedDisabler disabler;
    if (display) glXQueryExtensionsString(display, DefaultScreen(display));
    return display;
}
#endif

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
