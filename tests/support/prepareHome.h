#pragma once

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <string>

/// Prepares a folder to fly in, as ./run does. Returns the exit status of tools/prepareHome, or -1.
/// The sample land takes some seconds to make.
[[nodiscard]] inline int prepareHome(const std::string& folder, bool withLand = false) {
    const char* const words[] = {AURILON_HOME "/../prepareHome", AURILON_HOME, folder.c_str(),
                                 withLand ? AURILON_SOURCE "/tools/sampleLand" : nullptr, nullptr};
    pid_t process = 0;
    int status = 0;
    if (posix_spawn(&process, words[0], nullptr, nullptr, const_cast<char**>(words), environ) != 0) return -1;
    waitpid(process, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}
