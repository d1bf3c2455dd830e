#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "graphics/skin/AggregateSkinExtension.h"
#include "graphics/skin/ArrowSprites.h"
#include "graphics/skin/ButtonStyle.h"
#include "graphics/skin/ButtonTexture.h"
#include "graphics/skin/IItemSelectIconSource.h"

/// The look of every control, dark or light. An element's id chooses its look: a button takes the button
/// style of that number, a toolkit element the extension "AggregatableSkin" of that id, see looks.h.
class Skin final : public IExtendableSkin {
public:
    enum Mode { Dark, Light };

    /// What the skin needs of the layers above it.
    struct Services {
        /// The absolute form of a path such as "media/tick.png".
        std::function<std::string(const std::string&)> getAbsolutePath;
        /// Told the new colour of all texts that have none of their own.
        std::function<void(irr::video::SColor)> setTextColor;
    };

    Skin(Counted<irr::gui::IGUISkin> parent, irr::IrrlichtDevice& device, Drawer2D& drawer, Services services,
         Mode mode);

    void setMode(Mode mode);
    /// By its name, "Dark" or "Light"; anything else is dark.
    void setMode(const std::string& name);
    static const wchar_t* getModeName(Mode mode);

    /// Adapts the sizes of controls to the screen.
    void OnScreenChanged();

    irr::video::SColor getBackgroundColor() const;

    /// "bg" is the background. Any other name gives the colour of lists.
    irr::video::SColor getColor(const std::string& name) const;

    /// Opacity of all default colours, 0 to 255.
    void setGUITransparency(int alpha);

    /// The number of a button style, to be given to a button as its id; -1 when there is none of that name.
    int getButtonStyle(const std::string& name) const;

    /// Null when there is none of that name.
    const ButtonTexture* getButtonTexture(const std::string& name) const;

    const IItemSelectIconSource& getItemSelectIconSource() const { return itemSelectIconSource_; }

    irr::video::SColor getColor(irr::gui::EGUI_DEFAULT_COLOR which) const override;
    void setColor(irr::gui::EGUI_DEFAULT_COLOR which, irr::video::SColor color) override;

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
    void drawIcon(irr::gui::IGUIElement* element, irr::gui::EGUI_DEFAULT_ICON icon,
                  const irr::core::position2di position, irr::u32 startTime = 0, irr::u32 currentTime = 0,
                  bool loop = false, const irr::core::recti* clip = nullptr) override;
    void draw2DRectangle(irr::gui::IGUIElement* element, const irr::video::SColor& color,
                         const irr::core::recti& rectangle, const irr::core::recti* clip = nullptr) override;

private:
    std::string picturePath(const char* name) const;
    irr::video::ITexture* loadTexture(const char* name) const;
    const ButtonTexture& addButtonTexture(const char* name, const char* picture, float boxCorner,
                                          float screenCorner);
    void addButtonStyles();
    void addPane(unsigned id, const AggregateSkinExtension::Look& look);
    void addScrollBar(unsigned id, irr::video::SColor color);
    void addFixedExtensions();
    void addModeExtensions();

    const ButtonStyle& styleOf(const irr::gui::IGUIElement* element) const;
    void drawStretched(irr::video::ITexture* picture, const ButtonStyle& style,
                       const irr::core::recti& rectangle, const irr::core::recti* clip);
    void drawButtonIcon(const ButtonStyle& style, const irr::core::recti& area, const irr::core::recti* clip,
                        irr::video::SColor color);
    void drawWindowShadow(const irr::core::recti& window);
    void keepCaptionColor(const irr::gui::IGUIElement* element, const ButtonStyle& style);

    irr::video::IVideoDriver& driver_;
    const Services services_;

    std::map<std::string, ButtonTexture> buttonTextures_;
    const ButtonTexture& buttonNormal_;
    const ButtonTexture& buttonPressed_;
    const ButtonTexture& sunkenPane_;
    const ButtonTexture& sunkenPaneFlat_;
    const ButtonTexture& guiRectangle_;
    const ButtonTexture& windowBackground_;
    const ButtonTexture& windowBackgroundBright_;
    const ButtonTexture& windowShadow_;

    irr::video::ITexture* const buttonImage_;
    irr::video::ITexture* const buttonPressedImage_;
    irr::video::ITexture* const tick_;
    const IItemSelectIconSource itemSelectIconSource_;
    ArrowSprites arrows_;

    std::vector<std::array<ButtonStyle, 2>> styles_;  // for each mode
    std::map<std::string, int> styleIndexByName_;
    irr::u32 defaultStyle_ = 0;

    Mode mode_ = Dark;
    int tickSize_ = 0;  // pixels

    /// The caption colour of the button that was just drawn. Irrlicht's buttons have none of their own, but
    /// ask for the colour of all texts right after their pane.
    mutable std::optional<irr::video::SColor> captionColor_;
};
