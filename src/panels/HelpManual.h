#pragma once

#include <string>

#include "foundation/Counted.h"

class CHyperTextElement;
class Context;
class FlexibleFont;

/// The help manual: pages that fill the screen until the user closes them. Made for the screen as it is, so
/// another screen needs another one.
class HelpManual {
public:
    explicit HelpManual(Context& context);
    ~HelpManual();
    HelpManual(const HelpManual&) = delete;
    HelpManual& operator=(const HelpManual&) = delete;

    /// The font must live until another one is set.
    void setFont(FlexibleFont* font);

    /// Turns to a page of media/doc, also while the manual is hidden.
    void gotoPage(const std::string& page);
    /// Until it is closed, the back key does that.
    void show();
    bool isVisible() const;

    /// Keeps the text out of a place at the upper right of the screen. An empty one gives it the whole page.
    void keepClearOf(const irr::core::recti& place);

    /// Hides the manual when its button was tapped.
    void processEvent(const irr::SEvent& event);

private:
    void hide();

    Context& context_;
    Counted<irr::gui::IGUIWindow> window_;
    CHyperTextElement* pages_;  // belongs to the window, like the button
    irr::gui::IGUIButton* close_;
    Counted<irr::gui::IGUIElement> formerBackButton_;  // may have been removed
};
