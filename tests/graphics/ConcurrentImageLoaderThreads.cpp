/*
 * Runs ConcurrentImageLoader on image files written to a temporary folder and checks order,
 * ownership, withdrawal and shutdown. Results arrive only while the test calls update(), so
 * updateUntil() keeps calling it until enough has come. The fixture holds on to what loadTexture()
 * returns, since dropping these requests withdraws them.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>
#include <vector>

#include "graphics/ConcurrentImageLoader.h"
#include "support/TestWindow.h"

using namespace irr;
using namespace video;

class ConcurrentImageLoaderThreads : public testing::Test {
protected:
    ConcurrentImageLoaderThreads() { std::filesystem::create_directory(folder); }
    ~ConcurrentImageLoaderThreads() override { std::filesystem::remove_all(folder); }

    /// An image file that can be told by its width.
    std::string file(const std::string& name, u32 width) {
        const std::string path = folder + "/" + name;
        IImage* image = window.driver.createImage(ECF_R8G8B8, {width, 16});
        image->fill(SColor(255, 100, 150, 200));
        EXPECT_TRUE(window.driver.writeImageToFile(image, path.c_str()));
        image->drop();
        return path;
    }

    // Gives up silently after 10,000 rounds of at least a millisecond each, so callers have to
    // check afterwards whether the condition was met.
    template <class Condition>
    void updateUntil(ConcurrentImageLoader& loader, Condition condition) {
        for (int i = 0; i < 10000 && !condition(); ++i) {
            loader.update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    // Declared before the textures and so destroyed after them, while they still have a driver to
    // be released from.
    TestWindow window;
    std::vector<engine::OwnedTexture> textures;  // what has come so far
    const ConcurrentImageLoader::TextureCallback keep = [this](engine::OwnedTexture texture) {
        textures.push_back(std::move(texture));
    };
    std::vector<ConcurrentImageLoader::Request> requests;
    // The process id keeps test processes that run at the same time out of each other's folders.
    const std::string folder = testing::TempDir() + "images" + std::to_string(getpid());
};

TEST_F(ConcurrentImageLoaderThreads, DeliversInOrderAndNullForWhatIsNoImage) {
    std::ofstream(folder + "/broken.png") << "no picture";
    std::ofstream(folder + "/broken.jpg") << "no picture";
    std::filesystem::create_directory(folder + "/folder.jpg");
    const std::string paths[] = {file("a.png", 32),      folder + "/missing.png", folder + "/broken.png",
                                 folder + "/broken.jpg", folder + "/folder.jpg",  file("b.jpg", 64)};
    ConcurrentImageLoader loader(window.device);
    for (const std::string& path : paths) requests.push_back(loader.loadTexture(path, keep));
    // Nothing may be delivered from within loadTexture() itself.
    EXPECT_TRUE(textures.empty());
    updateUntil(loader, [&] { return textures.size() == std::size(paths); });

    // A null texture counts as width 0, so one list shows both the order and the four failures
    // between the two good files.
    std::vector<u32> widths;
    for (const auto& texture : textures) widths.push_back(texture ? texture->getOriginalSize().Width : 0);
    EXPECT_EQ(widths, (std::vector<u32>{32, 0, 0, 0, 0, 64}));
}

TEST_F(ConcurrentImageLoaderThreads, GivesEachItsOwnTextureAlsoOfLinkedFiles) {
    const std::string path = file("a.png", 32), link = folder + "/link.png";
    std::filesystem::create_symlink(path, link);
    ITexture* const others = window.driver.getTexture(path.c_str());
    ConcurrentImageLoader loader(window.device);
    // The same path twice and a link to the same file: three requests that must not end up sharing
    // a texture.
    for (const std::string& name : {path, path, link}) requests.push_back(loader.loadTexture(name, keep));
    updateUntil(loader, [&] { return textures.size() == 3; });
    ASSERT_EQ(textures.size(), 3u);
    // Releases two of the three; the first must still be usable.
    textures.resize(1);
    EXPECT_EQ(textures.front()->getOriginalSize().Width, 32u);
    textures.clear();
    // The texture that the driver itself holds under this path must survive the release of the
    // loader's textures.
    EXPECT_EQ(window.driver.findTexture(path.c_str()), others);
    engine::removeTexture(window.driver, others);
}

TEST_F(ConcurrentImageLoaderThreads, SkipsWhatNobodyWantsAnyMore) {
    const std::string large = file("large.png", 8192), wanted = file("a.png", 32);
    const u32 before = window.driver.getTextureCount();
    ConcurrentImageLoader loader(window.device);
    // Clearing the requests withdraws all 5000 at once. Were they still worked off, large pictures
    // would come before the wanted one and the width below would be 8192.
    for (int i = 0; i < 5000; ++i) requests.push_back(loader.loadTexture(large, keep));
    requests.clear();
    requests.push_back(loader.loadTexture(wanted, keep));
    updateUntil(loader, [&] { return !textures.empty(); });
    ASSERT_EQ(textures.size(), 1u);
    EXPECT_EQ(textures.front()->getOriginalSize().Width, 32u);
    EXPECT_EQ(window.driver.getTextureCount(), before + 1);
}

TEST_F(ConcurrentImageLoaderThreads, LoadsAgainFromACallback) {
    const std::string path = file("a.png", 32);
    ConcurrentImageLoader loader(window.device);
    int images = 0;
    // A std::function, because the callback has to name itself to pass itself on. It owns the
    // image it gets and has to drop it. The first load comes from the test, the other four from
    // within the callback.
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
    // The loader is destroyed after 0 to 19 ms, so that its end meets the work at different
    // stages. update() is never called, hence no callback may run.
    for (int delayMs = 0; delayMs < 20; ++delayMs) {
        ConcurrentImageLoader loader(window.device);
        for (int i = 0; i < 50; ++i) loader.loadImage(path, [](IImage*) { FAIL(); });
        std::this_thread::sleep_for(std::chrono::milliseconds(delayMs));
    }
}
