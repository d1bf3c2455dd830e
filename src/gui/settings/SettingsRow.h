#pragma once

#include <memory>
#include <string>

#include "gui/settings/IniEntry.h"
#include "gui/toolkit/IAggregatableGUIElement.h"

class IIniEditorCustomization;
class IniFile;

/// A row of a settings form: shows the value of an entry and stores what the user has made of it. Its
/// elements belong to the form, and it is thrown away together with them.
class SettingsRow {
public:
    /// The list of rows; sizes in pixels.
    struct List {
        irr::gui::IGUIEnvironment& gui;
        const IIniEditorCustomization& customization;
        irr::core::dimension2di size;  // of what can be seen of it at once
        int rowHeight;                 // where the label takes no more
    };
    static std::unique_ptr<SettingsRow> create(const IniEntry& entry, const List& list);
    virtual ~SettingsRow() = default;

    const IniEntry& getEntry() const { return entry_; }
    /// The whole row, to be put into the list.
    IAggregatableGUIElement* getElement() const { return element_; }
    /// What the user operates.
    irr::gui::IGUIElement* getControl() const { return control_; }

    virtual void show([[maybe_unused]] const std::string& value) {}
    virtual void store(IniFile& file, const std::string& section) const = 0;

    /// The user has changed the control's text: takes back what can't be part of such a value.
    virtual void checkText() {}

protected:
    explicit SettingsRow(const IniEntry& entry) : entry_(entry) {}

    const IniEntry& entry_;
    IAggregatableGUIElement* element_ = nullptr;
    irr::gui::IGUIElement* control_ = nullptr;
};
