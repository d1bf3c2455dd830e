#pragma once

#include "map2d/route/LegDrag.h"
#include "panels/PanelText.h"

/// What is seen of a dragged leg, over all panels: rubber lines, the element that it snaps to, and the trash.
class LegDragOverlay {
public:
    LegDragOverlay(const MapScene& scene, const LegDrag& drag);

    void render();

private:
    void drawTrash() const;
    void drawRubberLine(ChartPosition to) const;
    void drawTitle();

    const MapScene& scene_;
    const LegDrag& drag_;
    PanelText text_;
    irr::video::ITexture* const line_;
    irr::video::ITexture* const trash_;
    irr::video::ITexture* const knob_;
    irr::video::ITexture* const dragSymbol_;
};
