#include "foundation/files/sha2.h"

#include <openssl/evp.h>

#include <fstream>
#include <memory>
#include <span>

static std::string toHexDigits(std::span<const unsigned char> digest) {
    std::string text;
    for (const unsigned char byte : digest) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 0xF];
    }
    return text;
}

static std::string hexDigest(std::string_view data, const EVP_MD* algorithm) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(data.data(), data.size(), digest, &size, algorithm, nullptr)) return {};
    return toHexDigits({digest, size});
}

std::string sha224(std::string_view data) { return hexDigest(data, EVP_sha224()); }
std::string sha256(std::string_view data) { return hexDigest(data, EVP_sha256()); }
std::string sha384(std::string_view data) { return hexDigest(data, EVP_sha384()); }
std::string sha512(std::string_view data) { return hexDigest(data, EVP_sha512()); }

std::string sha512OfFile(const std::string& path, const std::atomic<bool>& abort) {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> sum(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (!sum || !EVP_DigestInit(sum.get(), EVP_sha512())) return {};
    std::ifstream file(path, std::ios::binary);
    char piece[1 << 16];
    while (!abort && file.read(piece, sizeof piece).gcount() > 0)
        if (!EVP_DigestUpdate(sum.get(), piece, static_cast<std::size_t>(file.gcount()))) return {};
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    return file.eof() && EVP_DigestFinal(sum.get(), digest, &size) ? toHexDigits({digest, size}) : "";
}
