#pragma once

#include <vector>

#include "foundation/irrlicht.h"

/// Square textures for panels to draw into. One texture serves several panels as long as none of them could
/// mistake it for another one of its own. Main thread only.
class RenderTargetPool {
public:
    explicit RenderTargetPool(irr::video::IVideoDriver& driver) : driver_(driver) {}

    /// A texture of `size` × `size` pixels. `owner` is any address of the caller's own, and `id` tells apart
    /// what it draws into: users are given the same texture only if they have neither in common. Null when
    /// the driver has none.
    irr::video::ITexture* requestRTT(const void* owner, int id, int size);

    /// Gives a texture back. The last user's takes it from the driver.
    void removeRequest(irr::video::ITexture* texture, const void* owner, int id);

private:
    struct User {
        int id;
        const void* owner;
        bool operator==(const User&) const = default;
    };
    struct Target {
        irr::video::ITexture* texture;
        int size;
        std::vector<User> users;

        bool suits(const User& user, int wantedSize) const;
    };

    irr::video::IVideoDriver& driver_;
    std::vector<Target> targets_;
};
