#include <gtest/gtest.h>

#if defined(__SANITIZE_ADDRESS__)
// Mesa unloads its driver before the leak check, which could then no longer tell whose memory is left.
extern "C" int dlclose(void*) { return 0; }
#endif

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
