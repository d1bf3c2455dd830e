#include "gui/settings/SettingsRow.h"

#include <algorithm>
#include <vector>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/fonts/textLayout.h"
#include "gui/EditType.h"
#include "gui/settings/IIniEditorCustomization.h"
#include "gui/settings/iniColors.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;

namespace {

using List = SettingsRow::List;

core::dimension2di measure(const List& list, const std::wstring& text) {
    return core::dimension2di(list.gui.getSkin()->getFont()->getDimension(text.c_str()));
}

std::wstring wrap(const List& list, const std::wstring& text, int width) {
    return makeWordWrappedText(text, static_cast<u32>(width), *list.gui.getSkin()->getFont(), true, true);
}

/// The space in the list of a row with this text.
float getSpace(const List& list, const std::wstring& text) {
    return static_cast<float>(std::max(list.rowHeight, measure(list, text).Height)) / list.size.Height;
}

IAggregatableGUIElement* makeStrip(const List& list, float space,
                                   const AggregateGUIElement::Elements& elements) {
    return new AggregateGUIElement(&list.gui, Strip::Row,
                                   {.space = space, .id = list.customization.getInvisibleAggregationID()},
                                   elements);
}

/// The label on the left and the control on the right.
IAggregatableGUIElement* addLabel(const IniEntry& entry, const List& list, IAggregatableGUIElement* control) {
    const std::wstring label = wrap(list, entry.label, (list.size.Width - list.rowHeight) / 2);
    auto* text = new BeautifulGUIText(&list.gui, label.c_str(), {.centerV = true}, {.space = 0.5f});
    return makeStrip(list, getSpace(list, label), {text, control});
}

/// A text or number in an edit box.
class TextRow : public SettingsRow {
public:
    TextRow(const IniEntry& entry, const List& list, EditType editType) : SettingsRow(entry) {
        auto* box = addAggregatableEditBox(&list.gui, L"", 0.5f, true, editType);
        control_ = getFirstGUIElementChild(box);
        element_ = addLabel(entry, list, box);
    }

    void show(const std::string& value) override {
        acceptedText_ = convertUtf8ToWString(value);
        control_->setText(acceptedText_.c_str());
    }

    void store(IniFile& file, const std::string& section) const override {
        file.set(section, entry_.key, stripSpaces(convertWStringToUtf8String(control_->getText())));
    }

    void checkText() override {
        if (IniEntry::isCorrectType(control_->getText(), entry_.type))
            acceptedText_ = control_->getText();
        else
            control_->setText(acceptedText_.c_str());
    }

private:
    std::wstring acceptedText_;
};

class CheckRow : public SettingsRow {
public:
    CheckRow(const IniEntry& entry, const List& list) : SettingsRow(entry) {
        const std::wstring label = wrap(list, entry.label, 4 * list.size.Width / 5);
        box_ = new BeautifulCheckBox(&list.gui, label.c_str(), {.centerV = true},
                                     {.space = getSpace(list, label)});
        control_ = element_ = box_;
    }

    void show(const std::string& value) override { box_->setChecked(convertStringTo<long>(value) != 0); }

    void store(IniFile& file, const std::string& section) const override {
        file.set(section, entry_.key, box_->isChecked() ? "1" : "0");
    }

private:
    BeautifulCheckBox* box_;
};

/// Only tells the default, and always stores it.
class FixedRow : public SettingsRow {
public:
    FixedRow(const IniEntry& entry, const List& list) : SettingsRow(entry) {
        const std::wstring text =
            wrap(list, entry.label + convertUtf8ToWString(entry.byDefault), list.size.Width);
        control_ = element_ = new BeautifulGUIText(
            &list.gui, text.c_str(), {.centerH = true, .centerV = true}, {.space = getSpace(list, text)});
    }

    void store(IniFile& file, const std::string& section) const override {
        file.set(section, entry_.key, entry_.byDefault);
    }
};

class ChoiceRow : public SettingsRow {
public:
    ChoiceRow(const IniEntry& entry, const List& list) : SettingsRow(entry) {
        parseSeparatedString(choices_, entry.byDefault + ';', ';');  // also an empty last one
        auto* box = addAggregatableComboBox(&list.gui, 0.5f, -1);
        box_ = static_cast<IGUIComboBox*>(getFirstGUIElementChild(box));
        for (const std::string& choice : choices_) box_->addItem(convertUtf8ToWString(choice).c_str());
        box_->setMaxSelectionRows(static_cast<u32>(choices_.size()));
        control_ = box_;
        element_ = addLabel(entry, list, box);
    }

    void show(const std::string& value) override {
        const auto found = std::ranges::find(choices_, value);
        if (found != choices_.end()) box_->setSelected(static_cast<s32>(found - choices_.begin()));
    }

    void store(IniFile& file, const std::string& section) const override {
        file.set(section, entry_.key, choices_.at(std::max(0, box_->getSelected())));
    }

private:
    std::vector<std::string> choices_;
    IGUIComboBox* box_;
};

/// A button in the middle, with which the user goes to the colours.
class ColorRow : public SettingsRow {
public:
    ColorRow(const IniEntry& entry, const List& list) : SettingsRow(entry) {
        constexpr float border = 0.1f;
        const std::wstring label = wrap(list, entry.label, static_cast<int>((1 - border) * list.size.Width));
        const float width = std::min(1.f, measure(list, label).Width / float(list.size.Width) + border);
        auto* text = new BeautifulGUIText(&list.gui, label.c_str(), {.centerH = true, .centerV = true}, {});
        control_ = new BeautifulGUIButton(&list.gui, Strip::Row, {.space = width}, {text});
        const auto makeSpacer = [&] {
            return new EmptyGUIElement(
                &list.gui, {.space = (1 - width) / 2, .id = list.customization.getAggregatableID()});
        };
        element_ = makeStrip(list, getSpace(list, label),
                             {makeSpacer(), static_cast<IAggregatableGUIElement*>(control_), makeSpacer()});
    }

    void store(IniFile& file, const std::string& section) const override {
        writeMissingComponents(file, section, entry_);
    }
};

}  // namespace

std::unique_ptr<SettingsRow> SettingsRow::create(const IniEntry& entry, const List& list) {
    switch (entry.type) {
        case IniEntry::INT:
            return std::make_unique<TextRow>(entry, list, INT_EDIT);
        case IniEntry::DOUBLE:
            return std::make_unique<TextRow>(entry, list, DOUBLE_EDIT);
        case IniEntry::STRING:
            return std::make_unique<TextRow>(entry, list, STRING_EDIT);
        case IniEntry::BOOLEAN:
            return std::make_unique<CheckRow>(entry, list);
        case IniEntry::ONE_OF:
            return std::make_unique<ChoiceRow>(entry, list);
        case IniEntry::COLOR_RGB:
        case IniEntry::COLOR_RGBA:
            return std::make_unique<ColorRow>(entry, list);
        case IniEntry::NOT_EDITABLE:
            break;
    }
    return std::make_unique<FixedRow>(entry, list);
}
