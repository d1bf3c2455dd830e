#include "foundation/files/assets.h"

#include "foundation/Counted.h"
#include "foundation/text/IniFile.h"

std::optional<std::string> loadFileWithAssetSupport(irr::io::IFileSystem& fileSystem,
                                                    const std::string& path) {
    constexpr long maxSize = 64 << 20;
    const Counted<irr::io::IReadFile> file(fileSystem.createAndOpenFile(path.c_str()));
    if (!file) return std::nullopt;
    const long size = file->getSize();
    if (size < 0 || size > maxSize) return std::nullopt;  // a folder opens as well and claims to be immense
    std::string bytes(static_cast<std::size_t>(size), '\0');
    const irr::s32 count = file->read(bytes.data(), static_cast<irr::u32>(size));
    if (count < 0) return std::nullopt;
    bytes.resize(static_cast<std::size_t>(count));
    return bytes;
}

std::function<std::optional<std::string>()> createLoadFileFunction(irr::io::IFileSystem& fileSystem,
                                                                   const std::string& path) {
    return [&fileSystem, path] { return loadFileWithAssetSupport(fileSystem, path); };
}

void readIniWithAssetSupport(irr::io::IFileSystem& fileSystem, const std::string& path, IniFile& ini) {
    if (const auto text = loadFileWithAssetSupport(fileSystem, path)) ini.setFromString(*text);
}
