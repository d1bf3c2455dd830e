#pragma once

#include "foundation/irrlicht.h"

class Context;
class FlexibleFont;
class MapScene;

/// Gives a font its scale, fatness and border back at its end.
class FontScope {
public:
    explicit FontScope(FlexibleFont& font);
    ~FontScope();
    FontScope(const FontScope&) = delete;
    FontScope& operator=(const FontScope&) = delete;

    /// In multiples of the scale at the beginning.
    void setScale(float factor);

private:
    FlexibleFont& font_;
    const irr::core::vector2df scale_;
    const float fatness_;
    const float borderSize_;
    const irr::video::SColor borderColor_;
};

struct MapTextLook {
    irr::video::SColor color = 0xff000000;
    float scale = 1;  // of the font's own
    float borderSize = 0;
    irr::video::SColor borderColor = 0xff000000;
    bool centred = true;  // else in the upper left corner
};

/// Writes texts that change from frame to frame, without allocating. Nothing while there is no font.
class MapText {
public:
    explicit MapText(Context& context) : context_(context) {}
    explicit MapText(const MapScene& scene);

    irr::core::dimension2di measure(const wchar_t* text, float scale = 1) const;
    /// The scale at which the text just fits.
    float fit(const wchar_t* text, irr::core::dimension2di size) const;

    /// Box and clip are in pixels of the current viewport. All three cut the text.
    void draw(const wchar_t* text, const irr::core::recti& box, const MapTextLook& look,
              const irr::core::recti* clip = nullptr);
    /// Centred below a point. Returns the height.
    int drawBelow(const wchar_t* text, irr::core::vector2di top, const MapTextLook& look);

private:
    Context& context_;
    irr::scene::SMeshBuffer letters_;  // kept for its storage
};
