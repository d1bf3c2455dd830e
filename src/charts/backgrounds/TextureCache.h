#pragma once

#include <memory>
#include <string>
#include <utility>

#include "foundation/LRUCache.h"
#include "graphics/ConcurrentImageLoader.h"
#include "graphics/engine.h"

/// The textures used last, which are loaded in the background. One that is forgotten leaves the driver at
/// once. A file that can't be loaded isn't tried again until its entry is forgotten.
template <class Key>
class TextureCache {
public:
    TextureCache(irr::video::IVideoDriver& driver, ConcurrentImageLoader& loader, std::size_t capacity)
        : driver_(driver), loader_(loader), entries_(std::make_shared<Entries>(capacity)) {}

    /// Null until the texture is there. For a new key `findPath` names the file, or nothing by an empty text.
    template <class FindPath>
    irr::video::ITexture* get(const Key& key, const FindPath& findPath) {
        if (const CachedTexture* entry = entries_->find(key)) return entry->texture.get();
        if (const std::string path = findPath(); !path.empty()) request(key, path);
        return nullptr;
    }

    void clear() { entries_->clear(); }
    std::size_t getCapacity() const { return entries_->getCapacity(); }
    void setCapacity(std::size_t capacity) { entries_->setCapacity(capacity); }

private:
    struct Remove {
        irr::video::IVideoDriver* driver;
        void operator()(irr::video::ITexture* texture) const { engine::removeTexture(*driver, texture); }
    };
    struct CachedTexture {
        std::string path;
        std::unique_ptr<irr::video::ITexture, Remove> texture;
    };
    using Entries = LRUCache<Key, CachedTexture>;

    void request(const Key& key, const std::string& path) {
        const Remove remove{&driver_};
        entries_->addElement(key, {path, {nullptr, remove}});
        loader_.loadTexture(
            path, [weak = std::weak_ptr(entries_), key, path, remove](irr::video::ITexture* texture) {
                if (!texture) return;
                const std::shared_ptr<Entries> entries = weak.lock();
                CachedTexture* const entry = entries ? entries->find(key) : nullptr;
                // Meanwhile the key may have been forgotten, or have come to mean another vendor's file.
                if (!entry || entry->path != path) return remove(texture);
                if (entry->texture.get() != texture) entry->texture.reset(texture);
            });
    }

    irr::video::IVideoDriver& driver_;
    ConcurrentImageLoader& loader_;
    std::shared_ptr<Entries> entries_;  // requests may outlive the cache
};
