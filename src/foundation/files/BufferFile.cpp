#include "foundation/files/BufferFile.h"

#include <zlib.h>

#include <array>
#include <limits>

#include "foundation/files/ByteReader.h"
#include "foundation/files/ByteWriter.h"

/// Small enough for the stack of any thread.
static constexpr std::size_t chunkSize = 32768;

int compressBufferToFile(std::ostream& out, std::span<const std::uint8_t> data) {
    if (data.size() > std::numeric_limits<std::int32_t>::max()) return Z_STREAM_ERROR;
    ByteWriter header;
    header.little<std::int32_t>(static_cast<std::int32_t>(data.size()));
    out << header.getBytes();

    z_stream zlib{};
    if (const int error = deflateInit(&zlib, Z_BEST_COMPRESSION); error != Z_OK) return error;
    zlib.next_in = const_cast<Bytef*>(data.data());  // zlib only reads it
    zlib.avail_in = static_cast<uInt>(data.size());
    std::array<char, chunkSize> chunk;
    int result = Z_OK;
    while (result == Z_OK) {
        zlib.next_out = reinterpret_cast<Bytef*>(chunk.data());
        zlib.avail_out = chunkSize;
        result = deflate(&zlib, Z_FINISH);
        out.write(chunk.data(), static_cast<std::streamsize>(chunkSize - zlib.avail_out));
    }
    deflateEnd(&zlib);
    return result == Z_STREAM_END ? 0 : result;
}

/// The announced length; 0 when it isn't usable.
static std::size_t readSize(std::istream& in, int& size) {
    char header[4];
    in.read(header, sizeof header);
    size = ByteReader(std::string_view(header, static_cast<std::size_t>(in.gcount()))).little<std::int32_t>();
    return size > 0 ? static_cast<std::size_t>(size) : 0;
}

/// Unpacks no more than fits into the buffer. Answers how many bytes came out, nothing for damaged data.
static std::optional<std::size_t> inflateInto(std::span<std::uint8_t> buffer, std::istream& in) {
    z_stream zlib{};
    if (inflateInit(&zlib) != Z_OK) return std::nullopt;
    zlib.next_out = buffer.data();
    zlib.avail_out = static_cast<uInt>(buffer.size());
    std::array<char, chunkSize> chunk;
    int result = Z_OK;
    // A full buffer doesn't end this: the checksum behind the last byte still has to be compared.
    while (result == Z_OK) {
        if (zlib.avail_in == 0) {
            in.read(chunk.data(), chunkSize);
            if (in.gcount() == 0) break;
            zlib.next_in = reinterpret_cast<Bytef*>(chunk.data());
            zlib.avail_in = static_cast<uInt>(in.gcount());
        }
        result = inflate(&zlib, Z_NO_FLUSH);
    }
    inflateEnd(&zlib);
    const bool surplus = result == Z_BUF_ERROR;  // more data than announced is left alone
    if (result != Z_OK && result != Z_STREAM_END && !surplus) return std::nullopt;
    return buffer.size() - zlib.avail_out;
}

std::optional<std::size_t> compressedFileToBuffer(std::istream& in, int& size,
                                                  std::span<std::uint8_t> buffer) {
    const std::size_t announced = readSize(in, size);
    if (announced == 0 || announced > buffer.size()) return std::nullopt;
    return inflateInto(buffer.first(announced), in);
}

std::optional<std::vector<std::uint8_t>> compressedFileToBuffer(std::istream& in, int& size,
                                                                std::size_t limit) {
    const std::size_t announced = readSize(in, size);
    if (announced == 0 || announced > limit) return std::nullopt;
    std::vector<std::uint8_t> buffer(announced);
    const std::optional<std::size_t> produced = inflateInto(buffer, in);
    if (!produced) return std::nullopt;
    buffer.resize(*produced);
    return buffer;
}
