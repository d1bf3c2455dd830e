/*
 * Starts a program directly from a list of words and leaves the wait for its end to a detached
 * thread.
 */
#include "foundation/threads/processes.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "foundation/threads/threads.h"

int startProgram(const std::string& program, const std::vector<std::string>& arguments) {
    // By convention the first word is the program itself; a null pointer ends the list. The
    // pointers lead into the caller's strings, which outlive the spawn call.
    std::vector<char*> words{const_cast<char*>(program.c_str())};
    for (const std::string& argument : arguments) words.push_back(const_cast<char*>(argument.c_str()));
    words.push_back(nullptr);

    pid_t process = 0;
    const int error = posix_spawnp(&process, program.c_str(), nullptr, nullptr, words.data(), environ);
    if (error != 0) return error;
    // Somebody has to ask how it ended, or it stays in the process table.
    const auto askForEnd = [process] { waitpid(process, nullptr, 0); };
    pthread_t thread;
    createThread(thread, askForEnd, false);
    return 0;
}
