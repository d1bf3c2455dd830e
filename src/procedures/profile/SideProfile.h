#pragma once

#include <cstdint>
#include <memory>

#include "foundation/irrlicht.h"

struct PointCall;

/// The last terrain profile of the route and its picture: a column for each sample, from the lowest ground up
/// to the highest, transparent above the ground.
class SideProfile {
public:
    explicit SideProfile(irr::video::IVideoDriver& driver);
    ~SideProfile();
    SideProfile(const SideProfile&) = delete;
    SideProfile& operator=(const SideProfile&) = delete;

    /// The largest power of two that the screen's width held at the start.
    std::uint32_t getSampleCount() const { return sideViewPoints_; }

    /// Keeps the request, which has its heights, and paints it into another texture.
    void show(std::unique_ptr<PointCall> call);
    PointCall* getLastPointCall() const { return lastPointCall_.get(); }
    irr::video::ITexture* getTexture() const { return texture_; }

    // The picture stays.
    std::unique_ptr<PointCall> takeLastPointCall();
    void forgetLastPointCall();

private:
    irr::video::IVideoDriver& driver_;
    const std::uint32_t sideViewPoints_;
    irr::video::ITexture* texture_;  // the driver's
    std::unique_ptr<PointCall> lastPointCall_;
};
