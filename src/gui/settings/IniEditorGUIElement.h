#pragma once

#include <functional>
#include <memory>

#include "gui/settings/CommonIniEditor.h"

/// A settings form as an element of the user interface, which hands it its events and draws it. Make it with
/// new; it belongs to its parent, and goes away once the form is closed.
class IniEditorGUIElement : public irr::gui::IGUIElement {
public:
    /// Without a parent it lies on the screen itself. With `closeOnScreenChange`, another size of the screen
    /// is answered like the Cancel button; the form doesn't adapt itself.
    IniEditorGUIElement(std::unique_ptr<CommonIniEditor> editor, irr::gui::IGUIElement* parent,
                        bool closeOnScreenChange);

    /// Call it right after making the element. The document has to live until the form is closed. `onSuccess`
    /// is called when that was done with Ok.
    void edit(IniFile& file, std::function<void()> onSuccess);

    bool OnEvent(const irr::SEvent& event) override;
    void draw() override;

private:
    const std::unique_ptr<CommonIniEditor> editor_;
    const bool closeOnScreenChange_;
    const irr::core::dimension2du screenSize_;
    std::function<void()> onSuccess_;
    bool closedByScreen_ = false;
};
