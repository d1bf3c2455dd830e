/*
 * Shows hypertext pages in a test window, sends them finger and wheel events, and reads the result
 * back from the window's pixels or from the page's HTML. The fixture writes pages and pictures to
 * a temporary folder and opens them in viewers that mostly hang in its dialog. Input takes effect
 * in the frames that follow, so the order of press, move, lift and frame calls decides what a test
 * proves. The last test feeds the viewer with pages put together at random.
 */
#include "gui/hypertext/CHyperTextElement.h"

#include <random>

#include "gui/ToolkitWindow.h"
#include "gui/hypertext/hti.h"
#include "support/TemporaryFolder.h"

using namespace irr;
using namespace gui;
using core::recti;

namespace {

const video::SColor Red = 0xFFFF0000, Green = 0xFF00FF00;

/// A page in the whole window, with a bar of buttons when it is a file. Pages and pictures lie in a folder.
class Viewer : public ToolkitWindow {
protected:
    CHyperTextElement* open(std::string_view text, const Style* style = nullptr) {
        page = new CHyperTextElement(window.device, {0, 0, 800, 480}, text, dialog, style);
        page->setFlexibleFont(font);
        return page;
    }
    CHyperTextElement* openFile(const std::string& file) {
        page = new CHyperTextElement(window.device, {0, 0, 800, 480}, file, 100, 30, folder.path(), dialog);
        page->setFlexibleFont(font);
        return page;
    }

    void write(const std::string& file, const std::string& text) { writeBytes(folder.path(file), text); }
    void writePicture(const std::string& file, core::dimension2du size, video::SColor color) {
        const Counted<video::IImage> image(window.driver.createImage(video::ECF_A8R8G8B8, size));
        image->fill(color);
        EXPECT_TRUE(window.driver.writeImageToFile(image.get(), folder.path(file).c_str()));
    }

    /// The text of the page shown.
    std::string shown() const {
        // The page's text begins behind the last line that closes a style with a percentage, whose
        // ending is five characters long with its line feed, and stops before the end of the body.
        std::string html = page->toHTML("");
        html.erase(0, html.rfind("%;\">\n") + 5);
        return html.substr(0, html.find("</body>"));
    }

    /// Where the colour is in the window's middle column, from the first row to the one behind the last.
    std::pair<s32, s32> findRows(video::SColor color) {
        // Stays (0, 0) when the colour isn't found. The second number is at least 1 after the
        // first hit, so 0 also means that nothing has been found yet. Red in rows 33 to 476 gives
        // (33, 477).
        std::pair<s32, s32> rows(0, 0);
        for (s32 y = 0; y < 480; ++y)
            if (isNear(window.pixel(400, y), color)) {
                if (rows.second == 0) rows.first = y;
                rows.second = y + 1;
            }
        return rows;
    }

    void tapButton(int index) {
        frame();  // enables the buttons that lead somewhere
        // The children are a linked list without access by index, hence the steps. The enum below
        // names their order, so it has to change together with the bar.
        auto button = page->getChildren().begin();
        for (int i = 0; i < index; ++i) ++button;
        tap(*button);
        frame();
    }
    enum { Back, Forward, Larger, Smaller, Normal };

    TemporaryFolder folder;
    // The cast is unchecked and relies on the skin's font being a FlexibleFont.
    FlexibleFont* const font = static_cast<FlexibleFont*>(skin->getFont());
    CHyperTextElement* page = nullptr;
};

}  // namespace

TEST_F(Viewer, HasABarOfButtonsAboveThePage) {
    auto* viewer = new CHyperTextElement(window.device, {100, 50, 500, 300}, "", 100, 30, "", nullptr);
    std::vector<std::pair<s32, s32>> sides;
    std::wstring captions;
    for (const IGUIElement* button : viewer->getChildren()) {
        const recti place = button->getRelativePosition();
        EXPECT_EQ(place.UpperLeftCorner.Y, 0);
        EXPECT_EQ(place.LowerRightCorner.Y, 30);
        sides.emplace_back(place.UpperLeftCorner.X, place.LowerRightCorner.X);
        captions += button->getText();
    }
    // Five buttons of 64 and four gaps of 20 fill the viewer's width: 5 * 64 + 4 * 20 = 400.
    EXPECT_EQ(sides,
              (std::vector<std::pair<s32, s32>>{{0, 64}, {84, 148}, {168, 232}, {252, 316}, {336, 400}}));
    EXPECT_EQ(captions, L"<>+-1");
    // A page given as text rather than as a file has no bar.
    EXPECT_TRUE(open("")->getChildren().empty());
}

