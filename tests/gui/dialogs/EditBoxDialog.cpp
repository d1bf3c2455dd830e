/*
 * Checks a dialog that asks for text: its place, its answers, several lines, hidden passwords and
 * its end. The open helper creates it with a callback that appends the text and the kind of answer
 * to answers and then runs onAnswer, if set. Tests tap elements found by their text or type keys,
 * then compare answers and see whether the GUI root is empty again.
 */
#include "gui/dialogs/EditBoxDialog.h"

#include "foundation/Counted.h"
#include "gui/EditType.h"
#include "gui/keyboard/typing.h"
#include "support/AppWindow.h"

using namespace irr;
using namespace gui;
using core::recti;

class Prompts : public AppWindow {
protected:
    struct Answer {
        std::wstring text;
        bool ok;
        bool operator==(const Answer&) const = default;
    };

    EditBoxDialog* open(const EditBoxOptions& options) {
        auto* dialog = new EditBoxDialog(
            [this](EditBoxDialog*, const wchar_t* text, bool ok) {
                answers.push_back({text, ok});
                // Runs inside the dialog's callback, so a test can act while an answer is being
                // delivered.
                if (onAnswer) onAnswer();
            },
            window.device, options);
        frame();
        return dialog;
    }
    EditBoxDialog* ask() {
        return open({.title = L"Your name?", .ok = L"Ok", .cancel = L"Cancel", .text = L"Kim"});
    }

    static IGUIElement* find(const wchar_t* text, IGUIElement* below) {
        if (std::wstring(below->getText()) == text) return below;
        for (IGUIElement* child : below->getChildren())
            if (IGUIElement* found = find(text, child)) return found;
        return nullptr;
    }
    IGUIElement* find(const wchar_t* text) { return find(text, window.gui.getRootGUIElement()); }

    void type(wchar_t character, EKEY_CODE key) { typeKey(window.device, character, key); }
    bool isAnythingShown() const { return !window.gui.getRootGUIElement()->getChildren().empty(); }

    std::vector<Answer> answers;
    std::function<void()> onAnswer;
};

TEST_F(Prompts, LeaveRoomForTheKeyboard) {
    const auto getPlace = [](const EditBoxDialog* dialog) {
        return dialog->getEditBox()->getParent()->getAbsolutePosition();
    };
    // Centred in a width of 800: 208 pixels are left on either side of the 384.
    EXPECT_EQ(getPlace(ask()), recti(208, 0, 592, 200));
    resize({480, 800});
    const recti upright = getPlace(ask());
    EXPECT_GE(upright.getWidth(), 384);
    // In a window 800 high, the dialog has to end above the middle, at 334 or higher.
    EXPECT_LE(upright.LowerRightCorner.Y, 400 - 66);
}

TEST_F(Prompts, AnswerOnceAndGoAway) {
    const struct {
        std::function<void()> act;
        Answer answer;
    } cases[] = {
        {[this] { tap(find(L"Ok")); }, {L"Kimi", true}},
        {[this] { tap(find(L"Cancel")); }, {L"Kimi", false}},
        {[this] { type(0, KEY_RETURN); }, {L"Kimi", true}},
        {[this] {  // without a finger
             type(0, KEY_TAB);
             type(0, KEY_RETURN);
         },
         {L"Kimi", true}},
    };
    for (const auto& [act, answer] : cases) {
        answers.clear();
        ask();
        type(L'i', KEY_KEY_I);  // behind the text that was there
        // Neither a tap on the title nor one beside the dialog may count as an answer.
        tap(find(L"Your name?"));
        tap({1, 1});
        EXPECT_TRUE(answers.empty());
        // The taps above may have taken the focus, which the cases that type need. By now the
        // field holds "Kimi" and is found by that.
        window.gui.setFocus(find(L"Kimi"));
        // A receiver may wait for something else, with the user still at work.
        IGUIElement* ok = find(L"Ok");
        // Presses Ok again from inside the answer. The comparison below demands a single entry, so
        // a dialog that has answered must ignore this.
        onAnswer = [=] { engine::pressButtonAnyway(*ok); };
        act();
        EXPECT_EQ(answers, std::vector{answer});
        EXPECT_FALSE(isAnythingShown());
        EXPECT_FALSE(window.gui.getFocus());
    }
}

