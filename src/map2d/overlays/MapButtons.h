#pragma once

#include <array>
#include <optional>

#include "foundation/Counted.h"
#include "map2d/MapScene.h"

/// The column of buttons at the right edge of a free map.
class MapButtons {
public:
    /// From the top down; "Next" is left of the first.
    enum Button { Direct, Info, Create, ZoomIn, Center, ZoomOut, Options, Help, Next, buttonCount };

    explicit MapButtons(const MapScene& scene);
    ~MapButtons();
    MapButtons(const MapButtons&) = delete;
    MapButtons& operator=(const MapButtons&) = delete;

    /// "Info" and "Next" go by how many elements lie under the cross.
    void setButtonsVisibility(bool show, std::size_t elementCount);
    /// Whether the first button leads to the procedures of an element, or to a place.
    void setOffersProcedures(bool offers);
    bool offersProcedures() const { return offersProcedures_; }

    std::optional<Button> find(const irr::gui::IGUIElement* element) const;

    /// In pixels of the panel.
    irr::core::recti getPlace(Button button) const;

private:
    const MapScene& scene_;
    std::array<Counted<irr::gui::IGUIButton>, buttonCount> buttons_;
    bool offersProcedures_ = false;
};
