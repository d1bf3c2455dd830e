/*
 * Takes web addresses apart and encodes query values with libcurl, whose handles and strings are
 * given back on each way out.
 */
#include "net/web/url.h"

#include <curl/curl.h>

#include <algorithm>
#include <memory>

std::string getHost(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), curl_url_cleanup);
    char* part = nullptr;
    // Guessing the scheme lets an address without one, such as example.com/x, still yield its
    // host.
    if (!parsed || curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), CURLU_GUESS_SCHEME) != CURLUE_OK ||
        curl_url_get(parsed.get(), CURLUPART_HOST, &part, 0) != CURLUE_OK)
        return {};
    std::string host = part;
    curl_free(part);
    std::ranges::transform(host, host.begin(),
                           [](char ch) { return ch >= 'A' && ch <= 'Z' ? char(ch + 32) : ch; });
    return host;
}

std::string percentEncode(std::string_view text) {
    if (text.empty()) return {};  // curl takes the length 0 for "find the end yourself"
    const std::unique_ptr<char, decltype(&curl_free)> encoded(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    // A failed encoding gives an empty string, since a std::string can't be made from null.
    return encoded ? encoded.get() : "";
}
