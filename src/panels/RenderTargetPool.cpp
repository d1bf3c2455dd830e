#include "panels/RenderTargetPool.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "graphics/engine.h"

using namespace irr;

bool RenderTargetPool::Target::suits(const User& user, int wantedSize) const {
    return size == wantedSize && std::ranges::none_of(users, [&](const User& other) {
               return other.id == user.id || other.owner == user.owner;
           });
}

video::ITexture* RenderTargetPool::requestRTT(const void* owner, int id, int size) {
    if (size <= 0) return nullptr;
    const User user{id, owner};
    const auto found = std::ranges::find_if(targets_, [&](const Target& t) { return t.suits(user, size); });
    if (found != targets_.end()) {
        found->users.push_back(user);
        std::puts("rtt mehrfach verwendet");
        return found->texture;
    }

    const std::string name = "rtt" + std::to_string(targets_.size());
    const core::dimension2du extent{u32(size), u32(size)};
    video::ITexture* const texture =
        driver_.addRenderTargetTexture(extent, name.c_str(), video::ECF_A8R8G8B8);
    if (!texture) return nullptr;
    targets_.push_back({texture, size, {user}});
    std::printf("size: %i new count (rtts): %i\n", size, int(targets_.size()));
    return texture;
}

void RenderTargetPool::removeRequest(video::ITexture* texture, const void* owner, int id) {
    const auto found = std::ranges::find(targets_, texture, &Target::texture);
    if (found == targets_.end()) return;
    std::erase(found->users, User{id, owner});
    if (!found->users.empty()) return;
    engine::removeTexture(driver_, texture);
    targets_.erase(found);
}
