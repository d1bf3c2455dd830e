#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "gui/keyboard/IInput.h"
#include "gui/keyboard/TouchKey.h"
#include "shell/input/IInvalidCharDetector.h"

class IniFile;

/// Lets the user type into every edit box on a touch screen: while one has the focus it shows a keyboard or
/// another way to type, and a button that changes between them. The id of the edit box (see EditType) chooses
/// the first one, which characters stay, and what becomes of the old text.
///
/// It fits the screen as it is when made. Main thread only.
class InputSystem : public irr::IEventReceiver {
public:
    using Inputs = std::vector<std::unique_ptr<IInput>>;

    /// The ways to type are the platform's own keyboard, those given and the additional ones, in this order.
    InputSystem(ICommonAppContext& context, const std::vector<KeyboardDefinition>& keyboards,
                const std::string& changeButtonTexture, Inputs additionalInputs,
                bool platformInputPreferred = false);
    ~InputSystem() override;

    void loadInputSettingsFromIni(const IniFile& ini);
    void setColor(irr::video::SColor color);

    bool OnEvent(const irr::SEvent& event) override;

    /// Every loop calls it once a frame, after all other drawing.
    void render();
    /// What it has left of the screen in the last frame.
    irr::core::recti getFreeArea() const;

private:
    /// True lets the event go on its way.
    bool processEvent(const irr::SEvent& event);
    bool processMouseEvent(const irr::SEvent& event);
    bool useKeys(const irr::SEvent& event);
    void processGUIEvent(const irr::SEvent::SGUIEvent& event);

    void show(int inputId);
    void hide();
    void selectNextInput();

    bool paste(const irr::SEvent::SKeyInput& key);
    void removeInvalidCharacters(irr::gui::IGUIElement& box);
    void handleEditBoxMarking();

    IInput& current() const { return *inputs_[currentInput_]; }

    ICommonAppContext& context_;
    irr::IrrlichtDevice& device_;
    irr::video::SColor color_{0xFFFFFFFF};
    TouchKey changeButton_;
    Inputs inputs_;
    std::size_t currentInput_;
    bool shown_ = false;
    bool fingerDown_ = false;
    bool typing_ = false;      // that finger came down on the keyboard
    bool isPasting_ = false;   // and more letters follow: only the last change counts
    std::wstring copiedFrom_;  // the whole text of that edit box

    // An edit box that gets the focus has its text marked: shortly after the finger has left it, or soon when
    // the program has opened it.
    enum { Idle, Focused, Lifted } marking_ = Idle;
    double markTime_ = 0;  // when it left, in toolkitSecs()

    std::map<int, std::unique_ptr<IInvalidCharDetector>> validators_;  // by the id of the edit box
};
