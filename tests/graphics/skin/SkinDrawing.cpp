// What the skin draws, by telling pixels.

#include "graphics/skin/ScrollBarImageSkinExtension.h"
#include "graphics/skin/SkinWindow.h"

using namespace irr;
using namespace gui;
using video::SColor;

// Its full blue and missing red and green also make a shadow measurable, as a loss of blue.
static const SColor Backdrop = 0xFF0000FF;

class SkinDrawing : public SkinWindow {
protected:
    /// The middle of a picture in a colour, as it shows on the ground.
    SColor tinted(const char* picture, SColor color) {
        const io::path path = home(std::string("media/") + picture + ".png").c_str();
        video::IImage* image = window.driver.createImageFromFile(path);
        const SColor middle =
            image->getPixel(image->getDimension().Width / 2, image->getDimension().Height / 2);
        image->drop();
        // Multiplies two channels as fractions of 255 and rounds to the nearest: 100 * 130 / 255
        // is 50.98 and becomes 51, where plain division would give 50.
        const auto times = [](u32 a, u32 b) { return (a * b + 127) / 255; };
        const u32 alpha = times(middle.getAlpha(), color.getAlpha());
        // The picture is multiplied by the colour and then laid over the ground by their common
        // alpha. A white, opaque picture in 0x80808080 has the alpha 128, so its red is 64 and its
        // blue 64 + 127 = 191.
        const auto blended = [&](u32 a, u32 b, u32 ground) {
            return times(times(a, b), alpha) + times(ground, 255 - alpha);
        };
        return {255, blended(middle.getRed(), color.getRed(), Backdrop.getRed()),
                blended(middle.getGreen(), color.getGreen(), Backdrop.getGreen()),
                blended(middle.getBlue(), color.getBlue(), Backdrop.getBlue())};
    }

    std::vector<SColor> pixels(const core::recti& area) {
        std::vector<SColor> result;
        // The pixels are listed row by row without their positions, so two areas of the same size
        // can be compared even if they lie in different places.
        for (s32 y = area.UpperLeftCorner.Y; y < area.LowerRightCorner.Y; ++y)
            for (s32 x = area.UpperLeftCorner.X; x < area.LowerRightCorner.X; ++x)
                result.push_back(window.pixel(x, y));
        return result;
    }

    const core::recti place{100, 100, 200, 130};
};

TEST_F(SkinDrawing, ButtonsHaveTheColorOfTheirStyle) {
    const struct {
        const char* style;
        bool enabled, pressed;
        const char* picture;
        u32 dark, light;
    } cases[] = {
        {"confirmation", true, false, "button_normal_bright", 0xFF388FFF, 0xFF7AB4FF},
        {"confirmation", false, false, "button_normal_bright", 0xFF1C477F, 0xFF3D5A7F},
        {"confirmation", true, true, "button_normal_pressed_bright", 0xFF388FFF, 0xFF7AB4FF},
        {"stdRow", true, false, "button", 0xFF2A4053, 0xFF2A4053},
        {"stdRow", true, true, "button_pressed", 0xFF2A4053, 0xFF2A4053},
        {"binTransparent", true, false, "button_normal_bright", 0x80808080, 0x80808080},
        {"no such style", true, false, "button_normal_bright", 0xFF606060, 0xFFFFFFFF},
    };
    // A disabled button has half of each colour channel but its full alpha: 0xFF388FFF becomes
    // 0xFF1C477F. An unknown style gets the colours of a standard button, and pressing changes the
    // picture and not the colour.
    for (const auto& c : cases) {
        IGUIButton* button = window.gui.addButton(place, nullptr, skin->getButtonStyle(c.style));
        button->setIsPushButton();
        button->setPressed(c.pressed);
        button->setEnabled(c.enabled);
        // The button stays the same while the mode changes, so its colour has to be looked up at
        // each drawing and not when it is made.
        for (const Skin::Mode mode : {Skin::Dark, Skin::Light}) {
            skin->setMode(mode);
            draw();
            // This point is half way down and 15 pixels from the left, away from the edges, so it
            // has to show the same as the middle of the picture.
            EXPECT_TRUE(
                isNear(window.pixel(115, 115), tinted(c.picture, mode == Skin::Dark ? c.dark : c.light)))
                << c.style << ", mode " << mode;
        }
        // The next button takes the same place and would otherwise be drawn together with this
        // one.
        button->remove();
    }
}

