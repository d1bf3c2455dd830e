#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "foundation/irrlicht.h"

/// Decodes image files on a thread of its own, so that no frame waits for one. Callbacks run on the main
/// thread, in the order of the requests; those still open when the loader ends are never called.
class ConcurrentImageLoader {
public:
    /// The image, for the callback to drop; null when the file can't be read or decoded.
    using ImageCallback = std::function<void(irr::video::IImage*)>;
    /// The texture, which belongs to the driver; null as above.
    using TextureCallback = std::function<void(irr::video::ITexture*)>;

    explicit ConcurrentImageLoader(irr::IrrlichtDevice& device);

    /// From any thread.
    void loadImage(const std::string& path, ImageCallback callback);

    /// Calls back at once when the driver has the texture already, under its absolute or its given path.
    void loadTexture(const std::string& path, TextureCallback callback);

    /// Hands over what is ready. Once a frame.
    void update();

private:
    struct Drop {
        void operator()(irr::video::IImage* image) const { image->drop(); }
    };
    struct LoadInfo {
        std::string path;
        ImageCallback callback;
        std::unique_ptr<irr::video::IImage, Drop> image;
    };

    void work(const std::stop_token& end);
    /// Null for anything but a readable image.
    irr::video::IImage* decode(const std::string& path) const;

    irr::io::IFileSystem& files_;
    irr::video::IVideoDriver& driver_;

    std::condition_variable_any requested_;
    std::mutex mutex_;
    std::deque<LoadInfo> requests_;
    std::vector<LoadInfo> results_;

    std::jthread thread_;  // last, so that it ends before what it uses
};
