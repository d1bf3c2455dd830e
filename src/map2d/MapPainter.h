#pragma once

#include <optional>
#include <string>

#include "map2d/MapScene.h"
#include "panels/PanelText.h"

/// Symbols, lines and texts in the sizes of one map. See Map2D for what its operations do.
class MapPainter {
public:
    explicit MapPainter(const MapScene& scene);

    void drawSymbol(irr::video::ITexture* texture, irr::core::vector2df centre, float factor,
                    std::optional<irr::core::dimension2di> aspect) const;
    void drawLine(const irr::core::line2df& line, irr::video::ITexture* texture, irr::video::SColor colour,
                  float anchor, int thickness, bool arrow) const;
    bool isMouseOverLine(const irr::core::line2df& line, irr::core::vector2di point) const;
    void drawText(const std::string& text, irr::core::vector2di point, irr::video::SColor colour,
                  irr::core::vector2df alignment, std::optional<irr::video::SColor> background);

private:
    void drawTextBox(irr::core::recti text, irr::video::SColor colour) const;

    const MapScene& scene_;
    PanelText text_;
    irr::video::ITexture* const white_;
    irr::video::ITexture* const arrow_;
};

/// A quarter as bright, and as opaque.
irr::video::SColor darkened(irr::video::SColor colour);
