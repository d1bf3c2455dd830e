#include "graphics/ConcurrentImageLoader.h"

#include <exception>
#include <filesystem>
#include <utility>

#include "foundation/Counted.h"

using namespace irr;

ConcurrentImageLoader::ConcurrentImageLoader(IrrlichtDevice& device)
    : files_(*device.getFileSystem()),
      driver_(*device.getVideoDriver()),
      thread_([this](const std::stop_token& end) { work(end); }) {}

void ConcurrentImageLoader::loadImage(const std::string& path, ImageCallback callback) {
    // The working directory may be another one when the file's turn comes.
    std::error_code error;
    const std::filesystem::path absolute = std::filesystem::absolute(path, error);
    {
        const std::lock_guard lock(mutex_);
        requests_.push_back({error ? path : absolute.string(), std::move(callback), nullptr});
    }
    requested_.notify_one();
}

void ConcurrentImageLoader::loadTexture(const std::string& path, TextureCallback callback) {
    const io::path absolute = files_.getAbsolutePath(path.c_str());
    video::ITexture* known = driver_.findTexture(absolute);
    if (!known) known = driver_.findTexture(path.c_str());
    if (known) return callback(known);

    loadImage(path, [this, absolute, callback = std::move(callback)](video::IImage* image) {
        video::ITexture* texture = nullptr;
        if (image) {
            texture = driver_.addTexture(absolute, image);
            image->drop();
        }
        callback(texture);
    });
}

void ConcurrentImageLoader::update() {
    std::vector<LoadInfo> ready;
    {
        const std::lock_guard lock(mutex_);
        ready.swap(results_);
    }
    for (LoadInfo& info : ready) info.callback(info.image.release());
}

void ConcurrentImageLoader::work(const std::stop_token& end) {
    std::unique_lock lock(mutex_);
    while (requested_.wait(lock, end, [this] { return !requests_.empty(); }) && !end.stop_requested()) {
        LoadInfo info = std::move(requests_.front());
        requests_.pop_front();
        lock.unlock();
        info.image.reset(decode(info.path));
        lock.lock();
        results_.push_back(std::move(info));
    }
}

video::IImage* ConcurrentImageLoader::decode(const std::string& path) const {
    // Irrlicht opens directories, too, and takes them for files of 2^63 bytes.
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return nullptr;
    try {
        Counted<video::IImage> image(driver_.createImageFromFile(path.c_str()));
        // A point is all that a damaged JPEG file gives.
        return image && image->getDimension() == core::dimension2du(1, 1) ? nullptr : image.release();
    } catch (const std::exception&) {  // a picture larger than the memory
        return nullptr;
    }
}
