#include "graphics/engine_images.h"

#include <algorithm>
#include <mutex>
#include <new>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/Counted.h"
#include "foundation/files/ByteReader.h"

using namespace irr;

namespace {

std::string repeat(std::string_view text, int times) {
    std::string result;
    for (int i = 0; i < times; ++i) result += text;
    return result;
}

std::optional<core::dimension2du> readPngSize(std::string_view bytes) {
    ByteReader reader(bytes);
    if (reader.text(8) != "\x89PNG\r\n\x1A\n") return {};
    reader.bytes(8);  // of the first block, which is always the header
    const core::dimension2du size(reader.big<u32>(), reader.big<u32>());
    return reader.ok() ? std::optional(size) : std::nullopt;
}

/// Looks for the start of the frame as the decoder does.
std::optional<core::dimension2du> readJpegSize(std::string_view bytes) {
    ByteReader reader(bytes);
    while (reader.ok()) {
        while (reader.ok() && reader.big<u8>() != 0xFF) {
        }
        u8 marker = 0xFF;
        while (reader.ok() && marker == 0xFF) marker = reader.big<u8>();
        const bool hasNoLength = marker <= 0x01 || (marker >= 0xD0 && marker <= 0xD8);
        if (hasNoLength) continue;
        const auto length = reader.big<u16>();
        const bool isFrame =
            marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        if (isFrame) {
            reader.bytes(1);  // bits of a sample
            const auto height = reader.big<u16>(), width = reader.big<u16>();
            return reader.ok() ? std::optional(core::dimension2du(width, height)) : std::nullopt;
        }
        if (length < 2) return {};
        reader.bytes(length - 2U);
    }
    return {};
}

/// Irrlicht counts the bytes of a picture in 32 bits, and writes behind a buffer that came out too small.
bool isTooLarge(core::dimension2du size) {
    constexpr u64 mostPixels = 64 << 20;  // 256 MB
    return u64{size.Width} * size.Height > mostPixels;
}

/// What it refuses becomes a transparent point: after null, Irrlicht would give the file to its own loader.
class SafeLoader : public video::IImageLoader {
public:
    SafeLoader(IrrlichtDevice& device, video::IImageLoader& loader) : loader_(loader), device_(device) {}

    bool isALoadableFileExtension(const io::path& name) const override {
        return loader_.isALoadableFileExtension(name);
    }
    bool isALoadableFileFormat(io::IReadFile* file) const override {
        return loader_.isALoadableFileFormat(file);
    }
    video::IImage* loadImage(io::IReadFile* file) const override {
        try {
            return loadPicture(*file);
        } catch (const std::bad_alloc&) {
            return makePoint();
        }
    }

protected:
    virtual video::IImage* loadPicture(io::IReadFile& file) const = 0;

    video::IImage* makePoint() const {
        video::IImage* const point = device_.getVideoDriver()->createImage(video::ECF_A8R8G8B8, {1, 1});
        point->fill(0);
        return point;
    }

    video::IImageLoader& loader_;
    IrrlichtDevice& device_;
};

class SafePngLoader final : public SafeLoader {
    using SafeLoader::SafeLoader;

    video::IImage* loadPicture(io::IReadFile& file) const override {
        char head[24];
        const s32 count = file.read(head, sizeof head);
        const auto size = readPngSize({head, static_cast<std::size_t>(std::max(count, 0))});
        if (size && isTooLarge(*size)) return makePoint();
        file.seek(0);
        return loader_.loadImage(&file);
    }
};

/// Irrlicht's JPEG loader keeps the file's name in a static string, so only one thread may be in it. It also
/// reads on behind the end of a file that was cut off.
class SafeJpegLoader final : public SafeLoader {
    using SafeLoader::SafeLoader;

    video::IImage* loadPicture(io::IReadFile& file) const override {
        constexpr long largestFile = 256 << 20;  // a folder claims to have far more
        if (file.getSize() <= 0 || file.getSize() > largestFile) return makePoint();
        std::string bytes(static_cast<std::size_t>(file.getSize()), '\0');
        const s32 count = file.read(bytes.data(), static_cast<u32>(bytes.size()));
        bytes.resize(static_cast<std::size_t>(std::max(count, 0)));
        const auto size = readJpegSize(bytes);
        if (!size || isTooLarge(*size)) return makePoint();
        bytes += ends_;
        const Counted<io::IReadFile> complete(device_.getFileSystem()->createMemoryReadFile(
            bytes.data(), static_cast<s32>(bytes.size()), file.getFileName()));

        const std::lock_guard lock(mutex_);
        video::IImage* const picture = loader_.loadImage(complete.get());
        return picture ? picture : makePoint();
    }

    /// So many end marks that the decoder finds one, though it may first skip the longest segment there is.
    const std::string ends_ = repeat("\xFF\xD9", 0xFFFF);
    mutable std::mutex mutex_;
};

/// Irrlicht's other loaders believe what a header says, and write behind their buffers. No picture needs
/// them.
class RefusingLoader final : public SafeLoader {
    using SafeLoader::SafeLoader;

    video::IImage* loadPicture(io::IReadFile&) const override { return makePoint(); }
};

Counted<SafeLoader> makeGuard(IrrlichtDevice& device, video::IImageLoader& loader) {
    if (loader.isALoadableFileExtension("x.png"))
        return Counted<SafeLoader>(new SafePngLoader(device, loader));
    if (loader.isALoadableFileExtension("x.jpg"))
        return Counted<SafeLoader>(new SafeJpegLoader(device, loader));
    return Counted<SafeLoader>(new RefusingLoader(device, loader));
}

}  // namespace

void engine::guardImageLoaders(IrrlichtDevice& device) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    const u32 count = driver.getImageLoaderCount();
    for (u32 i = 0; i < count; ++i)  // the guards are asked first
        driver.addExternalImageLoader(makeGuard(device, *driver.getImageLoader(i)).get());
}
