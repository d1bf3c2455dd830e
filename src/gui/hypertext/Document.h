#pragma once

#include <string_view>
#include <vector>

#include "gui/hypertext/IDocElement.h"
#include "gui/toolkit/KineticScroll.h"

/// The page that a viewer shows, with its history, the size of its text and the finger on it.
class Document {
public:
    explicit Document(irr::IrrlichtDevice& device);

    // The page. One that is broken is empty.

    /// Shows a page from its text, see hti.h. The history stays.
    void setHTI(std::string_view text);

    /// Shows a page file, unless it is the one loaded last. `workingDir` is where this and all later pages
    /// and pictures are found; null leaves it as it is. Nothing else changes when there is no such file.
    void gotoFile(const std::string& file, const char* workingDir = nullptr);

    /// The same, but not before the next frame: a link must not remove the page that is being drawn.
    void gotoOnNextRender(const std::string& file);

    void Backwards() { goThrough(backHistory_, forwardHistory_); }
    void Forwards() { goThrough(forwardHistory_, backHistory_); }
    bool canGoBackwards() const { return !backHistory_.empty(); }
    bool canGoForwards() const { return !forwardHistory_.empty(); }

    /// With a "/" at its end.
    const std::string& getWorkingDir() const { return workingDir_; }

    // The size of the text

    void zoomIn() { ++zoom_; }
    void zoomOut() { --zoom_; }
    void resetZoom() { zoom_ = 0; }

    /// Needed also when the address is the same: another font may have it now.
    void OnFontChanged() { layoutWidth_ = -1; }

    // Touch and drawing. Places are pixels of the window.

    void processEvent(const irr::SEvent::SMouseInput& mouse);

    /// Call it once a frame. The page is as wide as `area`; nothing is drawn outside of `clip`.
    void render(const Style& style, const irr::core::recti& area, const irr::core::recti& clip);

    const KineticScroll& getScroll() const { return scroll_; }

    std::string toHTML(const std::string& title) const;

    /// The page's elements, to look at.
    void print(std::ostream& out) const;

    // What elements need

    irr::IrrlichtDevice& getDevice() const { return device_; }
    irr::gui::IGUISkin& getSkin() const { return *device_.getGUIEnvironment()->getSkin(); }

private:
    bool load(const std::string& file);
    void goThrough(std::vector<std::string>& from, std::vector<std::string>& to);
    void layOut(const Style& style, const irr::core::recti& area);

    irr::IrrlichtDevice& device_;
    std::unique_ptr<IDocElement> root_;

    std::string workingDir_ = "./";
    std::string currentFile_;
    std::vector<std::string> backHistory_, forwardHistory_;  // the last one comes first
    std::string gotoTarget_;                                 // empty: none
    int zoom_ = 0;

    // The layout, made anew when one of the first two changes
    Style layoutStyle_;
    irr::s32 layoutWidth_ = -1;  // -1: there is none
    irr::s32 pageHeight_ = 0;
    irr::s32 viewHeight_ = 0;

    KineticScroll scroll_;
    PageView::Finger finger_ = PageView::Away;
    irr::core::position2di fingerPlace_;
};
