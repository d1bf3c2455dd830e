#pragma once

#include "foundation/irrlicht.h"

/// A text whose lines end where its place does, and that gets smaller before it loses words. Irrlicht's own
/// static text would lose them.
class StaticText final : public irr::gui::IGUIStaticText {
public:
    StaticText(irr::gui::IGUIEnvironment& environment, irr::gui::IGUIElement* parent, const wchar_t* text,
               const irr::core::recti& place);

    void draw() override;

    void setTextAlignment(irr::gui::EGUI_ALIGNMENT horizontal, irr::gui::EGUI_ALIGNMENT vertical) override;

    void setOverrideColor(irr::video::SColor color) override;
    void enableOverrideColor(bool enable) override { hasColor_ = enable; }
    irr::video::SColor getOverrideColor() const override { return color_; }
    bool isOverrideColorEnabled() const override { return hasColor_; }

    void setBackgroundColor(irr::video::SColor color) override;
    void setDrawBackground(bool draw) override { hasBackground_ = draw; }
    irr::video::SColor getBackgroundColor() const override { return background_; }
    bool isDrawBackgroundEnabled() const override { return hasBackground_; }

    // Of the lines last drawn
    irr::s32 getTextHeight() const override;
    irr::s32 getTextWidth() const override;

    /// The alignment, as Irrlicht's own texts tell it.
    void serializeAttributes(irr::io::IAttributes* out,
                             irr::io::SAttributeReadWriteOptions* options) const override;

    // The same for all

    irr::gui::IGUIFont* getActiveFont() const override { return Environment->getSkin()->getFont(); }
    void setOverrideFont(irr::gui::IGUIFont*) override {}
    irr::gui::IGUIFont* getOverrideFont() const override { return nullptr; }
    void setDrawBorder(bool) override {}
    bool isDrawBorderEnabled() const override { return false; }
    void setWordWrap(bool) override {}
    bool isWordWrapEnabled() const override { return true; }
    void setTextRestrainedInside(bool) override {}
    bool isTextRestrainedInside() const override { return true; }
    void setRightToLeft(bool) override {}
    bool isRightToLeft() const override { return false; }

private:
    void breakLines(const irr::gui::IGUIFont& font);

    irr::gui::EGUI_ALIGNMENT horizontal_ = irr::gui::EGUIA_UPPERLEFT, vertical_ = irr::gui::EGUIA_UPPERLEFT;
    irr::video::SColor color_, background_;
    bool hasColor_ = false, hasBackground_ = false;

    irr::core::dimension2di drawnSize_;  // of the lines
    // The lines, and what they were made from
    irr::core::stringw lines_, text_;
    irr::core::dimension2di place_;
    irr::core::dimension2du letter_;
};

/// The parent, or else the root, owns the text.
irr::gui::IGUIStaticText* addText(irr::gui::IGUIEnvironment& environment, const wchar_t* text,
                                  const irr::core::recti& place, irr::gui::IGUIElement* parent = nullptr);
