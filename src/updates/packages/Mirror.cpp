#include "updates/packages/Mirror.h"

#include <fstream>

#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "net/web/http.h"
#include "net/web/serverSettings.h"

static constexpr int mirrorRedirects = 3;

std::vector<Mirror> Mirror::parseList(const std::string& addresses) {
    std::vector<Mirror> mirrors;
    for (const std::string& address : parseSeparatedString(addresses, ' '))
        if (address.starts_with('/') || isServerSet(address)) mirrors.emplace_back(address);
    return mirrors;
}

Mirror::Mirror(const std::string& address) : address_(appendMissingPathDelimeter(address)) {}

std::optional<std::string> Mirror::readList(const std::string& name, const std::atomic<bool>& abort) const {
    constexpr std::size_t longestList = 32 << 20;
    if (address_.starts_with('/')) return readFile(address_ + name, longestList);
    HTTPReply reply = transferHTTP({.url = address_ + name,
                                    .json = {},
                                    .compressedReply = true,
                                    .maxRedirects = mirrorRedirects,
                                    .maxBytes = longestList},
                                   abort);
    if (reply.outcome != HTTPReply::Outcome::Complete || reply.status != 200) return std::nullopt;
    return std::move(reply.body);
}

Mirror::Outcome Mirror::read(const std::string& name, std::uint64_t from,
                             const std::function<bool(std::string_view)>& take,
                             const std::atomic<bool>& abort) const {
    if (address_.starts_with('/')) {
        std::ifstream file(address_ + name, std::ios::binary);
        file.seekg(static_cast<std::streamoff>(from));
        char piece[1 << 16];
        while (!abort && file.read(piece, sizeof piece).gcount() > 0)
            if (!take({piece, static_cast<std::size_t>(file.gcount())})) return Outcome::Failed;
        return file.eof() ? Outcome::Complete : Outcome::Failed;
    }
    const HTTPReply reply = transferHTTP({.url = address_ + name,
                                          .json = {},
                                          .maxRedirects = mirrorRedirects,
                                          .stream = take,
                                          .resumeFrom = from},
                                         abort);
    if (from > 0 && reply.status == 200) return Outcome::CannotResume;
    return reply.outcome == HTTPReply::Outcome::Complete && reply.status / 100 == 2 ? Outcome::Complete
                                                                                    : Outcome::Failed;
}
