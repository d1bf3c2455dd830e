/*
 * Decodes one small JPEG from memory in two threads at once, through the same device and driver.
 * The picture is written by the driver first and its file deleted once read.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <thread>

#include "support/TestWindow.h"

using namespace irr;
using namespace video;

TEST(EngineThreads, DecodeJpegsAtTheSameTime) {
    TestWindow window;
    // The process number keeps test runs at the same time from sharing a file.
    const std::string path = testing::TempDir() + "small" + std::to_string(getpid()) + ".jpg";
    IImage* image = window.driver.createImage(ECF_R8G8B8, {8, 8});
    image->fill(SColor(255, 1, 2, 3));
    ASSERT_TRUE(window.driver.writeImageToFile(image, path.c_str()));
    image->drop();
    std::ifstream file(path, std::ios::binary);
    std::string jpeg(std::istreambuf_iterator<char>(file), {});
    std::remove(path.c_str());

    const auto decode = [&] {
        // Irrlicht's loader keeps the name in one place, which has to grow each time.
        for (std::size_t length = 1; length < 10000; length += 10) {
            io::IReadFile* memory = window.device.getFileSystem()->createMemoryReadFile(
                jpeg.data(), static_cast<s32>(jpeg.size()), (std::string(length, 'x') + ".jpg").c_str());
            IImage* decoded = window.driver.createImageFromFile(memory);
            ASSERT_TRUE(decoded);
            decoded->drop();
            memory->drop();
        }
    };
    // Joins when it is destroyed, which is before decode, jpeg and window go, as they were
    // declared earlier.
    const std::jthread worker(decode);
    decode();
}
