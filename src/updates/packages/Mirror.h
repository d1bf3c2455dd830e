#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Where packages come from: a server, or a folder when its address begins with "/". Reading waits, so it is
/// for worker threads; it ends within a second after `abort` was set.
class Mirror {
public:
    /// Those of a setting, which separates them by blanks, without servers that aren't set.
    static std::vector<Mirror> parseList(const std::string& addresses);

    explicit Mirror(const std::string& address);
    const std::string& getAddress() const { return address_; }

    std::optional<std::string> readList(const std::string& name, const std::atomic<bool>& abort) const;

    enum class Outcome { Complete, CannotResume, Failed };
    /// Hands the file over in pieces, from a byte on, as long as `take` answers true.
    Outcome read(const std::string& name, std::uint64_t from,
                 const std::function<bool(std::string_view)>& take, const std::atomic<bool>& abort) const;

private:
    std::string address_;  // ends with '/'
};
