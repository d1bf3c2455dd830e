#include "gui/GUI.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/EditType.h"
#include "gui/ExtendedCheckBox.h"
#include "gui/ExtendedEditBox.h"
#include "gui/comboBox.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using core::recti;

/// What a layout without a ratio or a size makes of a place is no number.
static int toPixel(double value) { return std::abs(value) < 1e6 ? static_cast<int>(value) : 0; }

static recti centredAt(double x, double y, double width, double height) {
    return {toPixel(x - width / 2 + 0.5), toPixel(y - height / 2 + 0.5), toPixel(x + width / 2 + 0.5),
            toPixel(y + height / 2 + 0.5)};
}

/// Left, top, right and bottom, separated by ',' or ';'.
static std::array<float, 4> parseFractions(std::string text) {
    std::erase_if(text, [](char c) { return c == ' ' || c == '\t'; });
    std::array<float, 4> fractions{};
    std::size_t begin = 0;
    for (std::size_t i = 0;; ++i) {
        const std::size_t end = text.find_first_of(",;", begin);
        fractions[std::min<std::size_t>(i, 3)] = convertStringTo<float>(text.substr(begin, end - begin));
        if (end == text.npos) return fractions;
        begin = end + 1;
    }
}

/// The ratio is that of the area in which elements look as designed.
static recti placeIn(recti area, const std::string& fractions, double ratio, bool keepAspect) {
    const auto [left, top, right, bottom] = parseFractions(fractions);
    const auto x0 = static_cast<float>(area.UpperLeftCorner.X);
    const auto y0 = static_cast<float>(area.UpperLeftCorner.Y);
    const auto width = static_cast<float>(area.getWidth());
    const auto height = static_cast<float>(area.getHeight());
    if (!keepAspect)
        return {toPixel(x0 + width * left), toPixel(y0 + height * top), toPixel(x0 + width * right),
                toPixel(y0 + height * bottom)};

    const double aspect = (right - left) * ratio / (bottom - top);
    const double availableHeight = height * (bottom - top);
    double fittedWidth = width * (right - left);
    double fittedHeight = fittedWidth / aspect;
    if (fittedHeight > availableHeight) {
        fittedHeight = availableHeight;
        fittedWidth = aspect * availableHeight;
    }
    return centredAt(x0 + (left + right) / 2 * width, y0 + (top + bottom) / 2 * height, fittedWidth,
                     fittedHeight);
}

static gui::EGUI_ALIGNMENT alignment(const std::string& name, const char* nameOfStart) {
    if (name == nameOfStart) return gui::EGUIA_UPPERLEFT;
    return name == "Center" ? gui::EGUIA_CENTER : gui::EGUIA_LOWERRIGHT;
}

static EditType editType(const std::string& name) {
    static const std::map<std::string, EditType> types{
        {"INT_EDIT", INT_EDIT},
        {"DOUBLE_EDIT", DOUBLE_EDIT},
        {"NO_EDIT", NO_EDIT},
        {"MULTILINE_STRING_EDIT", MULTILINE_STRING_EDIT},
        {"DESTINATION_EDIT", DESTINATION_EDIT},
        {"TERMINAL_EDIT", TERMINAL_EDIT},
    };
    const auto found = types.find(name);
    return found == types.end() ? STRING_EDIT : found->second;
}

