#pragma once

#include "foundation/irrlicht.h"

class Context;

/// Draws texts that change from frame to frame in the font of the user interface, without allocating once it
/// has seen the longest. Nothing is drawn outside of the box or of the viewport, or while there is no font.
class PanelText {
public:
    enum class Place { Middle, Top, UpperLeft };

    struct Look {
        irr::video::SColor color = 0xff000000;
        float scale = 1;        // of the font's own
        bool withHalo = false;  // of black or white, for a ground of any colour
        Place place = Place::Middle;
    };

    explicit PanelText(Context& context) : context_(context) {}

    irr::core::dimension2di measure(const wchar_t* text, float scale = 1) const;
    /// The scale at which the text just fits.
    float fit(const wchar_t* text, irr::core::dimension2di size) const;

    // In pixels of the window

    /// A text that doesn't fit is made smaller rather than cut.
    void draw(const wchar_t* text, const irr::core::recti& box, irr::video::SColor color,
              Place place = Place::Middle);
    /// The same with a black shadow, for a ground of any colour.
    void drawShadowed(const wchar_t* text, const irr::core::recti& box, irr::video::SColor color);
    /// Centred, and as large as fits.
    void fill(const wchar_t* text, const irr::core::recti& box, irr::video::SColor color);

    // In pixels of the current viewport

    void drawInViewport(const wchar_t* text, const irr::core::recti& box, const Look& look,
                        const irr::core::recti* clip = nullptr);

private:
    void write(const wchar_t* text, const irr::core::recti& box, const Look& look,
               const irr::core::recti* clip = nullptr);

    Context& context_;
    irr::scene::SMeshBuffer letters_;  // kept for its storage
};