TEST_F(Viewer, GoesBackAndForward) {
    for (const char* name : {"one", "two", "three"}) write(name, std::string("\\T") + name + "\\n");
    openFile("one");
    EXPECT_EQ(shown(), "one");
    tapButton(Back);
    EXPECT_EQ(shown(), "one") << "there is nothing to go back to";

    page->gotoFile("two");
    page->gotoFile("three", (folder.path() + "/").c_str());
    tapButton(Back);
    tapButton(Back);
    EXPECT_EQ(shown(), "one");
    tapButton(Forward);
    EXPECT_EQ(shown(), "two");
    // Opened from the second of three pages, this one replaces the third, so Forward has nowhere
    // to go.
    page->gotoFile("one");
    tapButton(Forward);
    EXPECT_EQ(shown(), "one") << "a new way has no way forward";

    // Neither a missing file nor an empty name changes the page or enters the history, which is
    // why Back then leads to "two".
    page->gotoFile("missing");
    page->gotoFile("");
    EXPECT_EQ(shown(), "one");
    tapButton(Back);
    EXPECT_EQ(shown(), "two");

    // The text changes but the current file is still "two". Going to "two" again therefore does
    // nothing, even with another folder.
    page->setHTI("\\Tmade\\n");
    page->gotoFile("two", "/nowhere");
    EXPECT_EQ(shown(), "made") << "that file counts as shown";
}

TEST_F(Viewer, FollowsTappedLinks) {
    write("start", "\\Lnext\\\\T\"Open the next page\"\\n\\n");
    write("next", "\\Tnext\\n");
    openFile("start");
    frame();
    const core::position2di link(400, 45);
    const auto isOpen = [&] { return shown() == "next"; };

    press({400, 200});
    lift(link);
    // A followed link needs two frames to open its page, so a single frame would prove nothing
    // here.
    frame();
    frame();
    EXPECT_FALSE(isOpen()) << "the finger came from far away";

    tap({790, 45});
    frame();
    frame();
    EXPECT_FALSE(isOpen()) << "beside the link";

    press(link);
    frame();
    // A finger that slips by two pixels still taps.
    move(link + core::position2di(2, 2));
    lift(link);
    frame();
    EXPECT_FALSE(isOpen()) << "a link can't remove the page that is being drawn";
    frame();
    EXPECT_TRUE(isOpen());
    tapButton(Back);
    // Press and lift both come before the next frame, so the viewer has to remember the tap until
    // it draws.
    tap(link);  // between two frames
    frame();
    frame();
    EXPECT_TRUE(isOpen());
}

TEST_F(Viewer, ScrollsUnderTheFinger) {
    writePicture("red.png", {100, 100}, Red);
    writePicture("green.png", {100, 20}, Green);
    write("long", "\\R\\Fred.png\\0\\0\\n\\\\Fgreen.png\\0\\0\\n\\n");  // 794 × 794 and 794 × 158
    openFile("long");
    frame();
    // The page lies below the bar of 30 and inside a border of 3, so it shows 480 - 30 - 3 - 3 =
    // 444 rows.
    const s32 top = 33, bottom = 477;
    EXPECT_EQ(findRows(Red), std::pair(top, bottom));

    SEvent wheel = mouseEvent(EMIE_MOUSE_WHEEL, {400, 300}, 0);
    // Four notches scroll by one view of 444 rows, which brings the green picture to 33 + 794 -
    // 444 = 383. Four notches back move it out of sight, where findRows gives 0.
    for (const auto& [notches, green] : {std::pair(-4, top + 794 - (bottom - top)), {4, 0}}) {
        wheel.MouseInput.Wheel = static_cast<f32>(notches);
        page->OnEvent(wheel);
        frame();
        EXPECT_NEAR(findRows(Green).first, green, 2);
    }

    press({400, 400});
    move({400, 100});
    frame();
    move({400, 0});
    frame();
    // The finger has gone from 400 to 0, and the page has followed it by exactly 400 rows.
    EXPECT_EQ(findRows(Green).first, top + 794 - 400);
    lift({400, 0});
    frame();
    frame();
    const s32 coasting = findRows(Green).first;
    EXPECT_LT(coasting, top + 794 - 400) << "the page goes on by itself";
    // A tap stops the coasting page, so the picture may have moved on by a few rows at most.
    tap({400, 300});
    frame();
    EXPECT_NEAR(findRows(Green).first, coasting, 40);
    for (int i = 0; i < 40; ++i) frame();
    press({400, 400});
    move({400, -2000});
    frame();
    // The pictures are 794 + 158 = 952 high and 444 rows are visible, so scrolling ends at 508
    // however far the finger goes. The green picture then begins at 33 + 794 - 508 = 319, which is
    // 477 - 158.
    EXPECT_EQ(findRows(Green), std::pair(bottom - 158, bottom)) << "the page's end";
    lift({400, 400});

    write("short", "\\Fgreen.png\\0\\0\\n");
    page->gotoFile("short");
    press({400, 400});
    move({400, 300});
    frame();
    // A page of 158 rows fits into the view and can't be dragged. The new page also starts at its
    // top, although the last one was left at its end.
    EXPECT_EQ(findRows(Green).first, top);
}

