/*
 * Opens and closes dialogs by the thousand and checks that neither memory nor file handles pile
 * up. `work()` goes through a message, a prompt and a pop-up menu in turn. A first round lets the
 * program take what it keeps for good; the counts after it are the base for a second, longer
 * round.
 */
#include <filesystem>
#include <iterator>

#include "app/menu/PopUpMenu.h"
#include "gui/CMBox.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "support/RunningProgram.h"

#if defined(__SANITIZE_ADDRESS__)
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
static std::size_t countAllocatedBytes() { return __sanitizer_get_current_allocated_bytes(); }
#else
#include <malloc.h>
static std::size_t countAllocatedBytes() { return mallinfo2().uordblks; }
#endif

using namespace irr;

// The handle that reads this folder is counted too, but it is there in both counts, so they can be
// compared.
static auto countFileHandles() {
    return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
}

/// The program on a flight that lasts for days.
class LongRun : public RunningProgram {
protected:
    void answerMessage() {
        new CMBox(window.device, L"Traffic ahead", 0.75f, 0.75f, L"Yes", L"No");
        tapButton(L"No");
    }
    void answerPrompt() {
        // Adds 1 if the prompt returns its preset text unchanged, which shows in the end that
        // every prompt was answered.
        new EditBoxDialog([this](EditBoxDialog*, const wchar_t* text, bool) { answers += text == name; },
                          window.device,
                          {.title = L"Waypoint?", .ok = L"Ok", .cancel = L"Back", .text = name});
        tapButton(L"Ok");
    }
    void leavePopUp() {
        popUp.open(L"Pages", {{L"Map", [] {}}, {L"Traffic", [] {}}});
        EXPECT_TRUE(findText(L"Traffic"));
        // A tap in the corner, outside the menu, must close it.
        tap({5, 5});
        EXPECT_FALSE(findText(L"Traffic"));
    }

    /// Opens and closes that many dialogs; most of them are too quick to be seen.
    void work(int dialogs) {
        for (int i = 0; i < dialogs; ++i) {
            // Three dialogs in a row out of 500 are drawn, one of each kind.
            drawn = i % 500 < 3;
            i % 3 == 0 ? answerMessage() : i % 3 == 1 ? answerPrompt() : leavePopUp();
            if (drawn) frame();  // without the keyboard
        }
        frame();
    }

    int answers = 0;

private:
    void tapButton(const wchar_t* caption) {
        if (drawn) frame();
        tap(findText(caption)->getAbsolutePosition().getCenter());
        EXPECT_FALSE(findText(caption));
    }

    const std::wstring name = L"A name that is too long for a string to hold it without memory";
    PopUpMenu popUp{context};
    bool drawn = false;
};

TEST_F(LongRun, KeepsNothingOfClosedDialogs) {
    constexpr int first = 5000, others = 30000;  // some memory is taken once, in any of them
    work(first);
    const auto bytes = countAllocatedBytes();
    const auto handles = countFileHandles();
    work(others);
    EXPECT_EQ(countFileHandles(), handles);
    EXPECT_LT(countAllocatedBytes(), bytes + others) << "less than a byte for each dialog";
    // Prompts come at 1, 4, 7 and so on: (5000 + 1) / 3 = 1667 in the first round and 10000 in the
    // second.
    EXPECT_EQ(answers, (first + 1) / 3 + others / 3);
}
