#pragma once

#include "shell/Context.h"
#include "updates/Account.h"

/// Keeps charts and terrain up to date. It can't fetch anything yet, so its queue is always empty.
class UpdateManager {
public:
    explicit UpdateManager(Context& context) : context_(context), account_(context) {}

    Account& getAccount() { return account_; }

    /// The row above which other things may be drawn: that of the progress line while something is fetched,
    /// else the end of the screen.
    int getDownloadIndicationY() const { return context_.getScreenHeight(); }

private:
    Context& context_;
    Account account_;
};