TEST_F(Prompts, TakeSeveralLines) {
    EditBoxDialog* dialog = ask();
    // The order matters below: the first two grow, those from index 2 on move.
    const std::vector<IGUIElement*> elements{dialog->getEditBox()->getParent(), dialog->getEditBox(),
                                             find(L"Ok"), find(L"Cancel")};
    std::vector<recti> places;
    for (const IGUIElement* element : elements) places.push_back(element->getRelativePosition());
    const s32 lineHeight = places[1].getHeight();

    dialog->enableMultLineEditing(1);
    for (std::size_t i = 0; i < places.size(); ++i)
        EXPECT_EQ(elements[i]->getRelativePosition(), places[i]) << i;
    dialog->enableMultLineEditing(2);
    for (std::size_t i = 0; i < places.size(); ++i) {
        // The lower edge of all four goes down by a line, and the buttons' upper edge too, so that
        // they keep their height. With a line of 30, a button at 100 to 130 ends up at 130 to 160.
        places[i].LowerRightCorner.Y += lineHeight;
        if (i >= 2) places[i].UpperLeftCorner.Y += lineHeight;
        EXPECT_EQ(elements[i]->getRelativePosition(), places[i]) << i;
    }
    EXPECT_EQ(dialog->getEditBox()->getID(), MULTILINE_STRING_EDIT);

    // With several lines, Return belongs to the text and must not answer.
    type(0, KEY_RETURN);
    type(L'A', KEY_KEY_A);
    EXPECT_TRUE(answers.empty());
    tap({1, 1});
    EXPECT_FALSE(getFocusedEditBox(window.device)) << "The keyboard still covers the buttons";
    tap(find(L"Ok"));
    ASSERT_EQ(answers.size(), 1u);
    // Leaves open which character breaks the line: "Kim" in front, "A" at the end and more than
    // the 4 characters of "KimA" mean that something stands between.
    EXPECT_EQ(answers[0].text.substr(0, 3), L"Kim");
    EXPECT_EQ(answers[0].text.back(), L'A');
    EXPECT_GT(answers[0].text.size(), 4u) << "no new line";
}

TEST_F(Prompts, HidePasswords) {
    std::vector<std::vector<u32>> pictures;
    // Both have 7 characters but differ in width, so equal pictures show that neither letters nor
    // widths can be seen.
    for (const wchar_t* password : {L"secret1", L"WWWWWWW"}) {
        EditBoxDialog* dialog =
            open({.title = L"Password?", .ok = L"Ok", .cancel = L"", .text = password, .password = true});
        window.gui.setFocus(find(L"Ok"));  // no cursor blinks
        frame();
        std::vector<u32>& picture = pictures.emplace_back();
        const recti field = dialog->getEditBox()->getAbsolutePosition();
        for (s32 y = field.UpperLeftCorner.Y; y < field.LowerRightCorner.Y; ++y)
            for (s32 x = field.UpperLeftCorner.X; x < field.LowerRightCorner.X; ++x)
                picture.push_back(engine::pixel(window.driver, x, y));
        tap(find(L"Ok"));
        EXPECT_EQ(answers.back(), (Answer{password, true}));
    }
    EXPECT_EQ(pictures[0], pictures[1]);
}

TEST_F(Prompts, DieWithTheirOwner) {
    struct Owner : IGUIElement {
        Owner(IGUIEnvironment& gui)
            : IGUIElement(EGUIET_ELEMENT, &gui, gui.getRootGUIElement(), -1, {0, 0, 800, 480}) {
            // The parent holds a reference of its own. Giving up this one leaves the parent as the
            // sole owner, so that remove deletes the element.
            drop();
        }
        bool OnEvent(const SEvent& event) override {
            // remove drops the parent's reference; without this one the element would be deleted
            // while its own OnEvent runs.
            const auto self = hold(this);
            if (event.EventType == EET_GUI_EVENT && event.GUIEvent.EventType == EGET_BUTTON_CLICKED) remove();
            return false;
        }
    };
    auto* owner = new Owner(window.gui);
    // Moves the dialog from the root to the owner, whose removal then takes it along.
    owner->addChild(ask());
    frame();
    // The click travels up to the owner, which removes itself before an answer is given.
    tap(find(L"Ok"));
    EXPECT_TRUE(answers.empty()) << "for an owner who is gone";
    EXPECT_FALSE(isAnythingShown());
}
