/*
 * Checks how a message box is laid out, answered and closed. A test opens a box with show(),
 * measures it through partsOf(), then sends taps, keys or a new screen size. Answers arrive among
 * the events that the fixture's base gathers, and answers() picks them out; tests that count
 * answers in a loop empty that list before they open the next box. The end of a box is seen by the
 * root having no children left, so nothing else may lie on the screen at that point.
 */
#include "gui/CMBox.h"

#include "foundation/Counted.h"
#include "graphics/skin/looks.h"
#include "support/AppWindow.h"

using namespace irr;
using namespace gui;
using core::recti;

namespace {

/// An owner who takes a box over and may close his dialog on any event.
class Owner : public IGUIElement {
public:
    // The root grabs the element as its child, so the reference from new is dropped here and the
    // root's is the one that keeps the owner alive.
    Owner(IGUIEnvironment& gui, recti place)
        : IGUIElement(EGUIET_ELEMENT, &gui, gui.getRootGUIElement(), -1, place) {
        drop();
    }
    bool OnEvent(const SEvent& event) override {
        // remove() gives up the parent's reference, which may be the last one. This one keeps the
        // owner alive for the call of the base class below.
        const auto self = hold(this);
        if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == removesItselfOn) remove();
        return IGUIElement::OnEvent(event);
    }
    // EGET_COUNT ends the enumeration and is no real event, so an owner stays until a test chooses
    // another value.
    EGUI_EVENT_TYPE removesItselfOn = EGET_COUNT;
};

class MessageBoxes : public AppWindow {
protected:
    // The two factors limit the box to three quarters of the screen: 600 × 360 of 800 × 480. A
    // null caption leaves its button out.
    CMBox* show(const wchar_t* text, const wchar_t* positive = L"OK", const wchar_t* negative = nullptr) {
        return new CMBox(window.device, text, 0.75f, 0.75f, positive, negative);
    }

    /// What a box is made of, in the coordinates of the screen.
    struct Parts {
        recti window, text;
        std::vector<IGUIElement*> buttons;  // from left to right
    };
    // Follows the first children down to the window, so the element must be a window or have one
    // along that path. Hidden children are skipped and don't count as buttons of the box. The
    // places are copies and stay valid when the box has gone, but the button pointers don't.
    static Parts partsOf(IGUIElement* element) {
        while (element->getType() != EGUIET_WINDOW) element = *element->getChildren().begin();
        Parts parts{element->getAbsolutePosition(), {}, {}};
        for (IGUIElement* child : element->getChildren()) {
            if (!child->isVisible()) continue;
            if (child->getType() == EGUIET_STATIC_TEXT) parts.text = child->getAbsolutePosition();
            if (child->getType() == EGUIET_BUTTON) parts.buttons.push_back(child);
        }
        return parts;
    }

    /// The answers that have reached the application.
    std::vector<SEvent::SGUIEvent> answers() const {
        std::vector<SEvent::SGUIEvent> answers;
        for (const SEvent& event : events)
            if (event.EventType == EET_GUI_EVENT && (event.GUIEvent.EventType == EGET_MESSAGEBOX_YES ||
                                                     event.GUIEvent.EventType == EGET_MESSAGEBOX_NO))
                answers.push_back(event.GUIEvent);
        return answers;
    }

    // Posts to the device, not to the user interface, so that the key takes the way of real input
    // through the application's event receiver.
    void sendKey(EKEY_CODE key, bool isPress) {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = key;
        event.KeyInput.PressedDown = isPress;
        window.device.postEventFromUser(event);
    }

    bool isAnythingShown() const { return !window.gui.getRootGUIElement()->getChildren().empty(); }
};

}  // namespace

