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
#include "graphics/engine.h"

/// Decodes image files on a thread of its own, so that no frame waits for one. Callbacks run on the main
/// thread, in the order of the requests; those still open when the loader ends are never called.
class ConcurrentImageLoader {
public:
    /// The image, for the callback to drop; null when the file can't be read or decoded.
    using ImageCallback = std::function<void(irr::video::IImage*)>;
    /// The texture, which nobody else gets; null as above.
    using TextureCallback = std::function<void(engine::OwnedTexture)>;
    /// Whoever lets go of it wants the texture no more: it isn't loaded then, and nobody is called.
    using Request = std::shared_ptr<const void>;

    explicit ConcurrentImageLoader(irr::IrrlichtDevice& device);

    /// From any thread.
    void loadImage(const std::string& path, ImageCallback callback);

    [[nodiscard]] Request loadTexture(const std::string& path, TextureCallback callback);

    /// Hands over what is ready. Once a frame.
    void update();
    /// Counts them.
    unsigned getFrame() const { return frame_; }

private:
    struct Drop {
        void operator()(irr::video::IImage* image) const { image->drop(); }
    };
    struct LoadInfo {
        std::string path;
        ImageCallback callback;
        std::function<bool()> isWanted;  // asked on the thread
        std::unique_ptr<irr::video::IImage, Drop> image;
    };

    void add(const std::string& path, ImageCallback callback, std::function<bool()> isWanted);
    void work(const std::stop_token& end);
    /// Null for anything but a readable image.
    irr::video::IImage* decode(const std::string& path) const;

    irr::video::IVideoDriver& driver_;
    unsigned frame_ = 0;

    std::condition_variable_any requested_;
    std::mutex mutex_;
    std::deque<LoadInfo> requests_;
    std::vector<LoadInfo> results_;

    std::jthread thread_;  // last, so that it ends before what it uses
};
