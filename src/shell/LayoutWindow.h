#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/Counted.h"
#include "gui/GUI.h"

class Context;

/// A bare window with the elements of a layout in media/GUI. It goes away with this object.
///
/// A layout that is missing, cut off or without an element asked for is told to the user once, with the name
/// of its file. The window is hidden then, and hidden spare elements take the place of the missing ones, so
/// its owner needs no check but isDamaged() before it shows the window or waits for it.
class LayoutWindow {
public:
    struct Options {
        std::optional<irr::core::recti> area = std::nullopt;  // else the whole screen
        bool keepRatio = false;   // the window has the layout's `Ratio`, centred in the area
        bool keepAspect = false;  // see GUI
        bool modal = false;
    };

    /// `name` is that of the file without ".gui". An upright screen gets "<name>_portrait.gui" if there is
    /// one.
    LayoutWindow(Context& context, const std::string& name, const Options& options);
    LayoutWindow(Context& context, const std::string& name) : LayoutWindow(context, name, Options()) {}
    ~LayoutWindow();
    LayoutWindow(const LayoutWindow&) = delete;
    LayoutWindow& operator=(const LayoutWindow&) = delete;

    /// `Element` is IGUIElement, or IGUIButton, IGUIStaticText, IGUIEditBox, IGUICheckBox, IGUIListBox,
    /// IGUIComboBox or IGUIScrollBar.
    template <class Element = irr::gui::IGUIElement>
    Element& get(std::string_view id) const;
    /// In pixels of the screen.
    irr::core::recti getSpecialRectangle(std::string_view id) const;
    irr::gui::IGUIWindow& getWindow() const { return *window_; }

    bool isDamaged() const { return isDamaged_; }

    /// Lets check boxes act on the other elements. Call it for every event of the user interface.
    void Update(const irr::SEvent::SGUIEvent& event) { elements_->Update(event); }

private:
    irr::gui::IGUIElement& find(std::string_view id, irr::gui::EGUI_ELEMENT_TYPE type) const;
    irr::gui::IGUIElement* addSpare(irr::gui::EGUI_ELEMENT_TYPE type) const;
    void tellOfDamage(const std::string& what) const;

    Context& context_;
    std::string path_;
    Counted<irr::gui::IGUIWindow> window_;
    std::optional<GUI> elements_;
    mutable std::map<std::pair<std::string, int>, irr::gui::IGUIElement*> spares_;  // by id and type
    mutable bool isDamaged_ = false;
};