TEST_F(MessageBoxes, HugTheirTextInTheMiddleOfTheScreen) {
    const wchar_t* message = L"The chart data is older than 28 days.";
    const core::dimension2di text(skin->getFont()->getDimension(message));
    const s32 margin = 12, buttonHeight = 30;

    const Parts one = partsOf(show(message));
    // There are margins left and right of the text, and above, between and below text and button.
    // Half the size is rounded down before it is taken to both sides of the centre: a text 201
    // wide gives 225 / 2 = 112 and thus a window of 224.
    const core::position2di half((text.Width + 2 * margin) / 2,
                                 (text.Height + 3 * margin + buttonHeight) / 2);
    EXPECT_EQ(one.window, recti(core::position2di(400, 240) - half, core::position2di(400, 240) + half));
    EXPECT_EQ(one.text, recti(one.window.UpperLeftCorner + core::position2di(margin, margin), text));
    ASSERT_EQ(one.buttons.size(), 1);
    EXPECT_EQ(one.buttons[0]->getID(), -1);
    // Two such buttons leave a gap of 10 between them: under a text 200 wide, each has 95. A
    // single button keeps this width and is centred, here (200 - 95) / 2 = 52 from the text's left
    // edge.
    const s32 buttonWidth = text.Width / 2 - 5, top = one.text.LowerRightCorner.Y + margin;
    const s32 left = one.text.UpperLeftCorner.X + (text.Width - buttonWidth) / 2;
    EXPECT_EQ(one.buttons[0]->getAbsolutePosition(),
              recti(left, top, left + buttonWidth, top + buttonHeight));

    // A second button doesn't change the window. The negative one stands flush with the left edge
    // of the text, the positive one with the right edge.
    const Parts two = partsOf(show(message, L"Yes", L"No"));
    EXPECT_EQ(two.window, one.window);
    ASSERT_EQ(two.buttons.size(), 2);
    EXPECT_STREQ(two.buttons[0]->getText(), L"No");
    EXPECT_EQ(two.buttons[0]->getID(), looks::Cancellation);
    EXPECT_EQ(two.buttons[0]->getAbsolutePosition().UpperLeftCorner.X, two.text.UpperLeftCorner.X);
    EXPECT_STREQ(two.buttons[1]->getText(), L"Yes");
    EXPECT_EQ(two.buttons[1]->getID(), looks::Confirmation);
    EXPECT_EQ(two.buttons[1]->getAbsolutePosition().LowerRightCorner.X, two.text.LowerRightCorner.X);
}

TEST_F(MessageBoxes, WrapLongTextsAndCutWhatTheScreenCannotHold) {
    std::wstring message;
    for (int i = 0; i < 500; ++i) message += L"downloads ";
    const Parts parts =
        partsOf(show(message.c_str(), L"Continue all of the downloads that were interrupted"));
    // The limits are 0.75 × 800 = 600 and 0.75 × 480 = 360. Lines break between words, so the
    // width may stay below its limit, while the height is used up.
    EXPECT_LE(parts.window.getWidth(), 600);
    EXPECT_GT(parts.window.getWidth(), 500);
    EXPECT_EQ(parts.window.getHeight(), 360);
    const recti button = parts.buttons.at(0)->getAbsolutePosition();
    EXPECT_EQ(button.getWidth(), 240);
    EXPECT_GT(button.getHeight(), 30) << "its caption has two lines";
    // The lower margin of 12 holds although the text is cut and the button has grown, so the
    // button stays within the window.
    EXPECT_EQ(button.LowerRightCorner.Y, parts.window.LowerRightCorner.Y - 12);
}

TEST_F(MessageBoxes, AlwaysHaveButtonsForAFinger) {
    for (const wchar_t* message : {L"", L"?"}) {
        // Half the width of "?" less 5 would be far too narrow, so 30 is the least size in both
        // directions.
        const recti ok = partsOf(show(message)).buttons.at(0)->getAbsolutePosition();
        EXPECT_EQ(ok.getWidth(), 30);
        EXPECT_EQ(ok.getHeight(), 30);
    }
    // The captions are much wider than the text here. A line break in one would mean that the
    // button had not been given enough room for it.
    for (IGUIElement* button : partsOf(show(L"?", L"Continue", L"Cancel")).buttons)
        EXPECT_FALSE(std::wcschr(button->getText(), L'\n')) << "a caption is cut";
}

TEST_F(MessageBoxes, TellTheApplicationWhichButtonWasTapped) {
    for (const bool yes : {true, false}) {
        events.clear();
        CMBox* box = show(L"Delete the flight plan?", L"Yes", L"No");
        // The flag serves as the index: false takes button 0, the negative one on the left, and
        // true takes button 1.
        IGUIElement* button = partsOf(box).buttons.at(yes);
        frame();
        tap({20, 20});
        EXPECT_TRUE(answers().empty()) << "outside of the box";

        tap(button);
        ASSERT_EQ(answers().size(), 1);
        EXPECT_EQ(answers()[0].EventType, yes ? EGET_MESSAGEBOX_YES : EGET_MESSAGEBOX_NO);
        // The box has left the screen by now, so its pointer is compared but must not be followed.
        EXPECT_EQ(answers()[0].Caller, box);
        EXPECT_EQ(answers()[0].Element, button);
        EXPECT_FALSE(isAnythingShown());
        EXPECT_FALSE(window.gui.getFocus()) << "a button that is gone would keep the keyboard";
    }
}

