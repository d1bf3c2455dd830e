#pragma once

#include <vector>

#include "gui/hypertext/Document.h"

/// Shows pages, which scroll under the finger: those of the help manual, and those that charts and weather
/// reports make of themselves.
///
/// It belongs to its parent alone: make it with new, keep a plain pointer, never drop it. Main thread only.
class CHyperTextElement : public irr::gui::IGUIElement {
public:
    /// Shows a page file. Above the page is a bar of buttons that go back and forward and change the size of
    /// the text; a height of 0 leaves it out. Without a style texts have the colour of the skin's controls,
    /// also when that changes.
    CHyperTextElement(irr::IrrlichtDevice& device, const irr::core::recti& place, const std::string& file,
                      int maxButtonWidth, int barHeight, const std::string& workingDir,
                      irr::gui::IGUIElement* parent, const Style* style = nullptr, int id = -1);

    /// Shows a page from its text, see hti.h, without the bar.
    CHyperTextElement(irr::IrrlichtDevice& device, const irr::core::recti& place, std::string_view text,
                      irr::gui::IGUIElement* parent, const Style* style = nullptr, int id = -1);

    void setHTI(std::string_view text) { document_.setHTI(text); }

    /// See Document::gotoFile().
    void gotoFile(const std::string& file, const char* workingDir = nullptr) {
        document_.gotoFile(file, workingDir);
    }

    /// There is no text before the first font. Give null before the font is deleted.
    void setFlexibleFont(FlexibleFont* font);

    /// Pixels that stay free between the frame and the page.
    struct Margins {
        irr::s32 left = 0, top = 0, right = 0, bottom = 0;
    };
    void setMargins(const Margins& margins) { margins_ = margins; }

    /// The page as a web page.
    std::string toHTML(const std::string& title) const { return document_.toHTML(title); }

    bool OnEvent(const irr::SEvent& event) override;
    void draw() override;

private:
    CHyperTextElement(irr::IrrlichtDevice& device, const irr::core::recti& place, int barHeight,
                      irr::gui::IGUIElement* parent, const Style* style, int id);
    void addButtons(irr::s32 maxWidth);
    void takeSkinColors();
    irr::core::recti getPageArea() const;

    const bool followsSkin_;
    Style style_;
    Document document_;
    const int barHeight_;
    Margins margins_;
    std::vector<irr::gui::IGUIElement*> buttons_;  // of the bar, from left to right
};