TEST_F(SkinDrawing, ButtonsOfAnUnknownStyleAreStandardOnes) {
    IGUIButton* button = window.gui.addButton(place, nullptr, skin->getButtonStyle("stdNormal"));
    draw();
    const std::vector<SColor> standard = pixels(place);
    // -1 is what getButtonStyle gives for an unknown name, 57 follows directly on the style
    // renameTransparent, and 1000 is far beyond. None of them may lead to a read outside the table
    // of styles.
    for (const s32 id : {-1, 57, 1000}) {
        button->setID(id);
        draw();
        EXPECT_EQ(pixels(place), standard) << id;
    }
}

TEST_F(SkinDrawing, IconsMoveWithThePressedButton) {
    IGUIButton* button = window.gui.addButton(place, nullptr, skin->getButtonStyle("gearNormal"));
    button->setIsPushButton();
    // The 10 by 10 pixels around the button's centre at 150, 115, where the icon is.
    const core::recti middle(145, 110, 155, 120);
    draw();
    const std::vector<SColor> released = pixels(middle);
    button->setPressed();
    // The drawer is shared, so the icon has to set its own colour; otherwise it would come out red
    // here and differ from the released one.
    drawer.setColor(0xFFFF0000);  // left by another drawing
    draw();
    EXPECT_NE(pixels(middle), released);
    // Pressing moves the icon by one pixel to the right and down, so the same picture is found
    // again in an area moved by as much.
    EXPECT_EQ(pixels(middle + core::position2di(1, 1)), released);
}

TEST_F(SkinDrawing, CaptionsHaveTheColorOfTheirStyle) {
    const struct {
        const char* style;
        const wchar_t* text;
        bool enabled;
        u32 dark, light;
    } cases[] = {{"blueVis", L"ILS", true, 0xFF000000, 0xFF000000},
                 {"blueVis", L"", true, 0xFFFFFFFF, 0xFF000000},
                 {"stdRow", L"ILS", true, 0xFFFFFFFF, 0xFFFFFFFF},
                 {"stdNormal", L"ILS", true, 0xFFFFFFFF, 0xFF000000},
                 {"stdNormal", L"ILS", false, 0xFF808080, 0xFFD5D6DD},
                 {"brownVis", L"ILS", false, 0xFF000000, 0xFF000000}};
    for (const auto& c : cases) {
        IGUIButton* button = window.gui.addButton(place, nullptr, skin->getButtonStyle(c.style), c.text);
        button->setEnabled(c.enabled);
        // Irrlicht's button asks for one of these two colours when it draws its caption, depending
        // on whether it is enabled.
        const EGUI_DEFAULT_COLOR asked = c.enabled ? EGDC_BUTTON_TEXT : EGDC_GRAY_TEXT;
        for (const Skin::Mode mode : {Skin::Dark, Skin::Light}) {
            skin->setMode(mode);
            // Asked before any pane is drawn, this is the colour of the mode itself, which the
            // style must not change for good.
            const SColor common = skin->getColor(EGDC_BUTTON_TEXT);
            draw([&] {
                skin->draw3DButtonPaneStandard(button, place);
                // Drawing the pane makes the skin answer the next question for the caption's
                // colour with that of the style, and just that one. The order of these two checks
                // therefore matters: for an enabled blueVis in dark mode the first answer is black
                // and the second white again. A button without a caption never asks, so its pane
                // must not leave such an answer behind, and even the first one is the common
                // colour.
                EXPECT_EQ(skin->getColor(asked), SColor(mode == Skin::Dark ? c.dark : c.light)) << c.style;
                EXPECT_EQ(skin->getColor(EGDC_BUTTON_TEXT), common) << "after " << c.style;
            });
        }
        button->remove();
    }
}

TEST_F(SkinDrawing, ListsAreSunkenEvenWhenFlat) {
    const auto drawn = [&](const std::function<void()>& draws) {
        draw(draws);
        return pixels(place);
    };
    const SColor color = 0xFFFFFFFF;
    const auto sunken =
        drawn([&] { skin->getButtonTexture("sunkenPane")->drawButton(place, nullptr, color); });
    const auto flat =
        drawn([&] { skin->getButtonTexture("sunkenPaneFlat")->drawButton(place, nullptr, color); });
    // If both boxes looked the same, the comparisons below would prove nothing.
    ASSERT_NE(sunken, flat);

    Counted<IGUIListBox> list(window.gui.addListBox(place));
    // The GUI's reference goes with remove, so another one has to be taken first to keep the list
    // box alive for the drawing below.
    list->grab();
    list->remove();
    // The first flag asks for a flat pane. A list box gets the sunken one all the same; without an
    // element the flag decides.
    EXPECT_EQ(drawn([&] { skin->draw3DSunkenPane(list.get(), color, true, true, place); }), sunken);
    EXPECT_EQ(drawn([&] { skin->draw3DSunkenPane(nullptr, color, false, true, place); }), sunken);
    EXPECT_EQ(drawn([&] { skin->draw3DSunkenPane(nullptr, color, true, true, place); }), flat);
}

