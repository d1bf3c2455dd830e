#pragma once

#include <string>

#include "net/web/RatingSchedule.h"

class Context;

/// Decides when to ask the pilot for a rating, and sends feedback to the developers. The menu shows the
/// question and calls the operation for the answer.
class RateMeManager {
public:
    /// Counts this launch.
    explicit RateMeManager(Context& context);

    /// Whether it is time to ask. The first speed that is measured decides that for the whole run: a pilot
    /// in flight, or one who has just landed, has other things to do. Needs a page for ratings. The prompt
    /// counts as shown then, whatever becomes of it.
    bool shallAsk();

    void rate();
    void end();

    /// Lets the user write a text and sends it. Waits for both, so don't call it while anything is drawn.
    void askFeedback();

    /// In the user's language.
    static std::wstring getPhrase(const wchar_t* name);

private:
    Context& context_;
    RatingSchedule schedule_;
    bool asked_ = false;
    std::wstring unsent_;  // what the server didn't get, for the next attempt
};