TEST_F(MessageBoxes, AnswerTheKeysThatLeave) {
    // A lone positive button gives its own answer, while a pair gives the negative one. No answer
    // comes without a positive button, nor from the pair that may outlast a change of the screen.
    // The box closes in any case.
    struct {
        const wchar_t *positive, *negative;
        std::vector<EGUI_EVENT_TYPE> answer;
        bool closesOnScreenResize = true;
    } const cases[] = {{L"OK", nullptr, {EGET_MESSAGEBOX_YES}},
                       {L"Yes", L"No", {EGET_MESSAGEBOX_NO}},
                       {L"Enable", L"Disable", {}, false},
                       {nullptr, L"No", {}},
                       {nullptr, nullptr, {}}};
    for (const auto& [positive, negative, expected, closesOnScreenResize] : cases)
        for (const EKEY_CODE key : {engine::KeyBrowserBack, KEY_ESCAPE}) {
            // Escape works when it is pressed, the browser's back key when it is released. The
            // other half of the stroke is sent first and must leave the box open.
            const bool answersPress = key == KEY_ESCAPE;
            events.clear();
            show(L"Continue the downloads?", positive, negative)
                ->setCloseOnScreenResize(closesOnScreenResize);
            sendKey(key, !answersPress);
            EXPECT_TRUE(isAnythingShown());
            sendKey(key, answersPress);
            std::vector<EGUI_EVENT_TYPE> types;
            for (const auto& answer : answers()) types.push_back(answer.EventType);
            EXPECT_EQ(types, expected);
            EXPECT_FALSE(isAnythingShown());
        }
}

TEST_F(MessageBoxes, CloseWithTheFirstEventOnAnotherScreen) {
    show(L"Continue the downloads?", L"Yes", L"No");
    // Neither the new size nor a frame closes the box; the tap does. It sets off more than one
    // event, yet a single negative answer may come.
    resize({480, 800});
    frame();
    EXPECT_TRUE(isAnythingShown());
    tap({5, 5});
    ASSERT_EQ(answers().size(), 1) << "the focus that goes away is an event, too";
    EXPECT_EQ(answers()[0].EventType, EGET_MESSAGEBOX_NO);
    EXPECT_FALSE(isAnythingShown());
}

TEST_F(MessageBoxes, CanStayOnASmallerScreen) {
    resize({1600, 1200});
    CMBox* box = show(L"Continue the downloads?");
    box->setCloseOnScreenResize(false);
    resize({480, 320});
    frame();
    tap({5, 5});
    EXPECT_TRUE(answers().empty());
    const recti place = partsOf(box).window;
    // The middle of the box was at (800, 600), outside the new screen. The box is moved back until
    // its lower right corner meets that of the screen.
    EXPECT_EQ(place.LowerRightCorner, core::position2di(480, 320));
    EXPECT_GE(place.UpperLeftCorner.X, 0);
}

TEST_F(MessageBoxes, MayBelongToADialogThatClosesWithTheAnswer) {
    // The owner leaves at a different stage of the same tap each time: at the click, at the answer
    // or when the focus is lost. He is a child of the root himself, so the last check fails if the
    // event doesn't reach him.
    for (const EGUI_EVENT_TYPE end : {EGET_BUTTON_CLICKED, EGET_MESSAGEBOX_YES, EGET_ELEMENT_FOCUS_LOST}) {
        events.clear();
        auto* owner = new Owner(window.gui, {100, 50, 300, 200});
        CMBox* box = show(L"Overwrite the file?");
        const recti place = partsOf(box).window;
        owner->addChild(box);
        frame();
        EXPECT_EQ(partsOf(box).window, place) << "still in the middle of the screen";

        owner->removesItselfOn = end;
        tap(partsOf(box).buttons.at(0));
        EXPECT_FALSE(isAnythingShown());
    }
}

TEST_F(MessageBoxes, ComeToTheFrontWithAllThatHoldsThem) {
    IGUIElement* back = window.gui.addWindow({0, 0, 400, 400});
    IGUIElement* inner = window.gui.addStaticText(L"", {0, 0, 10, 10}, false, false, back);
    window.gui.addStaticText(L"", {0, 0, 10, 10}, false, false, back);
    window.gui.addWindow({0, 0, 400, 400});
    bringToFrontRecursive(inner);
    EXPECT_EQ(*back->getChildren().getLast(), inner);
    EXPECT_EQ(*window.gui.getRootGUIElement()->getChildren().getLast(), back);
    // The root has no parent, so the climb must end there without following a null pointer.
    bringToFrontRecursive(window.gui.getRootGUIElement());
}
