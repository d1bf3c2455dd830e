#pragma once

#include <functional>
#include <string>

#include "foundation/Counted.h"

class CMBox;

/// Asks the user before something is done, and doesn't wait: all else goes on, and what was asked about is
/// done once he has said yes. It is a member of whoever asks, so that it goes with him, unanswered. It also
/// goes when the screen gets another size.
class Question {
public:
    struct Texts {
        std::wstring question;
        std::wstring yes = L"Yes", no = L"No";
    };

    Question();
    ~Question();
    Question(const Question&) = delete;
    Question& operator=(const Question&) = delete;

    /// Takes the place of an earlier question. `onYes` may wait for the user, ask again, and delete the
    /// owner. The box is returned for those who make it a child of their own.
    CMBox* ask(irr::IrrlichtDevice& device, const Texts& texts, std::function<void()> onYes);
    void withdraw();
    bool isOpen() const;

    /// Does what the answer to a question asks for; false for any other event. The panel manager does this
    /// for everybody. Only an element that has the box for a child gets the answer earlier, and takes it
    /// there.
    static bool takeAnswer(const irr::SEvent& event);

private:
    class Box;
    Counted<Box> box_;  // of the last question, which may be answered
};
