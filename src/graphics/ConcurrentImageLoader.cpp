/*
 * Passes image files through two queues: requests go to one loading thread, and decoded images
 * come back to whoever calls update(). One mutex guards both queues but is free while a file is
 * decoded or a callback runs. A texture request is an image request whose callback makes the
 * texture, since the driver may create it only in update().
 */
#include "graphics/ConcurrentImageLoader.h"

#include <exception>
#include <filesystem>
#include <utility>

#include "foundation/Counted.h"

using namespace irr;

// The thread starts at once and uses the queues, the mutex and the driver, so it has to be the
// last member to be built.
ConcurrentImageLoader::ConcurrentImageLoader(IrrlichtDevice& device)
    : driver_(*device.getVideoDriver()), thread_([this](const std::stop_token& end) { work(end); }) {}

void ConcurrentImageLoader::loadImage(const std::string& path, ImageCallback callback) {
    add(path, std::move(callback), [] { return true; });
}

void ConcurrentImageLoader::add(const std::string& path, ImageCallback callback,
                                std::function<bool()> isWanted) {
    // The working directory may be another one when the file's turn comes.
    std::error_code error;
    const std::filesystem::path absolute = std::filesystem::absolute(path, error);
    {
        const std::lock_guard lock(mutex_);
        requests_.push_back(
            {error ? path : absolute.string(), std::move(callback), std::move(isWanted), nullptr});
    }
    requested_.notify_one();
}

ConcurrentImageLoader::Request ConcurrentImageLoader::loadTexture(const std::string& path,
                                                                  TextureCallback callback) {
    // The caller gets the only lasting reference to the callback and the queue just a weak one, so
    // dropping the request cancels it.
    const auto request = std::make_shared<const TextureCallback>(std::move(callback));
    const std::weak_ptr pending = request;
    const auto makeTexture = [this, path, pending](video::IImage* loaded) {
        const Counted<video::IImage> image(loaded);
        // Asked again here, because the request may have been dropped after decoding. The
        // reference also keeps the callback alive if it drops its own request while it runs.
        const auto callback = pending.lock();
        if (!callback) return;
        // Not by the file's own name, under which others would find it.
        const io::path name = ("own " + path).c_str();
        (*callback)({image ? driver_.addTexture(name, image.get()) : nullptr, {&driver_}});
    };
    add(path, makeTexture, [pending] { return !pending.expired(); });
    return request;
}

void ConcurrentImageLoader::update() {
    ++frame_;
    std::vector<LoadInfo> ready;
    {
        // Held for the swap only: a callback may ask for further images, which locks the same
        // mutex.
        const std::lock_guard lock(mutex_);
        ready.swap(results_);
    }
    for (LoadInfo& info : ready) info.callback(info.image.release());
}

void ConcurrentImageLoader::work(const std::stop_token& end) {
    std::unique_lock lock(mutex_);
    // When the end is requested, the wait still returns true if requests are left; the second
    // condition keeps them from being loaded first.
    while (requested_.wait(lock, end, [this] { return !requests_.empty(); }) && !end.stop_requested()) {
        LoadInfo info = std::move(requests_.front());
        requests_.pop_front();
        lock.unlock();
        // The request is asked when its turn comes, so a cancelled one costs no decoding.
        const bool isWanted = info.isWanted();
        if (isWanted) info.image.reset(decode(info.path));
        lock.lock();
        if (isWanted) results_.push_back(std::move(info));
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