/// Null for a kind that there isn't.
static std::unique_ptr<ExtendedGUIElement> createElement(gui::IGUIEnvironment& environment,
                                                         gui::IGUIElement* parent, recti place,
                                                         const IniFile& layout, const std::string& section) {
    const auto value = [&](const char* key) -> const std::string& { return layout.get(section, key); };
    const auto align = [&](auto* element) {
        element->setTextAlignment(alignment(value("HAlign"), "Left"), alignment(value("VAlign"), "Top"));
    };
    const int domain = layout.getInt(section, "VisibilityDomain");
    const std::string& byDefault = value("Default");
    const auto wrap = [&](gui::IGUIElement* element) {
        return std::make_unique<ExtendedGUIElement>(element, domain, byDefault);
    };
    const std::string& type = value("Type");
    const std::wstring text = convertUtf8ToWString(value("Text"));

    if (type == "Button") return wrap(environment.addButton(place, parent, -1, text.c_str()));
    if (type == "Text") {
        gui::IGUIStaticText* label = addText(environment, text.c_str(), place, parent);
        align(label);
        return wrap(label);
    }
    if (type == "ListBox") return wrap(environment.addListBox(place, parent, -1, true));
    if (type == "ComboBox") return wrap(addIndentedComboBox(environment, place, parent));
    if (type == "CheckBox") {
        gui::IGUICheckBox* box = environment.addCheckBox(false, place, parent, -1, text.c_str());
        auto element = std::make_unique<ExtendedCheckBox>(
            box, domain, byDefault, layout.getInt(section, "Hides"), layout.getInt(section, "Switches"),
            parseSeparatedString(value("ExclusiveCounterParts"), ','));
        element->setDefaults();
        return element;
    }
    if (type == "VerticalScrollBar") return wrap(environment.addScrollBar(false, place, parent));
    if (type == "HorizontalScrollBar") return wrap(environment.addScrollBar(true, place, parent));
    if (type == "EditBox") {
        gui::IGUIEditBox* box = environment.addEditBox(L"", place, true, parent, editType(value("EditType")));
        auto element = std::make_unique<ExtendedEditBox>(box, domain, byDefault);
        element->setDefaults();
        align(box);
        return element;
    }
    return nullptr;
}

GUI::GUI(gui::IGUIEnvironment& environment, const IniFile& layout, recti area, gui::IGUIElement* parent,
         bool keepAspect) {
    const double ratio = layout.getDouble("", "Ratio");
    constexpr int mostElements = 10000;  // a damaged number must not take minutes
    const int count = std::min(layout.getInt("", "EleCount"), mostElements);
    for (int i = 0; i < count; ++i) {
        const std::string section = std::string("E").append(convertToString(i));
        const std::string& id = layout.get(section, "Id");
        const recti place = placeIn(area, layout.get(section, "Rect"), ratio, keepAspect);
        if (layout.get(section, "Type") == "SpecialRectangle") {
            specialRectangles_[id] = place;
        } else if (auto element = createElement(environment, parent, place, layout, section)) {
            elements_[id] = element.get();
            owned_.push_back(std::move(element));
        }
    }
    for (const auto& [id, element] : elements_) element->OnFinish(elements_);
}

gui::IGUIElement* GUI::getElement(std::string_view id) const {
    const auto found = elements_.find(id);
    return found == elements_.end() ? nullptr : found->second->getElement();
}

recti GUI::getSpecialRectangle(std::string_view id) const {
    const auto found = specialRectangles_.find(id);
    return found == specialRectangles_.end() ? recti() : found->second;
}

void GUI::Update(const SEvent::SGUIEvent& event) {
    for (const auto& [id, element] : elements_) element->OnEvent(event);
}

gui::IGUIWindow* addWindowForRatio(gui::IGUIEnvironment& environment, const IniFile& layout, recti area,
                                   bool modal, gui::IGUIElement* parent, int id) {
    const double ratio = layout.getDouble("", "Ratio");
    double width = area.getWidth();
    double height = area.getHeight();
    if (width / ratio >= height + 0.5)
        width = height * ratio;
    else
        height = width / ratio;
    const double x = (area.UpperLeftCorner.X + area.LowerRightCorner.X) / 2.0;
    const double y = (area.UpperLeftCorner.Y + area.LowerRightCorner.Y) / 2.0;

    gui::IGUIWindow* window = environment.addWindow(centredAt(x, y, width, height), modal, L"", parent, id);
    removeTitleBar(*window);
    return window;
}
