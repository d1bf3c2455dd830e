#pragma once

#include <atomic>
#include <string>
#include <string_view>

// SHA-2 digests as lower-case hexadecimal digits. Empty when the library refuses, as without memory.

std::string sha224(std::string_view data);
std::string sha256(std::string_view data);
std::string sha384(std::string_view data);
std::string sha512(std::string_view data);

/// Of a file of any size. Empty also when it can't be read, or once `abort` is set.
std::string sha512OfFile(const std::string& path, const std::atomic<bool>& abort);
