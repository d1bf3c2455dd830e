/*
 * Turns text into zlib data written as Base64, and back. Both directions give nothing on failure
 * and hold the text to longestPayloadText.
 */
#include "updates/payload.h"

#include <openssl/evp.h>
#include <zlib.h>

static unsigned char* asBytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
static const unsigned char* asBytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::optional<std::string> packPayload(std::string_view text) {
    if (text.size() > longestPayloadText) return {};
    uLongf packedSize = compressBound(text.size());
    std::string packed(packedSize, '\0');
    if (compress(asBytes(packed), &packedSize, asBytes(text), text.size()) != Z_OK) return {};

    // Three bytes become four characters, the last group padded: 10 packed bytes need 16
    // characters, and 17 with the final 0, which the resize cuts off.
    std::string payload((packedSize + 2) / 3 * 4 + 1, '\0');  // the encoder ends it with a byte 0
    payload.resize(EVP_EncodeBlock(asBytes(payload), asBytes(packed), static_cast<int>(packedSize)));
    return payload;
}

std::optional<std::string> unpackPayload(std::string_view payload) {
    if (payload.size() > 2 * longestPayloadText) return {};
    std::string packed((payload.size() + 3) / 4 * 3, '\0');
    const int packedSize =
        EVP_DecodeBlock(asBytes(packed), asBytes(payload), static_cast<int>(payload.size()));
    if (packedSize <= 0) return {};

    // The padding has become bytes behind the end of the stream, where zlib doesn't look.
    uLongf size = longestPayloadText;
    // The buffer has the greatest length allowed, so longer text makes uncompress fail. On success
    // size holds the real length.
    std::string text(size, '\0');
    if (uncompress(asBytes(text), &size, asBytes(packed), packedSize) != Z_OK) return {};
    return text.substr(0, size);
}
