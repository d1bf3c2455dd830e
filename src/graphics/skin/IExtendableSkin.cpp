/*
 * Passes colours, sizes, fonts, icons and drawing calls on to a wrapped parent skin, and keeps two
 * registries. One is a static set of living skins, entered by the constructor and left by the
 * destructor, which isExtendableSkin() consults. The other belongs to each skin and leads from a
 * name and an id to an extension that the skin owns. Subclasses override the calls they want to
 * draw themselves and register their extensions here.
 */
#include "graphics/skin/IExtendableSkin.h"

#include <set>

using namespace irr;
using namespace gui;

// Holds addresses to compare with, and owns nothing. getType() can't serve for this test, as
// EGST_UNKNOWN doesn't name this class.
static std::set<const IGUISkin*> extendableSkins;

// The pointer is compared but not followed. So null gives false, and so does a skin already
// destroyed, unless a new one has taken its address.
bool isExtendableSkin(const IGUISkin* skin) { return extendableSkins.contains(skin); }

// The forwarding methods follow the parent without a check, so it must not be null.
IExtendableSkin::IExtendableSkin(Counted<IGUISkin> parent, IrrlichtDevice& device, Drawer2D& drawer)
    : parent_(std::move(parent)), device_(device), drawer_(drawer) {
    // From here on isExtendableSkin() answers true, though the constructor of a subclass has yet
    // to run.
    extendableSkins.insert(this);
}

IExtendableSkin::~IExtendableSkin() { extendableSkins.erase(this); }

void IExtendableSkin::registerExtension(std::unique_ptr<ISkinExtension> extension, unsigned id) {
    if (!extension) return;
    // The reference outlasts the move below, which hands over the pointer and leaves the extension
    // itself where it is.
    const std::string& name = extension->getName();
    // Both levels of the map are created on demand. If the id is taken, the assignment destroys
    // the old extension, and pointers to it that getExtension() gave out dangle.
    extensions_[name][id] = std::move(extension);
}

ISkinExtension* IExtendableSkin::getExtension(const std::string& name, unsigned id) const {
    // A lookup with find() leaves the map as it is, where operator[] would add an empty entry for
    // each unknown name and could not be used in a const method.
    const auto named = extensions_.find(name);
    if (named == extensions_.end()) return nullptr;
    const auto found = named->second.find(id);
    return found == named->second.end() ? nullptr : found->second.get();
}

// Everything else is the parent's business.

video::SColor IExtendableSkin::getColor(EGUI_DEFAULT_COLOR which) const { return parent_->getColor(which); }

// The parent stores the value, so the change is seen by all who use that skin, not just through
// this wrapper.
void IExtendableSkin::setColor(EGUI_DEFAULT_COLOR which, video::SColor color) {
    parent_->setColor(which, color);
}

s32 IExtendableSkin::getSize(EGUI_DEFAULT_SIZE which) const { return parent_->getSize(which); }

void IExtendableSkin::setSize(EGUI_DEFAULT_SIZE which, s32 size) { parent_->setSize(which, size); }

const wchar_t* IExtendableSkin::getDefaultText(EGUI_DEFAULT_TEXT which) const {
    return parent_->getDefaultText(which);
}

void IExtendableSkin::setDefaultText(EGUI_DEFAULT_TEXT which, const wchar_t* text) {
    parent_->setDefaultText(which, text);
}

IGUIFont* IExtendableSkin::getFont(EGUI_DEFAULT_FONT which) const { return parent_->getFont(which); }

void IExtendableSkin::setFont(IGUIFont* font, EGUI_DEFAULT_FONT which) { parent_->setFont(font, which); }

IGUISpriteBank* IExtendableSkin::getSpriteBank() const { return parent_->getSpriteBank(); }

void IExtendableSkin::setSpriteBank(IGUISpriteBank* bank) { parent_->setSpriteBank(bank); }

u32 IExtendableSkin::getIcon(EGUI_DEFAULT_ICON icon) const { return parent_->getIcon(icon); }

void IExtendableSkin::setIcon(EGUI_DEFAULT_ICON icon, u32 index) { parent_->setIcon(icon, index); }

// The parent paints with its own virtual methods. An override of getColor() or draw2DRectangle()
// in a subclass of this wrapper therefore has no effect on what the parent draws here.
void IExtendableSkin::draw3DButtonPaneStandard(IGUIElement* element, const core::recti& rectangle,
                                               const core::recti* clip) {
    parent_->draw3DButtonPaneStandard(element, rectangle, clip);
}

void IExtendableSkin::draw3DButtonPanePressed(IGUIElement* element, const core::recti& rectangle,
                                              const core::recti* clip) {
    parent_->draw3DButtonPanePressed(element, rectangle, clip);
}

void IExtendableSkin::draw3DSunkenPane(IGUIElement* element, video::SColor color, bool flat,
                                       bool fillBackGround, const core::recti& rectangle,
                                       const core::recti* clip) {
    parent_->draw3DSunkenPane(element, color, flat, fillBackGround, rectangle, clip);
}

core::recti IExtendableSkin::draw3DWindowBackground(IGUIElement* element, bool drawTitleBar,
                                                    video::SColor titleBarColor, const core::recti& rectangle,
                                                    const core::recti* clip, core::recti* checkClientArea) {
    return parent_->draw3DWindowBackground(element, drawTitleBar, titleBarColor, rectangle, clip,
                                           checkClientArea);
}

void IExtendableSkin::draw3DMenuPane(IGUIElement* element, const core::recti& rectangle,
                                     const core::recti* clip) {
    parent_->draw3DMenuPane(element, rectangle, clip);
}

void IExtendableSkin::draw3DToolBar(IGUIElement* element, const core::recti& rectangle,
                                    const core::recti* clip) {
    parent_->draw3DToolBar(element, rectangle, clip);
}

void IExtendableSkin::draw3DTabButton(IGUIElement* element, bool active, const core::recti& rectangle,
                                      const core::recti* clip, EGUI_ALIGNMENT alignment) {
    parent_->draw3DTabButton(element, active, rectangle, clip, alignment);
}

void IExtendableSkin::draw3DTabBody(IGUIElement* element, bool border, bool background,
                                    const core::recti& rectangle, const core::recti* clip, s32 tabHeight,
                                    EGUI_ALIGNMENT alignment) {
    parent_->draw3DTabBody(element, border, background, rectangle, clip, tabHeight, alignment);
}

void IExtendableSkin::drawIcon(IGUIElement* element, EGUI_DEFAULT_ICON icon, const core::position2di position,
                               u32 startTime, u32 currentTime, bool loop, const core::recti* clip) {
    parent_->drawIcon(element, icon, position, startTime, currentTime, loop, clip);
}

void IExtendableSkin::draw2DRectangle(IGUIElement* element, const video::SColor& color,
                                      const core::recti& rectangle, const core::recti* clip) {
    parent_->draw2DRectangle(element, color, rectangle, clip);
}
