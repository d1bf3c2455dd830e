#include "foundation/files/Logger.h"

#include <cstdio>
#include <locale>
#include <mutex>
#include <sstream>

// Outlives every logger, so that a late thread can find out that there is none any more.
// Guards the pointer, the files and the order on the console.
static std::mutex mutex;
Logger* logger = nullptr;

static std::ofstream openLog(const std::string& path) {
    std::ofstream file(path, std::ios::binary | std::ios::trunc);
    file.imbue(std::locale::classic());
    return file;
}

Logger::Logger(std::string directory) {
    if (!directory.ends_with('/') && !directory.ends_with('\\')) directory += '/';
    {
        const std::lock_guard lock(mutex);
        files_.push_back(openLog(directory + "log.txt"));
        logger = this;
    }
    log(directory);
}

Logger::~Logger() {
    const std::lock_guard lock(mutex);
    if (logger == this) logger = nullptr;
}

int Logger::createAdditionalLogFile(const std::string& path) {
    const std::lock_guard lock(mutex);
    files_.push_back(openLog(path));
    files_.back() << std::fixed;
    return static_cast<int>(files_.size()) - 1;
}

void Logger::logStringConsole(std::string_view text) {
    if (text.empty()) return;
    std::string line(text);
    if (!line.ends_with('\n')) line += '\n';
    std::fwrite(line.data(), 1, line.size(), stdout);
    std::fflush(stdout);
}

void Logger::write(const Printer& print, int flags, int index) {
    const std::lock_guard lock(mutex);
    writeLocked(print, flags, index);
}

void Logger::writeToCurrent(const Printer& print, int flags, int index) {
    const std::lock_guard lock(mutex);
    if (logger) logger->writeLocked(print, flags, index);
}

void Logger::writeLocked(const Printer& print, int flags, int index) {
    if ((flags & 1) && index >= 0 && static_cast<std::size_t>(index) < files_.size()) {
        std::ofstream& file = files_[static_cast<std::size_t>(index)];
        file.clear();  // a disk that was full may have room again
        print(file);
        file.flush();
    }
    if (flags & 2) {
        std::ostringstream text;
        text.imbue(std::locale::classic());
        print(text);
        logStringConsole(text.str());
    }
}
