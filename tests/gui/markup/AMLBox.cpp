/*
 * Opens AMLBox windows over a bare screen and checks their place, how they close and how they go
 * back through pages. The fixture removes the page it inherits, so whatever is shown belongs to a
 * box. Parts of a box are found by walking the GUI tree, and clicks pass through OnEvent, where a
 * test can hook in its own action with onClick.
 */
#include "gui/markup/AMLBox.h"

#include "gui/markup/PageWindow.h"

using namespace irr;
using namespace gui;
using core::recti;

using Texts = std::vector<std::string>;

class PageBox : public PageWindow {
protected:
    PageBox() {
        page->remove();
        writeBytes(folder.path("a.aml"), "<link id=\"link\" href=\"b.aml\"><text>a</text></link>");
        writeBytes(folder.path("b.aml"), "<text>b</text>");
    }

    // The box lives in the GUI tree and is deleted by no test; once it is closed or removed, its
    // pointer must not be used again.
    AMLBox* show(float width = 1, float height = 1, bool modal = true) {
        return new AMLBox(*this, 9, {}, L"Done", width, height, -1, modal);
    }

    IGUIElement* find(const IGUIElement* root, const std::function<bool(IGUIElement*)>& isIt) {
        // Looks at a child before its descendants and never at root itself; null if nothing fits.
        for (IGUIElement* child : root->getChildren()) {
            if (isIt(child)) return child;
            if (IGUIElement* found = find(child, isIt)) return found;
        }
        return nullptr;
    }
    IGUIWindow* getWindow(const IGUIElement* box) {
        return static_cast<IGUIWindow*>(
            find(box, [](IGUIElement* element) { return element->getType() == EGUIET_WINDOW; }));
    }
    IGUIElement* getCloseButton(const IGUIElement* box) {
        return find(box, [](IGUIElement* element) { return element->getText() == std::wstring(L"Done"); });
    }
    AMLGUIElement* getPage(const IGUIElement* box) {
        return dynamic_cast<AMLGUIElement*>(
            find(box, [](IGUIElement* element) { return dynamic_cast<AMLGUIElement*>(element) != nullptr; }));
    }

    void sendBackKey(bool down) {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = engine::KeyBrowserBack;
        event.KeyInput.PressedDown = down;
        window.device.postEventFromUser(event);
    }

    bool OnEvent(const SEvent& event) override {
        // Runs the hook before the base class sees the click, so a box may be gone while its own
        // event is still under way.
        if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED) onClick();
        return PageWindow::OnEvent(event);
    }
    // A function with an empty body, as calling an empty std::function would throw.
    std::function<void()> onClick = [] {};

    bool isAnythingShown() const { return !window.gui.getRootGUIElement()->getChildren().empty(); }
};

TEST_F(PageBox, FillsTheScreen) {
    const AMLBox* box = show();
    EXPECT_EQ(getWindow(box)->getAbsolutePosition(), recti(0, 0, 800, 480));
    EXPECT_FALSE(getWindow(box)->isDraggable());
    EXPECT_EQ(getCloseButton(box)->getAbsolutePosition(), recti(200, 440, 600, 470));
    EXPECT_EQ(getPage(box)->getAbsolutePosition(), recti(10, 10, 790, 430));
}

TEST_F(PageBox, MayLieInTheMiddleOfTheScreen) {
    const AMLBox* box = show(0.5f, 0.75f);
    // Half of 800 is 400 and three quarters of 480 are 360, which leaves 200 on the left and right
    // and 60 above and below.
    EXPECT_EQ(getWindow(box)->getAbsolutePosition(), recti(200, 60, 600, 420));
    EXPECT_TRUE(getWindow(box)->isDraggable());
    // Hangs over the left and lower edges; the next frame pushes the box back to x 0 and y 480 -
    // 360 = 120.
    getWindow(box)->setRelativePosition(core::position2di(-50, 300));
    frame();
    EXPECT_EQ(getWindow(box)->getAbsolutePosition(), recti(0, 120, 400, 480));
}

TEST_F(PageBox, ClosesWithItsButton) {
    for (const bool modal : {true, false}) {
        AMLBox* box = show(1, 1, modal);
        box->setCode("<text>Hello</text>");
        EXPECT_EQ(textsIn(getPage(box)), Texts{"Hello"});
        frame();
        tap(getCloseButton(box));
        EXPECT_FALSE(isAnythingShown());
        EXPECT_FALSE(window.gui.getFocus()) << "a button that is gone would keep the keyboard";
    }
}

TEST_F(PageBox, MayBeRemovedByWhoeverHearsOfTheClick) {
    AMLBox* box = show();
    frame();
    onClick = [box] { box->remove(); };
    tap(getCloseButton(box));
    EXPECT_FALSE(isAnythingShown());
}

TEST_F(PageBox, GoesBackWithTheBackKey) {
    AMLBox* box = show();
    box->gotoFile(folder.path("a.aml"));
    frame();
    tap(getPage(box)->getElementById("link"));
    EXPECT_EQ(textsIn(getPage(box)), Texts{"b"});
    frame();
    // Only letting go of the key goes back, so one stroke is one step. On the first page the key
    // changes nothing, and the page stays.
    sendBackKey(true);
    EXPECT_EQ(textsIn(getPage(box)), Texts{"b"});
    sendBackKey(false);
    EXPECT_EQ(textsIn(getPage(box)), Texts{"a"});
    sendBackKey(false);
    EXPECT_EQ(textsIn(getPage(box)), Texts{"a"});
}

TEST_F(PageBox, ClosesWithTheFirstEventOnAnotherScreen) {
    show();
    resize({480, 800});
    // A frame alone doesn't close the box; it takes an event, here a tap in the corner.
    frame();
    EXPECT_TRUE(isAnythingShown());
    tap({5, 5});
    EXPECT_FALSE(isAnythingShown());
}

TEST_F(PageBox, CanStayOnAnotherScreen) {
    AMLBox* box = show();
    box->setCloseOnScreenResize(false);
    resize({480, 800});
    frame();
    tap({5, 5});
    EXPECT_TRUE(isAnythingShown());
    EXPECT_EQ(getWindow(box)->getAbsolutePosition().getWidth(), 480);
}

TEST_F(PageBox, WelcomesNewPilotsInTheirLanguage) {
    const core::dimension2du screens[] = {{800, 480}, {480, 800}, {1920, 1080}};
    for (const core::dimension2du screen : screens) {
        resize(screen);
        for (const std::string language : {"", "en", "de"}) {
            auto* box = new AMLBox(*this, 4, {.language = language}, L"OK");
            box->gotoFile(home("media/welcome.aml"));
            frame();
            const Texts texts = textsIn(getPage(box));
            // An error is shown as a single text, so a page that failed to load ends the test here
            // and names its error.
            ASSERT_GT(texts.size(), 8) << texts.at(0);
            EXPECT_EQ(texts[0], language == "de" ? "Willkommen bei Aurilon" : "Welcome to Aurilon");
            box->remove();
        }
    }
}
