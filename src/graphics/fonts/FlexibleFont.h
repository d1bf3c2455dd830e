#pragma once

#include "graphics/drawing/Camera2DParameterCalculator.h"
#include "graphics/fonts/IFontLoader.h"

class FlexibleFontManager;

/// The font of every text. A line feed begins a new line, a tab goes to the next multiple of some spaces, and
/// a character that the font lacks leaves a blank.
///
/// Texts that stay are turned into a buffer once, by fillMeshBuffer(), and drawn from it as often as needed.
/// Buffers are at scale 1; the default scale and look are those at the time of drawing. Main thread only.
class FlexibleFont : public irr::gui::IGUIFont {
public:
    FlexibleFont(FlexibleFontManager& manager, IFontLoader::Font font);

    // Defaults. Who changes one for some texts sets it back.

    /// 1 draws the font in the size of its page.
    void setDefaultScale(const irr::core::vector2df& scale) { scale_ = scale; }
    const irr::core::vector2df& getDefaultScale() const { return scale_; }

    /// Where the edge of the letters lies, from 0 to 1 (thinnest).
    void setDefaultFatness(irr::f32 fatness) { fatness_ = fatness; }
    irr::f32 getDefaultFatness() const { return fatness_; }

    /// Border in units of fatness, taken from the letter; 0 for none.
    void setDefaultBorderSize(irr::f32 size) { borderSize_ = size; }
    irr::f32 getDefaultBorderSize() const { return borderSize_; }

    void setDefaultBorderColor(irr::video::SColor color) { borderColor_ = color; }
    irr::video::SColor getDefaultBorderColor() const { return borderColor_; }

    /// A border around the letters as they are at the present scale and fatness, to read them on any ground.
    void setDefaultHalo(irr::video::SColor color);

    void setDefaultMaterialType(irr::video::E_MATERIAL_TYPE type) { materialType_ = type; }
    irr::video::E_MATERIAL_TYPE getDefaultMaterialType() const { return materialType_; }

    /// A share of the default scale, or a larger one where the letters would be too small to read.
    irr::f32 keepReadable(irr::f32 share) const;

    /// In spaces.
    irr::s32 getDefaultTabSize() const { return 4; }

    // Measuring, in pixels of the screen

    irr::core::dimension2du getDimension(const wchar_t* text) const override;
    irr::core::dimension2du getDimensionWithTabs(const wchar_t* text, irr::s32 tabSize,
                                                 const irr::core::vector2df& scale) const;

    /// The largest scale at which the text fits. A negative tab size means the default one.
    irr::f32 calculateOptimalScale(const wchar_t* text, irr::core::dimension2du size,
                                   irr::s32 tabSize = -1) const;

    /// Index of the character under a place of the first line; -1 in the last character and beyond.
    irr::s32 getCharacterFromPos(const wchar_t* text, irr::s32 pixelX) const override;

    // Drawing. Positions and clip are pixels of the window; nothing is drawn outside of either.

    /// Smaller where the text would lose letters or lines, but never too small to read.
    void draw(const irr::core::stringw& text, const irr::core::recti& position, irr::video::SColor color,
              bool hcenter = false, bool vcenter = false, const irr::core::recti* clip = nullptr) override;

    /// Appends a text and gives the buffer the material to draw it with. `centerLines` centres each line on
    /// the widest one, `italicGradient` is how far the top of a letter leans over per pixel of its height,
    /// and `transform` is applied to the corners of each letter.
    void fillMeshBuffer(irr::scene::SMeshBuffer& meshBuffer, const wchar_t* text, irr::s32 tabSize,
                        bool centerLines, irr::video::SColor color, irr::f32 italicGradient = 0,
                        const irr::core::matrix4* transform = nullptr) const;

    /// `textSize` is that at scale 1; it counts only for centring.
    void drawFontMeshBuffer(const irr::scene::IMeshBuffer& meshBuffer, irr::core::dimension2du textSize,
                            const irr::core::recti& position, bool hcenter, bool vcenter,
                            const irr::core::recti* clip);
    /// The same, but smaller where draw() is.
    void drawFitting(const irr::scene::IMeshBuffer& meshBuffer, irr::core::dimension2du textSize,
                     const irr::core::recti& position, bool hcenter, bool vcenter,
                     const irr::core::recti* clip);

    const IFontLoader::Font& getFontDefintion() const { return font_; }

    // The rest of Irrlicht's interface

    irr::gui::EGUI_FONT_TYPE getType() const override { return irr::gui::EGFT_CUSTOM; }
    irr::s32 getKerningWidth(const wchar_t* thisLetter, const wchar_t* previousLetter) const override;
    irr::s32 getKerningHeight() const override { return 0; }
    void setKerningWidth(irr::s32) override {}
    void setKerningHeight(irr::s32) override {}
    void setInvisibleCharacters(const wchar_t*) override {}

private:
    struct Extent {
        irr::s64 width, height;
    };
    template <class OnGlyph, class OnLineEnd>
    Extent layOut(const wchar_t* text, irr::s32 tabSize, OnGlyph onGlyph, OnLineEnd onLineEnd) const;
    Extent measure(const wchar_t* text, irr::s32 tabSize) const;
    irr::s32 getKerning(wchar_t first, wchar_t second) const;
    void setMaterial(irr::video::SMaterial& material) const;

    FlexibleFontManager& manager_;
    const IFontLoader::Font font_;
    const IFontLoader::FontCharacter space_;

    irr::core::vector2df scale_{1, 1};
    irr::f32 fatness_ = 0.5f;
    irr::f32 borderSize_ = 0;
    irr::video::SColor borderColor_{255, 0, 0, 0};
    irr::video::E_MATERIAL_TYPE materialType_ = irr::video::EMT_TRANSPARENT_ALPHA_CHANNEL;

    Camera2DParameterCalculator camera_;
    irr::scene::SMeshBuffer meshBuffer_;  // of draw(); kept for its storage
};

/// Size of a text's buffer at scale 1, from the first letter's edge to the last one's.
irr::core::dimension2du get2DDimensionFromMeshBuffer(const irr::scene::IMeshBuffer& meshBuffer);