TEST_F(Viewer, ShowsThatThePageGoesOn) {
    // Compares two pixels of one row, one close to the right edge and one further in. They differ
    // where the mark is drawn, which lies near the top at the page's start and near the bottom at
    // its end.
    const auto isMarked = [this](s32 y) {
        frame();
        return window.pixel(794, y) != window.pixel(780, y);
    };
    open("\\T\"one line\"\\n");
    EXPECT_FALSE(isMarked(40));
    page->setHTI(makeHTIText(std::string(100, '\n')));
    EXPECT_TRUE(isMarked(10));
    EXPECT_FALSE(isMarked(470));
    press({400, 400});
    move({400, -5000});
    EXPECT_FALSE(isMarked(10));
    EXPECT_TRUE(isMarked(470));
}

TEST_F(Viewer, ChangesItsColorsWithTheSkin) {
    open("\\T\"The weather along your route\"\\n");
    for (const Skin::Mode mode : {Skin::Light, Skin::Dark}) {
        skin->setMode(mode);
        frame();
        const int paper = static_cast<int>(window.pixel(400, 400).getAverage());
        int letters = 0;  // pixels that stand out from the paper
        // The absolute difference counts dark letters on light paper as well as light letters on
        // dark paper.
        for (s32 x = 5; x < 200; ++x)
            for (s32 y = 5; y < 30; ++y)
                letters += std::abs(static_cast<int>(window.pixel(x, y).getAverage()) - paper) > 90;
        EXPECT_GT(letters, 100) << mode;
    }
}

TEST_F(Viewer, DoesNotMoveTheWindowAroundIt) {
    // An Irrlicht window follows a drag that reaches it, so the viewer has to keep the finger's
    // moves to itself.
    IGUIWindow* manual = window.gui.addWindow({0, 0, 799, 479});
    new CHyperTextElement(window.device, {10, 40, 790, 470}, "\\Ta\\n", manual);
    press({400, 300});
    move({300, 200});
    lift({300, 200});
    EXPECT_EQ(manual->getAbsolutePosition(), recti(0, 0, 799, 479));
}

TEST_F(Viewer, KeepsTheReadersPlaceInLargerText) {
    writePicture("red.png", {100, 10}, Red);
    const std::string lines = makeHTIText(std::string(100, '\n')) + "\\";
    // The lines end with a separator that calls for another child. After the second use the empty
    // text is that child, without which the page would be invalid.
    write("page", "\\R" + lines + "\\Fred.png\\0\\0\\n\\" + lines + "\\T\\n\\n");
    openFile("page");
    frame();
    // Half the height of two lines is the height of one with its spacing, so 100 of them are the
    // text above the picture. Multiplying first keeps odd heights exact: 31 gives 1550, not 1500.
    // Stopping 200 short leaves the picture in view.
    const s32 way = 100 * font->getDimension(L"a\nb").Height / 2 - 200;
    press({400, 400});
    move({400, 400 - way});
    // The finger rests before it lifts, so the page has no speed left to coast with and the
    // picture stays where it is measured.
    for (int i = 0; i < 40; ++i) frame();
    lift({400, 400 - way});
    const auto before = findRows(Red);
    ASSERT_GT(before.second, before.first);
    for (int i = 0; i < 5; ++i) tapButton(Larger);
    EXPECT_GT(findRows(Red).second, before.second);
    // Seven steps down after five up lead past the starting size, so Normal has to come back from
    // the other side to the same place.
    for (int i = 0; i < 7; ++i) tapButton(Smaller);
    EXPECT_LT(findRows(Red).first, before.first);
    tapButton(Normal);
    EXPECT_NEAR(findRows(Red).first, before.first, 3);
}

