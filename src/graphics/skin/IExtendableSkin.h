/*
 * Declares a wrapper around an Irrlicht skin that can also be asked for extra looks. A subclass
 * overrides the calls it draws itself and leaves the rest to the parent. Extensions go in through
 * registerExtension(), which takes ownership, and come out of getExtension() as plain pointers,
 * good until the same name and id are registered again or the skin dies. Code that holds a plain
 * IGUISkin asks isExtendableSkin() first, then casts to reach the extensions, the device and the
 * drawer.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "foundation/Counted.h"
#include "graphics/skin/ISkinExtension.h"

// A declaration is enough, as this header handles the drawer by reference only.
class Drawer2D;

/// Wraps another skin, and forwards to it whatever it doesn't draw itself. Besides, it keeps the
/// looks of elements that Irrlicht knows nothing of. Main thread only.
class IExtendableSkin : public irr::gui::IGUISkin {
public:
    // The device and the drawer are kept as references, so both must outlive the skin.
    IExtendableSkin(Counted<irr::gui::IGUISkin> parent, irr::IrrlichtDevice& device, Drawer2D& drawer);
    // Leaves the set behind isExtendableSkin() first; the extensions go afterwards, with the other
    // members.
    ~IExtendableSkin() override;

    /// Destroys the extension that had the same name and id. Null is ignored.
    void registerExtension(std::unique_ptr<ISkinExtension> extension, unsigned id);

    /// Null when there is none. Ask anew for every drawing: extensions are replaced.
    ISkinExtension* getExtension(const std::string& name, unsigned id) const;

    // Leads past the overrides of a subclass, for code that wants the parent's own drawing.
    irr::gui::IGUISkin& getParentSkin() const { return *parent_; }
    irr::IrrlichtDevice& getDevice() const { return device_; }
    Drawer2D& getDrawer2D() const { return drawer_; }

    irr::video::SColor getColor(irr::gui::EGUI_DEFAULT_COLOR which) const override;
    void setColor(irr::gui::EGUI_DEFAULT_COLOR which, irr::video::SColor color) override;
    irr::s32 getSize(irr::gui::EGUI_DEFAULT_SIZE which) const override;
    void setSize(irr::gui::EGUI_DEFAULT_SIZE which, irr::s32 size) override;
    const wchar_t* getDefaultText(irr::gui::EGUI_DEFAULT_TEXT which) const override;
    void setDefaultText(irr::gui::EGUI_DEFAULT_TEXT which, const wchar_t* text) override;
    irr::gui::IGUIFont* getFont(irr::gui::EGUI_DEFAULT_FONT which = irr::gui::EGDF_DEFAULT) const override;
    // Default arguments go by the type through which the skin is called, not by the object. Those
    // in this class must stay equal to the ones of IGUISkin, or the same call would mean different
    // things through the two types.
    void setFont(irr::gui::IGUIFont* font,
                 irr::gui::EGUI_DEFAULT_FONT which = irr::gui::EGDF_DEFAULT) override;
    irr::gui::IGUISpriteBank* getSpriteBank() const override;
    void setSpriteBank(irr::gui::IGUISpriteBank* bank) override;
    irr::u32 getIcon(irr::gui::EGUI_DEFAULT_ICON icon) const override;
    void setIcon(irr::gui::EGUI_DEFAULT_ICON icon, irr::u32 index) override;

    void draw3DButtonPaneStandard(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                                  const irr::core::recti* clip = nullptr) override;
    void draw3DButtonPanePressed(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                                 const irr::core::recti* clip = nullptr) override;
    void draw3DSunkenPane(irr::gui::IGUIElement* element, irr::video::SColor color, bool flat,
                          bool fillBackGround, const irr::core::recti& rectangle,
                          const irr::core::recti* clip = nullptr) override;
    irr::core::recti draw3DWindowBackground(irr::gui::IGUIElement* element, bool drawTitleBar,
                                            irr::video::SColor titleBarColor,
                                            const irr::core::recti& rectangle,
                                            const irr::core::recti* clip = nullptr,
                                            irr::core::recti* checkClientArea = nullptr) override;
    void draw3DMenuPane(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                        const irr::core::recti* clip = nullptr) override;
    void draw3DToolBar(irr::gui::IGUIElement* element, const irr::core::recti& rectangle,
                       const irr::core::recti* clip = nullptr) override;
    void draw3DTabButton(irr::gui::IGUIElement* element, bool active, const irr::core::recti& rectangle,
                         const irr::core::recti* clip = nullptr,
                         irr::gui::EGUI_ALIGNMENT alignment = irr::gui::EGUIA_UPPERLEFT) override;
    void draw3DTabBody(irr::gui::IGUIElement* element, bool border, bool background,
                       const irr::core::recti& rectangle, const irr::core::recti* clip = nullptr,
                       irr::s32 tabHeight = -1,
                       irr::gui::EGUI_ALIGNMENT alignment = irr::gui::EGUIA_UPPERLEFT) override;
    void drawIcon(irr::gui::IGUIElement* element, irr::gui::EGUI_DEFAULT_ICON icon,
                  const irr::core::position2di position, irr::u32 startTime = 0, irr::u32 currentTime = 0,
                  bool loop = false, const irr::core::recti* clip = nullptr) override;
    void draw2DRectangle(irr::gui::IGUIElement* element, const irr::video::SColor& color,
                         const irr::core::recti& rectangle, const irr::core::recti* clip = nullptr) override;

    // Not forwarded: the parent's type would promise a class that this object is not.
    irr::gui::EGUI_SKIN_TYPE getType() const override { return irr::gui::EGST_UNKNOWN; }

private:
    // Constant, so the wrapped skin can't be exchanged while the wrapper lives.
    const Counted<irr::gui::IGUISkin> parent_;
    irr::IrrlichtDevice& device_;
    Drawer2D& drawer_;
    // By name, then by id. Members die in reverse order, so the extensions go before the parent,
    // and one that keeps a reference to this skin can still reach the parent in its destructor.
    std::unordered_map<std::string, std::map<unsigned, std::unique_ptr<ISkinExtension>>> extensions_;
};

/// True for a living IExtendableSkin. Ask before casting the environment's skin to it.
bool isExtendableSkin(const irr::gui::IGUISkin* skin);
