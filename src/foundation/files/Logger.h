#pragma once

#include <fstream>
#include <functional>
#include <ostream>
#include <string>
#include <string_view>
#include <vector>

class Logger;

/// Null while there is none. For threads that end before the logger does; all others use writeLog().
extern Logger* logger;

/// Logs as Logger::log() does, from any thread at any time. Without a logger it does nothing.
template <class Message>
void writeLog(Message message, int flags = 3, int index = 0);

/// The process log: "log.txt" with a copy on the console. No levels, no time stamps, no line ends added.
/// There is one. It appears as `logger` when it is made and leaves there when it is destroyed.
class Logger {
public:
    /// Starts "log.txt" in `directory` anew. When that fails, only the console gets the messages.
    explicit Logger(std::string directory);
    ~Logger();
    Logger(const Logger&) = delete;
    Logger& operator=(const Logger&) = delete;

    /// Writes a text or a number. Flags: 1 to log file `index`, 2 to the console, 3 to both.
    template <class Message>
    void log(Message message, int flags = 3, int index = 0) {
        write([&](std::ostream& out) { out << message; }, flags, index);
    }

    /// Opens a further log file, with numbers in fixed-point notation. Returns its index for log().
    int createAdditionalLogFile(const std::string& path);

    /// Shows a text on a line of its own, also without a logger. An empty text shows nothing.
    static void logStringConsole(std::string_view text);

private:
    using Printer = std::function<void(std::ostream&)>;
    template <class Message>
    friend void writeLog(Message message, int flags, int index);

    void write(const Printer& print, int flags, int index);
    static void writeToCurrent(const Printer& print, int flags, int index);
    void writeLocked(const Printer& print, int flags, int index);

    std::vector<std::ofstream> files_;
};

template <class Message>
void writeLog(Message message, int flags, int index) {
    Logger::writeToCurrent([&](std::ostream& out) { out << message; }, flags, index);
}
