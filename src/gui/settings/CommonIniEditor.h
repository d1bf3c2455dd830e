#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Counted.h"
#include "gui/ColorSelector.h"
#include "gui/settings/IniEntry.h"

class AggregateGUIElement;
class IAggregatableGUIElement;
class IIniEditorCustomization;
class IniFile;
class SettingsRow;

/// A form that fills the screen and lets the user set the values of one section of an ini document, one row
/// for each. The owner shows it with edit(), then hands it every event and draws it once a frame. When it is
/// no longer visible, lastSuccess() tells whether the document has the new values; saving it is up to the
/// owner. It can be shown again and again. Main thread only.
class CommonIniEditor {
public:
    using ValueType = IniEntry::ValueType;
    using enum IniEntry::ValueType;

    /// Without a help page there is no Help button.
    CommonIniEditor(ICommonAppContext& context, std::string section, std::vector<IniEntry> entries,
                    std::unique_ptr<IIniEditorCustomization> customization, std::string helpPage = {});
    virtual ~CommonIniEditor();
    CommonIniEditor(const CommonIniEditor&) = delete;
    CommonIniEditor& operator=(const CommonIniEditor&) = delete;

    /// For a form whose texts are translated; the others are in English.
    void translateButtons();
    /// For the next edit().
    void setSection(std::string section) { section_ = std::move(section); }
    /// Says what is wrong with the document as the user wants it; nothing when that can be used. Else Ok
    /// tells him, and the form stays open.
    using Check = std::function<std::wstring(const IniFile& wanted)>;
    void setCheck(Check check) { check_ = std::move(check); }

    /// The document has to live until the form is closed. It gets colours as soon as they are picked, all
    /// else with Ok.
    void edit(IniFile& file);
    void cancelEdit();

    void processEvent(const irr::SEvent& event);
    /// Comes after the drawing of the user interface.
    void render();

    bool isVisible() const { return window_->isVisible(); }
    bool lastSuccess() const { return success_; }

    irr::gui::IGUIEnvironment* getGUIEnvironment() const { return &gui_; }
    irr::gui::IGUIWindow* getWindow() const { return window_.get(); }

private:
    irr::gui::IGUIButton* addButton(irr::s32 middle, const wchar_t* caption, int id);
    AggregateGUIElement& createForm();
    bool fillList(AggregateGUIElement& list, irr::core::dimension2di size);
    IAggregatableGUIElement* addSpacer(float space);

    void OnButtonClicked(const irr::gui::IGUIElement* button);
    bool store();
    void pickColor(const SettingsRow& row);
    void OnColorEvent(const irr::SEvent& event);
    void setControlsEnabled(bool enabled);

    ICommonAppContext& context_;
    irr::gui::IGUIEnvironment& gui_;
    const std::unique_ptr<IIniEditorCustomization> customization_;
    const std::string helpPage_;
    const std::vector<IniEntry> entries_;
    std::string section_;
    Check check_;

    const Counted<irr::gui::IGUIWindow> window_;
    irr::gui::IGUIButton* cancel_;
    irr::gui::IGUIButton* help_ = nullptr;
    irr::gui::IGUIButton* ok_;

    // While the form is shown
    IniFile* file_ = nullptr;
    irr::gui::IGUIElement* form_ = nullptr;
    std::vector<std::unique_ptr<SettingsRow>> rows_;
    std::optional<ColorSelector> colorSelector_;
    const SettingsRow* colorRow_ = nullptr;  // whose colour is being picked

    bool success_ = false;
};
