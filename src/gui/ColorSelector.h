#pragma once

#include <array>

#include "foundation/Counted.h"
#include "gui/ICommonAppContext.h"

/// A window in which the user mixes a colour from red, green, blue and, if wanted, alpha. The owner shows it
/// with select(), then hands it every event and draws it once a frame. When it is no longer visible,
/// lastSuccess() tells whether to take over getColor(). It can be shown again and again.
class ColorSelector {
public:
    /// `previewTexture` lies under the colour and shows how transparent that is; null for none. Without a
    /// parent the window lies on the screen itself.
    ColorSelector(ICommonAppContext& context, irr::video::ITexture* previewTexture, irr::video::SColor color,
                  irr::gui::IGUIElement* parent = nullptr);
    ~ColorSelector();
    ColorSelector(const ColorSelector&) = delete;
    ColorSelector& operator=(const ColorSelector&) = delete;

    void setColor(irr::video::SColor color);
    /// Without alpha the colour becomes opaque.
    void select(bool withAlpha);

    void processEvent(const irr::SEvent& event);
    /// Comes after the drawing of the user interface.
    void render();

    bool isVisible() const { return window_->isVisible(); }
    bool lastSuccess() const { return success_; }
    irr::video::SColor getColor() const;

private:
    /// What shows and sets one component.
    struct Row {
        irr::gui::IGUIStaticText* label;
        irr::gui::IGUIEditBox* field;
        irr::gui::IGUIScrollBar* slider;
    };
    Row addRow(irr::s32 number, const wchar_t* name);

    ICommonAppContext& context_;
    irr::gui::IGUIEnvironment& gui_;
    irr::video::ITexture* const previewTexture_;
    std::array<irr::u32, 4> components_;  // red, green, blue, alpha; 0 to 255

    const irr::core::recti place_;
    const Counted<irr::gui::IGUIWindow> window_;
    const std::array<Row, 4> rows_;  // one for each component
    irr::gui::IGUIButton* cancel_;
    irr::gui::IGUIButton* ok_;
    bool success_ = false;
};