TEST_F(Viewer, ShowsPicturesWithRoomAroundThem) {
    writePicture("red.png", {200, 100}, Red);
    write("even", "\\Fred.png\\0.1\\0.1\\n");
    write("sides", "\\Fred.png\\0.1\\0\\n");
    // Both pictures are 320 by 160 and keep the proportions of 200 by 100. The vertical room of
    // 0.1 moves the first one down by 25 pixels.
    for (const auto& [file, place] :
         {std::pair("even", recti(90, 45, 410, 205)), {"sides", {90, 20, 410, 180}}}) {
        // The border takes 3 pixels on each side, which leaves 500 of the 506. A bar with a size
        // of 0 gets no buttons, even though the page is a file.
        page = new CHyperTextElement(window.device, {0, 0, 506, 480}, file, 0, 0, folder.path(), nullptr);
        EXPECT_TRUE(page->getChildren().empty());
        frame();
        const core::position2di border(3, 3), pixel(1, 1);
        const auto isRed = [&](core::position2di point) {
            return bool(isNear(window.pixel(point.X, point.Y), Red));
        };
        EXPECT_TRUE(isRed(border + place.UpperLeftCorner)) << file;
        EXPECT_FALSE(isRed(border + place.UpperLeftCorner - core::position2di(1, 0))) << file;
        EXPECT_FALSE(isRed(border + place.UpperLeftCorner - core::position2di(0, 1))) << file;
        // The lower right corner is exclusive, so the last red pixel lies one to the left of it
        // and one above. The next two checks look just right of that pixel and just below it.
        EXPECT_TRUE(isRed(border + place.LowerRightCorner - pixel)) << file;
        EXPECT_FALSE(isRed(border + place.LowerRightCorner - core::position2di(0, 1))) << file;
        EXPECT_FALSE(isRed(border + place.LowerRightCorner - core::position2di(1, 0))) << file;
        page->remove();
    }
}

TEST_F(Viewer, RemovesOnlyItsOwnPictures) {
    writePicture("red.png", {10, 10}, Red);
    video::ITexture* shared = window.driver.getTexture(folder.path("red.png").c_str());
    const u32 count = window.driver.getTextureCount();
    write("page", "\\Fred.png\\0\\0\\n");
    openFile("page");
    // The page loads a copy of its own although the driver already holds this picture, so clearing
    // the page can free the copy without touching the shared texture.
    EXPECT_EQ(window.driver.getTextureCount(), count + 1);
    writePicture("red.png", {10, 10}, Green);
    page->setHTI("");
    EXPECT_EQ(window.driver.getTextureCount(), count);
    EXPECT_EQ(window.driver.findTexture(shared->getName()), shared);
    page->gotoFile("missing");
    // The page needs a new name, because "page" still counts as the current file and opening it
    // again would do nothing.
    write("again", "\\Fred.png\\0\\0\\n");
    page->gotoFile("again");
    frame();
    EXPECT_TRUE(isNear(window.pixel(400, 100), Green)) << "the picture was read anew";
    engine::removeTexture(window.driver, shared);
}

TEST_F(Viewer, DrawsTheBoxesAndFramesOfItsStyle) {
    Style style;
    style.boxed = style.framed = true;
    style.boxColor = Red;
    style.hoverColor = Green;
    style.pressedColor = 0xFF0000FF;
    style.textColor = 0xFFFFFFFF;
    open("\\T\"a                    \"\\n", &style);
    const auto corner = [&](s32 offset) { return window.pixel(3 + offset, 3 + offset); };
    // Keeps the cursor off the box, which would otherwise be drawn in the hover colour.
    window.device.getCursorControl()->setPosition(700, 400);
    frame();
    EXPECT_TRUE(isNear(corner(0), Red));
    // The frame is a line in the text's colour, one pixel thick and one pixel inside the box, so
    // the box's colour shows on both sides of it.
    EXPECT_TRUE(isNear(corner(1), style.textColor));
    EXPECT_TRUE(isNear(corner(2), Red));
    press({5, 5});
    frame();
    EXPECT_TRUE(isNear(corner(0), style.pressedColor));
    lift({5, 5});
    window.device.getCursorControl()->setPosition(5, 5);
    frame();
    frame();
    EXPECT_TRUE(isNear(corner(0), Green));
}

