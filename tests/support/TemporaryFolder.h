/*
 * Gives a test a directory of its own and helpers that read and write whole files as byte strings.
 * A directory or a write that fails is reported to Google Test, and the code goes on.
 */
#pragma once

#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

/// An empty folder on the disk that goes away with all its files.
class TemporaryFolder {
public:
    TemporaryFolder() : path_(testing::TempDir() + "aurilon-XXXXXX") {
        // mkdtemp replaces the six X in place, so path_ holds the final name from here on.
        if (!mkdtemp(path_.data())) ADD_FAILURE() << "No folder " << path_;
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() {
        std::error_code ignored;
        // This overload reports errors through its argument instead of throwing, which would end
        // the program in a destructor.
        std::filesystem::remove_all(path_, ignored);
    }

    const std::string& path() const { return path_; }
    std::string path(std::string_view name) const { return path_ + "/" + std::string(name); }

private:
    std::string path_;
};

inline std::string readBytes(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

inline void writeBytes(const std::string& path, std::string_view bytes) {
    std::ofstream file(path, std::ios::binary);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    EXPECT_TRUE(file.flush()) << path;
}
