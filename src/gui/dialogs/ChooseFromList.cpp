/*
 * Builds a pop-up with a title and a column of buttons, sized to the font and the screen. The
 * layout is worked out first, since the window, the title and the strip take their rectangles from
 * it. The strip places its elements by shares of its own height, so pixel sizes are turned into
 * shares before the buttons go in. The caller learns of a choice by comparing an event's source
 * with the buttons handed back.
 */
#include "gui/dialogs/ChooseFromList.h"

#include <algorithm>

#include "graphics/screenRoot.h"
#include "gui/dialogs/OutsideCancelWindow.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using namespace gui;

namespace {

/// Sizes in pixels for the screen as it is now.
struct Layout {
    Layout(IGUIEnvironment& environment, const std::vector<std::wstring>& captions,
           const std::wstring& title);

    core::dimension2di screen;
    s32 margin, row;
    core::dimension2di window;

    core::recti title() const { return {margin, margin, window.Width - margin, margin + row}; }
    core::recti strip() const {
        return {margin, row + 2 * margin, window.Width - margin, window.Height - margin};
    }
};

Layout::Layout(IGUIEnvironment& environment, const std::vector<std::wstring>& captions,
               const std::wstring& title)
    : screen(environment.getVideoDriver()->getScreenSize()) {
    const double root = getScreenRoot(*environment.getVideoDriver());
    margin = static_cast<s32>(0.5 + 0.01 * root);
    row = static_cast<s32>(0.5 + buttonHeightPerRoot * root);

    const IGUIFont& font = *environment.getSkin()->getFont();
    u32 textWidth = font.getDimension(title.c_str()).Width;
    for (const std::wstring& caption : captions)
        textWidth = std::max(textWidth, font.getDimension(caption.c_str()).Width);
    const auto rows = static_cast<double>(captions.size());
    // What strip() leaves of this is 1.2 * rows * row + 0.2 * row, just the buttons and the gaps
    // around them. With a margin of 10, a row of 50 and 3 captions the window is 270 high and the
    // strip 190, or a pixel less through the cast.
    const auto height = static_cast<s32>(3 * margin + 1.2 * row + 1.2 * rows * row);
    // Two margins are beside the strip, the other two give the widest caption room within its
    // button.
    window = {std::min(4 * margin + static_cast<s32>(textWidth), screen.Width),
              std::min(height, screen.Height)};  // a longer list scrolls
}

}  // namespace

IGUIWindow* createChooseFromListDialog(IrrlichtDevice& device, std::vector<IGUIButton*>& buttons,
                                       const std::vector<int>& ids, const std::vector<std::wstring>& captions,
                                       const std::wstring& title, int stripId, int itemId, bool modal,
                                       bool cancelOutside) {
    IGUIEnvironment& gui = *device.getGUIEnvironment();
    const Layout layout(gui, captions, title);
    const core::dimension2di half = layout.window / 2;
    const core::position2di middle(layout.screen.Width / 2, layout.screen.Height / 2);
    const core::vector2di toCorner(half.Width, half.Height);
    IGUIWindow* window = gui.addWindow({middle - toCorner, middle + toCorner}, modal);
    makeBare(*window);
    addText(gui, title.c_str(), layout.title(), window)->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);

    auto* strip = new AggregateGUIElement(&gui, Strip::ScrollingColumn,
                                          {.id = stripId, .parent = window, .rectangle = layout.strip()});
    // With a part of a pixel too much the list would scroll under the finger that taps it.
    const float height = static_cast<float>(layout.strip().getHeight());
    const float rows = 1.2f * static_cast<float>(captions.size()) + 0.2f;
    const float rowHeight = static_cast<float>(layout.row);
    // If the list fits, the shares add up to 1: for 3 buttons 3.8 * (1 / 3.8). The spare pixel
    // allows for the cast in Layout. A list cut to the screen keeps its row height instead, so its
    // shares exceed 1 and it scrolls.
    const float row = rows * rowHeight < height + 1 ? 1 / rows : rowHeight / height;
    const auto addSpace = [&] {
        strip->addSubElement(new EmptyGUIElement(&gui, {.space = 0.2f * row, .id = itemId}));
    };
    addSpace();
    // The vector may still hold the buttons of an earlier pop-up; from here on its indices are
    // those of `captions`.
    buttons.clear();
    for (std::size_t i = 0; i < captions.size(); ++i) {
        // `ids` must be at least as long as `captions`. The rectangle is empty because the strip
        // places the button.
        buttons.push_back(gui.addButton({}, nullptr, ids[i], captions[i].c_str()));
        strip->addSubElement(new AggregatableGUIElementAdapter(
            &gui, buttons.back(), {.space = row, .aspectRatio = 4, .id = itemId}));
        addSpace();
    }
    return cancelOutside ? new OutsideCancelWindow(gui, *window, -1) : window;
}