TEST_F(Viewer, OutlivesItsFonts) {
    open("\\R\\T\"a b\"\\n\\\\Lx\\\\T\"link\"\\n\\n\\n");
    frame();
    // From here on there is no font to measure or draw with, yet frames and taps still arrive. The
    // test expects no values; it passes if the viewer gets through them.
    page->setFlexibleFont(nullptr);
    frame();
    tap({400, 10});
    frame();
    page->setFlexibleFont(font);
    frame();
}

TEST_F(Viewer, MayBeRemovedByItsOwnButton) {
    write("page", "\\Tpage\\n");
    openFile("page");
    frame();
    // The handler runs while the tap is still being dealt with, so the viewer leaves the tree in
    // the middle of its own button's event and must not rely on its place there afterwards.
    onMessage = [&](const Message& message) {
        if (message.type == EGET_BUTTON_CLICKED) page->remove();
    };
    tapButton(Larger);
    EXPECT_TRUE(dialog->getChildren().empty());
}

namespace {

// Builds a valid page as a random tree in which each command gets its fields, its children and its
// end. Only the numbers may be nonsense: negative, far too large, not a number or empty.
std::string createRandomPage(std::mt19937& random, int depth) {
    const auto number = [&] {
        const char* numbers[] = {"0",     "1",           "-3",  "0.2", "0.5", "1e30",
                                 "-1e30", "99999999999", "200", "x",   ""};
        return std::string(numbers[random() % std::size(numbers)]);
    };
    const auto child = [&] { return createRandomPage(random, depth + 1); };
    // From depth 6 on, the choice is between the two cases without children, a text and a picture,
    // which ends the recursion. Above that, three of the eight values lead to a row or a column.
    switch (random() % (depth < 6 ? 8 : 2)) {
        case 0: {
            std::string text;
            // The literal has nine characters, so index 9 picks its closing null. The two bytes of
            // the umlaut are drawn one by one, which mostly gives broken UTF-8.
            for (std::size_t length = random() % 60; length > 0; --length)
                text += "a b\tW\n\xC3\xA4#"[random() % 10];
            return makeHTIText(text);
        }
        case 1:
            return "\\Fred.png\\" + number() + "\\" + number() + "\\n";
        case 2:
            return "\\H" + child() + "\\n";
        case 3:
            return "\\Lpage\\" + child() + "\\n";
        case 4:
            return "\\S" + number() + "\\" + number() + "\\0\\0\\" + number() + "\\" + child() + "\\n";
        default: {
            std::string page = random() % 2 ? "\\R" : "\\C";
            // One to four children with a separator between them; the last is followed by the end
            // of the command instead.
            for (std::size_t count = 1 + random() % 4; count > 0; --count)
                page += child() + (count > 1 ? "\\" : "\\n");
            return page;
        }
    }
}

}  // namespace

TEST_F(Viewer, LaysOutAnyPage) {
    // At 3 by 200, the picture becomes more than 66 times as high as it is wide.
    writePicture("red.png", {3, 200}, Red);
    // The random links lead to this page, so a finger that happens to hit one opens a file that
    // exists.
    write("page", "\\Tpage\\n");
    openFile("page");
    // The fixed seed makes the sequence of random numbers the same in each run.
    std::mt19937 random(3);
    for (int round = 0; round < 20; ++round) {
        const std::string text = createRandomPage(random, 0);
        page->setHTI(text);
        // An empty result would mean that the page was turned down, and then the layout would have
        // nothing to do.
        ASSERT_NE(shown(), "") << text;
        // The width may be anything from 0 to 899, so pages are also laid out with no room at all
        // and wider than the window.
        page->setRelativePosition(recti(0, 0, static_cast<s32>(random() % 900), 480));
        // Starts the finger at 40 or lower, below the bar of 30, so that it touches the page and
        // not a button.
        const core::position2di finger(static_cast<s32>(random() % 800),
                                       40 + static_cast<s32>(random() % 440));
        press(finger);
        frame();
        move({finger.X, static_cast<s32>(random() % 480)});
        frame();
        lift(finger);
        frame();
    }
}
