#pragma once

#include <string>

/// Lets only one program work in a home. The system takes the lock back when the process ends, however it
/// does, and programs that this one has started don't hold it.
class HomeLock {
public:
    explicit HomeLock(const std::string& home);
    ~HomeLock();
    HomeLock(const HomeLock&) = delete;
    HomeLock& operator=(const HomeLock&) = delete;

    /// False while another program has it. Where the disk knows no locks, everybody gets it.
    [[nodiscard]] bool take() const;

private:
    const int home_;  // the folder itself, so that it works on a locked disk and by every path
};
