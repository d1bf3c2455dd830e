#include "foundation/files/sha2.h"

#include <openssl/evp.h>

static std::string hexDigest(std::string_view data, const EVP_MD* algorithm) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(data.data(), data.size(), digest, &size, algorithm, nullptr)) return {};
    std::string text;
    for (unsigned i = 0; i < size; ++i) {
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 0xF];
    }
    return text;
}

std::string sha224(std::string_view data) { return hexDigest(data, EVP_sha224()); }
std::string sha256(std::string_view data) { return hexDigest(data, EVP_sha256()); }
std::string sha384(std::string_view data) { return hexDigest(data, EVP_sha384()); }
std::string sha512(std::string_view data) { return hexDigest(data, EVP_sha512()); }
