/*
 * Builds a window from a layout file and hands out its elements by id and type. The constructor
 * picks and reads the file, makes the window and fills it; the getters then look elements up.
 * Whatever is found missing, at construction or later, ends in tellOfDamage(), which hides the
 * window and reports once. Callers still get a usable element, because find() makes a spare one.
 */
#include "shell/LayoutWindow.h"

#include "foundation/files/Logger.h"
#include "foundation/files/assets.h"
#include "foundation/files/files.h"
#include "foundation/text/IniFile.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/damagedFile.h"

using namespace irr;
using namespace gui;

namespace {

template <class Element>
constexpr EGUI_ELEMENT_TYPE typeOf = EGUIET_ELEMENT;  // any will do
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUIButton> = EGUIET_BUTTON;
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUIStaticText> = EGUIET_STATIC_TEXT;
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUIEditBox> = EGUIET_EDIT_BOX;
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUICheckBox> = EGUIET_CHECK_BOX;
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUIListBox> = EGUIET_LIST_BOX;
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUIComboBox> = EGUIET_COMBO_BOX;
template <>
constexpr EGUI_ELEMENT_TYPE typeOf<IGUIScrollBar> = EGUIET_SCROLL_BAR;

// Returns the path without applying getPath(), since the constructor does that when it reads the
// file and tellOfDamage() names the file by this short path.
std::string findLayout(const Context& context, const std::string& name) {
    const std::string portrait = "media/GUI/" + name + "_portrait.gui";
    return context.isPortrait() && fileExist(context.getPath(portrait)) ? portrait
                                                                        : "media/GUI/" + name + ".gui";
}

// The count comes from the head of the file, so a missing tail shows. With an EleCount of 3, E0,
// E1 and E2 must each have all three keys; a file that ends after E1 fails at E2. A count or ratio
// that isn't positive fails too.
bool isWhole(const IniFile& layout) {
    const int count = layout.getInt("", "EleCount");
    for (int i = 0; i < count; ++i)
        for (const char* key : {"Type", "Id", "Rect"})
            if (!layout.isAvailable("E" + std::to_string(i), key)) return false;
    return count > 0 && layout.getDouble("", "Ratio") > 0;
}

}  // namespace

LayoutWindow::LayoutWindow(Context& context, const std::string& name, const Options& options)
    : context_(context), path_(findLayout(context, name)) {
    IniFile layout;
    readIniWithAssetSupport(*context.device->getFileSystem(), context.getPath(path_), layout);

    IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    const core::recti area =
        options.area.value_or(core::recti(0, 0, context.getScreenWidth(), context.getScreenHeight()));
    window_ = hold(options.keepRatio ? addWindowForRatio(gui, layout, area, options.modal, nullptr, -1)
                                     : gui.addWindow(area, options.modal));
    makeBare(*window_);
    // Elements are children of the window, so their area starts at 0, 0. Its size is taken from
    // the window itself, which can be smaller than `area` when the ratio is kept.
    const core::recti inside({0, 0}, window_->getAbsolutePosition().getSize());
    elements_.emplace(gui, layout, inside, window_.get(), options.keepAspect);
    // Comes last because tellOfDamage() hides the window, which must exist by then.
    if (!isWhole(layout)) tellOfDamage("its end");
}

LayoutWindow::~LayoutWindow() { removeWithFocus(*context_.device->getGUIEnvironment(), *window_); }

template <class Element>
Element& LayoutWindow::get(std::string_view id) const {
    // The cast holds because find() returns either an element whose type it has compared or a
    // spare made for that type.
    return static_cast<Element&>(find(id, typeOf<Element>));
}
// The template's body is in this source file, so other files can link only to the types
// instantiated here. A new type needs a line here and a typeOf above.
template IGUIElement& LayoutWindow::get(std::string_view) const;
template IGUIButton& LayoutWindow::get(std::string_view) const;
template IGUIStaticText& LayoutWindow::get(std::string_view) const;
template IGUIEditBox& LayoutWindow::get(std::string_view) const;
template IGUICheckBox& LayoutWindow::get(std::string_view) const;
template IGUIListBox& LayoutWindow::get(std::string_view) const;
template IGUIComboBox& LayoutWindow::get(std::string_view) const;
template IGUIScrollBar& LayoutWindow::get(std::string_view) const;

IGUIElement& LayoutWindow::find(std::string_view id, EGUI_ELEMENT_TYPE type) const {
    IGUIElement* const element = elements_->getElement(id);
    if (element && (type == EGUIET_ELEMENT || element->getType() == type)) return *element;

    tellOfDamage(std::string(id));
    // The reference is to the map's own entry, so filling it stores the spare. Asking again for
    // the same id and type gives the same element instead of adding another to the window.
    IGUIElement*& spare = spares_[{std::string(id), type}];
    if (!spare) {
        spare = addSpare(type);
        spare->setVisible(false);
    }
    return *spare;
}

IGUIElement* LayoutWindow::addSpare(EGUI_ELEMENT_TYPE type) const {
    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    // Where any type will do, a button serves. As a child of the window it goes away with it.
    return gui.addGUIElement(GUIElementTypeNames[type == EGUIET_ELEMENT ? EGUIET_BUTTON : type],
                             window_.get());
}

core::recti LayoutWindow::getSpecialRectangle(std::string_view id) const {
    const core::recti place = elements_->getSpecialRectangle(id);
    if (place == core::recti()) tellOfDamage(std::string(id));
    // The layout's rectangle is relative to the window. With the window at 100, 50, a place from
    // 10, 20 to 30, 40 becomes 110, 70 to 130, 90. A missing one comes out empty, at the window's
    // corner.
    return place + window_->getAbsolutePosition().UpperLeftCorner;
}

void LayoutWindow::tellOfDamage(const std::string& what) const {
    if (isDamaged_) return;
    isDamaged_ = true;
    window_->setVisible(false);
    writeLog("The layout " + path_ + " lacks " + what + "\n");
    tellOfDamagedFile(*context_.device, path_);
}
