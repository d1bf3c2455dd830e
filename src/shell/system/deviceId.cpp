#include "shell/system/deviceId.h"

#include <filesystem>
#include <fstream>
#include <map>

#include "foundation/files/sha2.h"

std::string computeDeviceId(const std::string& networkFolder) {
    std::map<std::string, std::string> addresses;  // by interface
    std::error_code error;
    for (std::filesystem::directory_iterator entry(networkFolder, error);
         !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
        const std::string name = entry->path().filename();
        std::string address;
        std::getline(std::ifstream(entry->path() / "address"), address);
        if (name != "lo" && !address.empty() && address != "00:00:00:00:00:00") addresses[name] = address;
    }
    if (addresses.empty()) return {};
    constexpr char salt[] = "Aurilon device id";  // another one would make every device a new one
    static_assert(sizeof(salt) == 17 + 1);
    return sha512(addresses.begin()->second + salt);
}