TEST_F(SkinDrawing, WindowsThrowAShadow) {
    const core::recti box(100, 100, 500, 400);
    core::recti inside;
    // With a place for the client area, the call just answers how much room is left and draws
    // nothing. Without a title bar that is the whole box.
    draw([&] { skin->draw3DWindowBackground(nullptr, false, 0, box, nullptr, &inside); });
    EXPECT_EQ(inside, box);
    EXPECT_EQ(window.pixel(300, 250), Backdrop) << "drawn by a question";

    draw([&] { EXPECT_EQ(skin->draw3DWindowBackground(nullptr, false, 0, box), core::recti()); });
    EXPECT_TRUE(isNear(window.pixel(300, 250), tinted("windowBg", 0xFF283C4E)));
    // The ground has a blue of 255, so less than 230 means a visible shadow. It lies to the right
    // of the box and below it, ends within 7 pixels, and doesn't show on the left.
    EXPECT_LT(window.pixel(501, 250).getBlue(), 230);
    EXPECT_LT(window.pixel(300, 401).getBlue(), 230);
    EXPECT_EQ(window.pixel(507, 250), Backdrop);
    EXPECT_EQ(window.pixel(300, 407), Backdrop);
    EXPECT_EQ(window.pixel(98, 250), Backdrop);
}

TEST_F(SkinDrawing, TicksAreDrawnWhereTheirMiddleIsVisible) {
    const core::recti clip(100, 100, 200, 200);
    const std::pair<core::position2di, bool> cases[] = {
        {{100, 150}, true}, {{200, 150}, true}, {{99, 150}, false}, {{201, 150}, false}, {{150, 201}, false}};
    // The middle alone decides, so a tick is never cut in half. Both edges of the clip count as
    // inside: at 200 the tick is drawn, at 201 it isn't.
    for (const auto& [middle, visible] : cases) {
        draw([&, at = middle] { skin->drawIcon(nullptr, EGDI_CHECK_BOX_CHECKED, at, 0, 0, false, &clip); });
        const auto around = pixels({middle.X - 12, middle.Y - 12, middle.X + 12, middle.Y + 12});
        const bool drawn =
            std::any_of(around.begin(), around.end(), [](SColor pixel) { return pixel != Backdrop; });
        EXPECT_EQ(drawn, visible) << middle.X << ", " << middle.Y;
    }
}

TEST_F(SkinDrawing, ArrowsPointTheirWayAndGrowWithTheScreen) {
    const core::position2di middle(100, 100);
    // Draws the icon afresh and tells whether the pixel at this offset from its middle was
    // covered.
    const auto isInked = [&](EGUI_DEFAULT_ICON icon, core::vector2di offset) {
        draw([&] { skin->drawIcon(nullptr, icon, middle); });
        return window.pixel(middle.X + offset.X, middle.Y + offset.Y) != Backdrop;
    };
    // A corner of the base, and the same place beside the tip.
    const std::pair<EGUI_DEFAULT_ICON, core::vector2di> corners[] = {{EGDI_CURSOR_UP, {3, 2}},
                                                                     {EGDI_CURSOR_DOWN, {3, -3}},
                                                                     {EGDI_CURSOR_LEFT, {2, 3}},
                                                                     {EGDI_CURSOR_RIGHT, {-3, 3}}};
    for (const auto& [icon, corner] : corners) {
        EXPECT_TRUE(isInked(icon, corner)) << icon;
        // The middle lies between the pixels -1 and 0, so the opposite of pixel 3 is -4. For the
        // arrow that points up, 3, 2 at the base becomes -4, -3 beside the tip, which must be
        // empty. An arrow pointing the other way would fail both checks.
        EXPECT_FALSE(isInked(icon, -corner - 1)) << icon;
    }

    // Outside the arrow on the smaller screen but inside it on the larger one, once the skin has
    // been told of the new size.
    const core::vector2di farOut(5, -4);
    EXPECT_FALSE(isInked(EGDI_CURSOR_DOWN, farOut));
    window.resize({1280, 720});
    skin->OnScreenChanged();
    EXPECT_TRUE(isInked(EGDI_CURSOR_DOWN, farOut));
}
