/*
 * Asks yes/no questions over a window with one panel, "map", and answers them in several ways. The
 * ask helper opens a question whose callback first counts in deleted and then runs onYes, which a
 * test swaps to act from inside an answer. After answering or destroying the question, the tests
 * draw a frame to let pending work happen, then look at the count, the texts on screen and the
 * notes.
 */
#include "gui/Question.h"

#include <gmock/gmock.h>

#include "panels/TestPanels.h"

using namespace irr;
using testing::Contains;

class Questions : public TestPanels {
protected:
    Questions() {
        addPanel("map", 0, "0 0 1 1");
        load();
    }

    void ask(const std::wstring& text = L"Delete it?") {
        question->ask(window.device, {text}, [this] {
            ++deleted;
            onYes();
        });
        frame();
    }

    std::unique_ptr<Question> question = std::make_unique<Question>();
    int deleted = 0;
    // Starts as a lambda that does nothing, since calling an empty std::function would throw.
    std::function<void()> onYes = [] {};
};

TEST_F(Questions, LeaveThePanelsAliveAndTakeOnlyYesForYes) {
    const std::pair<std::function<void()>, int> answers[] = {{[this] { tapText(L"No"); }, 0},
                                                             {[this] { type(KEY_ESCAPE); }, 0},
                                                             {[this] { type(engine::KeyBrowserBack); }, 0},
                                                             {[this] { tapText(L"Yes"); }, 1},
                                                             {[this] {
                                                                  window.resize({480, 800});
                                                                  while (context.yieldAndUpdate() != 1)
                                                                      frame();
                                                              },
                                                              0}};
    for (const auto& [answer, expected] : answers) {
        deleted = 0;
        // Drops earlier notes, so that the check below sees only what asking has caused.
        takeNotes();
        ask();
        EXPECT_TRUE(question->isOpen());
        EXPECT_THAT(takeNotes(), Contains("map on top 1"));
        answer();
        frame();
        EXPECT_EQ(deleted, expected);
        EXPECT_FALSE(question->isOpen() || findText(L"Delete it?"));
    }
}

TEST_F(Questions, GoWithWhoeverHasAsked) {
    ask();
    const core::position2di yes = findText(L"Yes")->getAbsolutePosition().getCenter();
    question.reset();
    EXPECT_FALSE(findText(L"Delete it?"));
    EXPECT_FALSE(window.gui.getFocus());

    question = std::make_unique<Question>();
    ask();
    // Closes the question at once, but its callback waits for a later frame. Destroying the
    // question before that frame must cancel the callback.
    postTap(window.device, yes);
    EXPECT_FALSE(question->isOpen());
    question.reset();
    frame();
    EXPECT_EQ(deleted, 0) << "by an answer that was on its way";
}

TEST_F(Questions, TakeThePlaceOfEarlierOnes) {
    ask(L"Delete the first?");
    ask(L"Delete the second?");
    EXPECT_FALSE(findText(L"Delete the first?"));
    // Asks again from inside the running answer. The third question's callback doesn't count, so
    // deleted stays at 1.
    onYes = [this] { question->ask(window.device, {L"And the third?"}, [this] { question.reset(); }); };
    tapText(L"Yes");
    EXPECT_EQ(deleted, 1);
    EXPECT_TRUE(findText(L"And the third?"));
    tapText(L"Yes");
    EXPECT_FALSE(question) << "an answer may end its owner";
    EXPECT_EQ(deleted, 1);
}

TEST_F(Questions, MayReplaceThePanelThatAsks) {
    ask();
    onYes = [this] {
        panels.OnScreenChanged(layout);
        note("answered");  // its panel must still be there
    };
    tapText(L"Yes");
    const std::vector<std::string> noted = takeNotes();
    // Fails when "answered" is missing, as find then gives the end. It would pass without "map
    // deleted", hence the next check.
    EXPECT_LT(std::ranges::find(noted, "answered"), std::ranges::find(noted, "map deleted"));
    EXPECT_THAT(noted, Contains("map deleted"));
}
