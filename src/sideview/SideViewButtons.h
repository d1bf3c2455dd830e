#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "foundation/irrlicht.h"

class Context;

/// The five buttons at the right edge of the side view. They hide themselves when they aren't used.
class SideViewButtons {
public:
    /// The first four from the top down; the last stands beside the lowest.
    enum Button { ZoomIn, Center, ZoomOut, Wide, FullScreen };

    explicit SideViewButtons(Context& context);
    ~SideViewButtons();
    SideViewButtons(const SideViewButtons&) = delete;
    SideViewButtons& operator=(const SideViewButtons&) = delete;

    /// Also after each use: they stay for three seconds from then on.
    void show(std::uint32_t nowMs);
    void hide() { setGUIVisible(false); }

    /// Once a frame. The captions tell what a tap would do.
    void update(const irr::core::recti& area, bool isWide, bool isFullScreen, std::uint32_t nowMs);

    std::optional<Button> findClicked(const irr::SEvent& event) const;

private:
    void setGUIVisible(bool visible);
    void setCaption(Button button, const wchar_t* caption);

    irr::gui::IGUIEnvironment& gui_;
    std::array<irr::gui::IGUIButton*, 5> buttons_;  // children of the user interface's root
    std::uint32_t lastTouchTimeMs_ = 0;
};
