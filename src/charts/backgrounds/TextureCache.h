#pragma once

#include <limits>
#include <memory>
#include <string>
#include <utility>

#include "foundation/LRUCache.h"
#include "graphics/ConcurrentImageLoader.h"

/// The textures used last, which are loaded in the background. One that is forgotten leaves the driver at
/// once. A file that can't be loaded isn't tried again until its entry is forgotten.
template <class Key>
class TextureCache {
public:
    /// The capacity counts pictures in memory. It is exceeded while one frame needs more.
    TextureCache(ConcurrentImageLoader& loader, std::size_t capacity)
        : loader_(loader), capacity_(capacity) {}

    /// Null until the texture is there. For a new key `findPath` names the file, or nothing by an empty text.
    template <class FindPath>
    irr::video::ITexture* get(const Key& key, const FindPath& findPath) {
        const std::unique_ptr<CachedTexture>* const known = entries_.find(key);
        CachedTexture* const entry = known ? known->get() : request(key, findPath());
        if (!entry) return nullptr;
        entry->lastFrame = loader_.getFrame();
        forgetSurplus();
        return entry->texture.get();
    }

    void clear() { entries_.clear(); }
    std::size_t getCapacity() const { return capacity_; }
    void setCapacity(std::size_t capacity) { capacity_ = capacity; }

private:
    struct CachedTexture {
        unsigned lastFrame = 0;  // in which it was asked for
        engine::OwnedTexture texture;
        ConcurrentImageLoader::Request request;
    };

    CachedTexture* request(const Key& key, const std::string& path) {
        if (path.empty()) return nullptr;
        auto owned = std::make_unique<CachedTexture>();
        CachedTexture* const entry = owned.get();
        entry->request = loader_.loadTexture(
            path, [entry](engine::OwnedTexture texture) { entry->texture = std::move(texture); });
        entries_.addElement(key, std::move(owned));
        return entry;
    }

    void forgetSurplus() {
        constexpr std::size_t copies = 2;  // the driver keeps the image of each texture
        // What the last frame has shown, this one may still ask for.
        entries_.shrink(capacity_ / copies, [frame = loader_.getFrame()](const auto& entry) {
            return frame - entry->lastFrame > 1;
        });
    }

    ConcurrentImageLoader& loader_;
    std::size_t capacity_;
    LRUCache<Key, std::unique_ptr<CachedTexture>> entries_{std::numeric_limits<std::size_t>::max()};
};
