#pragma once

#include <string>

#include "foundation/irrlicht.h"

/// The message box of the whole system: a text with one or two buttons in the middle of the screen, in front
/// of everything. Make it with new; it shows itself, belongs to the user interface and goes away when it is
/// answered. Its maker may keep the pointer, but only to compare it with the caller of the answer.
///
/// The answer is an event to the box's parent: EGET_MESSAGEBOX_YES or EGET_MESSAGEBOX_NO with the box as
/// caller. The parent is the root, which hands events on to the application, unless the maker has put the box
/// into an element of its own with addChild().
class CMBox : public irr::gui::IGUIElement {
public:
    /// The box takes at most the given parts of the screen's width and height. A caption that is null means
    /// no such button; there is no negative button without a positive one. The ids are numbers of button
    /// styles, see Skin::getButtonStyle(). Without them a question has the colours of all answers, and a
    /// single button none.
    CMBox(irr::IrrlichtDevice& device, const std::wstring& text, float relativeWidth, float relativeHeight,
          const wchar_t* positive, const wchar_t* negative = nullptr, int positiveId = -1,
          int negativeId = -1, bool modal = true, irr::gui::EGUI_ALIGNMENT alignH = irr::gui::EGUIA_UPPERLEFT,
          irr::gui::EGUI_ALIGNMENT alignV = irr::gui::EGUIA_UPPERLEFT);

    /// By default, Escape closes the box as its negative button would, or the only one, and so does the next
    /// event once the screen's size has changed. With false, the box stays on another screen, and Escape
    /// closes it without an answer: whoever waits for one has to see that it is gone.
    void setCloseOnScreenResize(bool close) { closeOnScreenResize_ = close; }

    // Answer and go away

    void OnPositive();
    void OnNegative();

    bool OnEvent(const irr::SEvent& event) override;
    void OnPostRender(irr::u32 timeMs) override;
    void updateAbsolutePosition() override;

private:
    bool handleAnswer(const irr::SEvent& event);
    void answer(irr::gui::EGUI_EVENT_TYPE type, irr::gui::IGUIElement* button);
    void dismiss();
    void close();

    irr::video::IVideoDriver& driver_;
    const irr::core::dimension2du screenSize_;  // when the box was made

    // Owned by the user interface, like the box
    irr::gui::IGUIWindow* window_;
    irr::gui::IGUIButton* positive_ = nullptr;
    irr::gui::IGUIButton* negative_ = nullptr;

    bool closeOnScreenResize_ = true;
    bool screenChanged_ = false;
    bool closed_ = false;
};

/// A box of the usual size with the one button "OK", whose answer nobody needs.
void showMessageBox(irr::IrrlichtDevice& device, const std::wstring& text);

/// Brings an element in front of its siblings, and likewise each of its ancestors.
void bringToFrontRecursive(irr::gui::IGUIElement* element);
