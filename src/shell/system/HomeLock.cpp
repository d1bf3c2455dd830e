#include "shell/system/HomeLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

HomeLock::HomeLock(const std::string& home) : home_(open(home.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {}

HomeLock::~HomeLock() {
    if (home_ >= 0) close(home_);
}

bool HomeLock::take() const { return flock(home_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK; }
