/*
 * Checks the layout of the color selector, its mixing of colors and its hold on the focus. The
 * fixture stands in for the application's loop: on a frame it hands the gathered events to the
 * selector and then has it drawn. A tap or a typed text therefore takes effect with the next
 * frame, not at once. The elements are found by looking through the user interface, in the order
 * red, green, blue, alpha, so index 3 is alpha.
 */
#include "gui/ColorSelector.h"

#include "gui/keyboard/typing.h"
#include "support/AppWindow.h"

using namespace irr;
using namespace gui;
using core::recti;

namespace {

/// A selector in a window of 600 × 400 at (100, 40), that of the examples.
class ColorSelectors : public AppWindow {
protected:
    ColorSelectors() {
        buttonSize = {100, 50};
        selector = std::make_unique<ColorSelector>(*this, nullptr, 0xFF102030);
        onFrame = [this] {
            // The list is emptied before its events are handled, so none is handled twice, and
            // events that arise meanwhile wait for the next frame.
            for (const SEvent& event : std::exchange(events, {})) selector->processEvent(event);
            selector->render();
        };
    }

    /// What the user can see and use, red first.
    template <class Element>
    std::vector<Element*> shown(EGUI_ELEMENT_TYPE type) {
        // Looks two levels deep, at the children of the root's children. The type is compared
        // before the cast, so Element must be the class that belongs to the given type.
        std::vector<Element*> found;
        for (IGUIElement* form : window.gui.getRootGUIElement()->getChildren())
            for (IGUIElement* element : form->getChildren())
                if (element->getType() == type && element->isVisible())
                    found.push_back(static_cast<Element*>(element));
        return found;
    }
    std::vector<IGUIEditBox*> fields() { return shown<IGUIEditBox>(EGUIET_EDIT_BOX); }
    std::vector<IGUIScrollBar*> sliders() { return shown<IGUIScrollBar>(EGUIET_SCROLL_BAR); }
    std::vector<IGUIButton*> buttons() { return shown<IGUIButton>(EGUIET_BUTTON); }  // Cancel, Ok

    void type(IGUIEditBox* field, std::wstring_view text) {
        field->setText(L"");
        // Keys go to the element with the focus, so the focus is set before the first key. The
        // frame afterwards passes the changes to the selector.
        window.gui.setFocus(field);
        for (const wchar_t character : text) typeKey(window.device, character, getKeyCode(character));
        frame();
    }

    std::unique_ptr<ColorSelector> selector;
};

}  // namespace

TEST_F(ColorSelectors, LieInTheMiddleOfTheScreen) {
    EXPECT_FALSE(selector->isVisible());
    selector->select(true);
    const recti window(100, 40, 700, 440);
    const auto places = [&](const auto& elements) {
        std::vector<recti> places;
        for (const IGUIElement* element : elements)
            places.push_back(element->getAbsolutePosition() - window.UpperLeftCorner);
        return places;
    };
    EXPECT_EQ(buttons().at(0)->getParent()->getAbsolutePosition(), window);
    EXPECT_EQ(places(buttons()), (std::vector{recti(120, 319, 240, 367), recti(360, 319, 480, 367)}));
    EXPECT_EQ(places(fields()), (std::vector{recti(250, 33, 300, 80), recti(250, 104, 300, 152),
                                             recti(250, 176, 300, 223), recti(250, 247, 300, 295)}));
    // The slider of alpha begins at x = 300, where its field ends, and shares its top and bottom.
    EXPECT_EQ(places(sliders()).back(), recti(300, 247, 550, 295));
}

TEST_F(ColorSelectors, MixAColorWithFieldsAndSliders) {
    // In decimal numbers this is alpha 128, red 16, green 32 and blue 48.
    selector->setColor(0x80102030);
    selector->select(true);
    ASSERT_EQ(fields().size(), 4);
    EXPECT_STREQ(fields()[0]->getText(), L"16");
    EXPECT_STREQ(fields()[3]->getText(), L"128");
    EXPECT_EQ(sliders()[2]->getPos(), 48);

    type(fields()[1], L"200");
    EXPECT_EQ(sliders()[1]->getPos(), 200);
    tap(sliders()[3]->getAbsolutePosition().LowerRightCorner - core::position2di(10, 10));  // its arrow
    frame();
    EXPECT_STREQ(fields()[3]->getText(), L"129");
    EXPECT_EQ(selector->getColor(), video::SColor(129, 16, 200, 48));

    // The color keeps the low eight bits of the number, 300 - 256 = 44, while the slider stops at
    // its end, 255. A text that is no number counts as 0.
    type(fields()[0], L"300");
    EXPECT_EQ(selector->getColor().getRed(), 44);
    EXPECT_EQ(sliders()[0]->getPos(), 255);
    type(fields()[0], L"red");
    EXPECT_EQ(selector->getColor().getRed(), 0);
}

TEST_F(ColorSelectors, LeaveOutAlphaWhereNoneIsWanted) {
    selector->setColor(0x80102030);
    selector->select(false);
    EXPECT_EQ(fields().size(), 3);
    EXPECT_EQ(sliders().size(), 3);
    // Without alpha the color is opaque: the 0x80 set above becomes 0xFF, and the other parts
    // stay.
    EXPECT_EQ(selector->getColor(), 0xFF102030);
}

TEST_F(ColorSelectors, TellWhetherTheColorIsToBeTaken) {
    for (const bool ok : {true, false, true}) {
        selector->select(false);
        // Opening the selector must take back the success of the round before, which the third
        // round would otherwise still see if Cancel had not cleared it.
        EXPECT_FALSE(selector->lastSuccess());
        tap(buttons().at(ok));
        frame();
        EXPECT_FALSE(selector->isVisible());
        EXPECT_EQ(selector->lastSuccess(), ok);
    }
}

TEST_F(ColorSelectors, KeepTheFocusWhileTheyAreShown) {
    IGUIElement* behind = window.gui.addButton({0, 0, 90, 90});
    selector->select(false);
    const IGUIElement* form = buttons().at(0)->getParent();
    tap(behind);
    frame();
    // The tap gives the focus to the button behind, and the next frame takes it back to the form.
    // A field within the form may keep it.
    EXPECT_EQ(window.gui.getFocus(), form);
    window.gui.setFocus(fields()[0]);
    frame();
    EXPECT_EQ(window.gui.getFocus(), fields()[0]);
    tap(buttons()[0]);
    frame();
    tap(behind);
    frame();
    EXPECT_EQ(window.gui.getFocus(), behind);
}

TEST_F(ColorSelectors, ShowHowTransparentTheColorIs) {
    u32 white = 0xFFFFFFFF;
    video::IImage* image = window.driver.createImageFromData(video::ECF_A8R8G8B8, {1, 1}, &white);
    video::ITexture* texture = window.driver.addTexture("preview", image);
    image->drop();
    // onFrame reads the member anew on each frame, so the new selector gets the events and is
    // drawn without further ado.
    selector = std::make_unique<ColorSelector>(*this, texture, 0x80FF0000);
    selector->select(true);
    frame();
    // Red with alpha 128 over the white texture leaves 255 - 128 = 127, or 0x7F, of green and
    // blue.
    EXPECT_TRUE(isNear(window.pixel(200, 160), 0xFFFF7F7F));
    engine::removeTexture(window.driver, texture);
}
