/*
 * Draws wrapped text with large letters and checks by its pixels that it stays within its
 * rectangle, for short, unbreakable and many words in three alignments. The search covers a margin
 * around the rectangle too, so letters that stick out are found.
 */
#include "gui/toolkit/StaticText.h"

#include "gui/ToolkitWindow.h"

using namespace irr;
using namespace gui;

class WrappedText : public ToolkitWindow {
protected:
    // Large enough that the longer texts can't stand in one line of 100 pixels.
    WrappedText() { static_cast<FlexibleFont*>(skin->getFont())->setDefaultScale({0.8f, 0.8f}); }

    /// What is not the blue ground, around the place as well.
    core::recti findInk() {
        frame();
        // Inside out at first, so the first point found sets both corners.
        core::recti ink(around.LowerRightCorner, around.UpperLeftCorner);
        for (s32 y = around.UpperLeftCorner.Y; y < around.LowerRightCorner.Y; ++y)
            for (s32 x = around.UpperLeftCorner.X; x < around.LowerRightCorner.X; ++x)
                if (!isNear(window.pixel(x, y), 0xFF0000FF)) ink.addInternalPoint(x, y);
        return ink;
    }

    const core::recti place{100, 100, 200, 160}, around{50, 50, 250, 210};
};

TEST_F(WrappedText, StandsWholeInItsPlaceWhateverItsLength) {
    IGUIStaticText* const text = addText(*gui, L"", place, dialog);
    for (const auto& [horizontal, vertical] : {std::pair(EGUIA_UPPERLEFT, EGUIA_UPPERLEFT),
                                               {EGUIA_CENTER, EGUIA_CENTER},
                                               {EGUIA_LOWERRIGHT, EGUIA_LOWERRIGHT}})
        for (const wchar_t* words : {L"HHH", L"HHHHHHHHHHHHHH", L"HHH HHH HHH HHH HHH HHH"}) {
            // The same element is used throughout, so a new text or alignment has to replace the
            // lines laid out before.
            text->setText(words);
            text->setTextAlignment(horizontal, vertical);
            const core::recti ink = findInk();
            // Shrinking the letters to almost nothing would fit as well, but doesn't count.
            EXPECT_GT(ink.getWidth(), 10) << words;
            EXPECT_TRUE(place.isPointInside(ink.UpperLeftCorner) &&
                        place.isPointInside(ink.LowerRightCorner));
            if (horizontal == EGUIA_LOWERRIGHT) {
                // Within 10 pixels of the right edge at 200 and 15 of the lower edge at 160, so
                // the text really is aligned there.
                EXPECT_GT(ink.LowerRightCorner.X, 190) << words;
                EXPECT_GT(ink.LowerRightCorner.Y, 145) << words;
            }
        }
    // Still the six words of the last round, now in a place 20 pixels wider but 40 lower in
    // height.
    text->setRelativePosition(core::recti(100, 100, 220, 120));
    EXPECT_LT(findInk().getHeight(), 20) << "the lines follow the place";
}
