#pragma once

#include <string>

#include "gui/markup/AMLGUIElement.h"

/// Pages in a window in the middle of the screen, with a button below that closes it. Make it with new; it
/// shows itself, belongs to the user interface and goes away when it is closed.
class AMLBox : public irr::gui::IGUIElement {
public:
    /// The id chooses the look of the paper. The window takes the given parts of the screen's width and
    /// height.
    AMLBox(ICommonAppContext& context, int id, const AMLOptions& options, const std::wstring& closeCaption,
           float relativeWidth = 1, float relativeHeight = 1, int closeId = -1, bool modal = true);

    /// Shows a file. The back key leads to the one before.
    void gotoFile(const std::string& path);
    void setCode(const std::string& code);

    /// By default, once the screen's size has changed, the next event closes the box.
    void setCloseOnScreenResize(bool close) { closeOnScreenResize_ = close; }

    bool OnEvent(const irr::SEvent& event) override;
    void OnPostRender(irr::u32 timeMs) override;

private:
    void close();
    void keepFocus();

    irr::video::IVideoDriver& driver_;
    const irr::core::dimension2du screenSize_;  // when the box was made
    const bool modal_;

    // Owned by the user interface, like the box. Events come before they are made.
    irr::gui::IGUIWindow* window_ = nullptr;
    irr::gui::IGUIButton* closeButton_ = nullptr;
    AMLGUIElement* page_ = nullptr;

    bool closeOnScreenResize_ = true;
    bool screenChanged_ = false;
};
