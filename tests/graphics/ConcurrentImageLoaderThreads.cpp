#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <thread>
#include <vector>

#include "graphics/ConcurrentImageLoader.h"
#include "support/TestWindow.h"

using namespace irr;
using namespace video;

class ConcurrentImageLoaderThreads : public testing::Test {
protected:
    ConcurrentImageLoaderThreads() { std::filesystem::create_directory(folder); }
    ~ConcurrentImageLoaderThreads() override {
        std::filesystem::remove_all(folder);
        for (ITexture* texture : std::set(textures.begin(), textures.end()))
            engine::removeTexture(window.driver, texture);
    }

    /// An image file that can be told by its width.
    std::string file(const std::string& name, u32 width) {
        const std::string path = folder + "/" + name;
        IImage* image = window.driver.createImage(ECF_R8G8B8, {width, 16});
        image->fill(SColor(255, 100, 150, 200));
        EXPECT_TRUE(window.driver.writeImageToFile(image, path.c_str()));
        image->drop();
        return path;
    }

    template <class Condition>
    void updateUntil(ConcurrentImageLoader& loader, Condition condition) {
        for (int i = 0; i < 10000 && !condition(); ++i) {
            loader.update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    TestWindow window;
    std::vector<ITexture*> textures;  // what has come so far
    const std::function<void(ITexture*)> keep = [this](ITexture* texture) { textures.push_back(texture); };
    const std::string folder = testing::TempDir() + "images" + std::to_string(getpid());
};

TEST_F(ConcurrentImageLoaderThreads, DeliversInOrderAndNullForWhatIsNoImage) {
    std::ofstream(folder + "/broken.png") << "no picture";
    std::ofstream(folder + "/broken.jpg") << "no picture";
    std::filesystem::create_directory(folder + "/folder.jpg");
    const std::string paths[] = {file("a.png", 32),      folder + "/missing.png", folder + "/broken.png",
                                 folder + "/broken.jpg", folder + "/folder.jpg",  file("b.jpg", 64)};
    ConcurrentImageLoader loader(window.device);
    for (const std::string& path : paths) loader.loadTexture(path, keep);
    EXPECT_TRUE(textures.empty());
    updateUntil(loader, [&] { return textures.size() == std::size(paths); });

    std::vector<u32> widths;
    for (ITexture* texture : textures) widths.push_back(texture ? texture->getOriginalSize().Width : 0);
    EXPECT_EQ(widths, (std::vector<u32>{32, 0, 0, 0, 0, 64}));
}

TEST_F(ConcurrentImageLoaderThreads, AnswersAtOnceWhenTheTextureIsThere) {
    const std::string path = file("a.png", 32);
    ConcurrentImageLoader loader(window.device);
    loader.loadTexture(path, keep);
    loader.loadTexture(path, keep);  // before the first has come
    updateUntil(loader, [&] { return textures.size() == 2; });
    ASSERT_EQ(textures.size(), 2u);
    EXPECT_TRUE(textures[0] && textures[1]);

    loader.loadTexture(path, keep);
    loader.loadTexture(std::filesystem::relative(path), keep);
    ASSERT_EQ(textures.size(), 4u);
    for (ITexture* known : {textures[2], textures[3]})
        EXPECT_TRUE(known == textures[0] || known == textures[1]);
}

TEST_F(ConcurrentImageLoaderThreads, LoadsAgainFromACallback) {
    const std::string path = file("a.png", 32);
    ConcurrentImageLoader loader(window.device);
    int images = 0;
    std::function<void(IImage*)> next = [&](IImage* image) {
        ASSERT_TRUE(image);
        image->drop();
        if (++images < 5) loader.loadImage(path, next);
    };
    loader.loadImage(path, next);
    updateUntil(loader, [&] { return images == 5; });
    EXPECT_EQ(images, 5);
}

TEST_F(ConcurrentImageLoaderThreads, EndsWithRequestsOpen) {
    const std::string path = file("a.png", 512);
    for (int delayMs = 0; delayMs < 20; ++delayMs) {
        ConcurrentImageLoader loader(window.device);
        for (int i = 0; i < 50; ++i) loader.loadImage(path, [](IImage*) { FAIL(); });
        std::this_thread::sleep_for(std::chrono::milliseconds(delayMs));
    }
}
