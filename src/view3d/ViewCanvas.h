#pragma once

#include <array>

#include "panels/PanelText.h"
#include "view3d/ICanvas.h"

class ButtonTexture;
class Context;
class Drawer2D;

/// Draws into the current viewport, while a Batch lives.
class ViewCanvas final : public ICanvas {
public:
    explicit ViewCanvas(Context& context);

    /// Makes the font's own size smaller where the panel couldn't hold its bars otherwise. Once a frame.
    void fitFontTo(irr::core::dimension2di panel);

    /// A scope of 2D drawing. The destructor restores the drawer and the scene's camera.
    class Batch {
    public:
        explicit Batch(ViewCanvas& canvas);
        ~Batch();
        Batch(const Batch&) = delete;
        Batch& operator=(const Batch&) = delete;

    private:
        Drawer2D& drawer_;
        const irr::video::E_MATERIAL_TYPE materialType_;
    };

    void drawBox(CanvasBox kind, const irr::core::recti& box, irr::video::SColor color) override;
    void drawPicture(CanvasPicture picture, irr::core::vector2di position, irr::core::dimension2di size,
                     irr::video::SColor color, float angle, irr::core::vector2df pivot) override;
    void drawLine(CanvasPicture stroke, irr::core::vector2df from, irr::core::vector2df to, int width,
                  irr::video::SColor color) override;
    void drawText(const wchar_t* text, const irr::core::recti& box, const TextLook& look) override;

    irr::core::dimension2di measure(const wchar_t* text, float scale) const override;
    float fit(const wchar_t* text, irr::core::dimension2di size) const override;
    float getRatio(CanvasPicture picture) const override;

private:
    irr::video::ITexture* getTexture(CanvasPicture picture) const {
        return pictures_[static_cast<int>(picture)];
    }

    Context& context_;
    Drawer2D& drawer_;
    PanelText text_;
    float fontScale_ = 1;
    // The skin's and the driver's; null where a file is missing
    std::array<const ButtonTexture*, 4> boxes_;
    std::array<irr::video::ITexture*, static_cast<int>(CanvasPicture::AngleOfAttack) + angleOfAttackSteps>
        pictures_;
};
