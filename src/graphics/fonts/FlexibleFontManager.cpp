/*
 * Maps file paths to fonts that callers use through plain pointers. getFont() answers from fonts_
 * or lets the first matching loader read the file, so loaders have to be added before their fonts
 * are requested. A failure is not remembered: the next request tries again.
 */
#include "graphics/fonts/FlexibleFontManager.h"

#include <algorithm>

#include "graphics/engine.h"

using namespace irr;

// callback_ is initialised first, in the class's order too, because making the material type
// dereferences it.
FlexibleFontManager::FlexibleFontManager(IrrlichtDevice& device)
    : device_(device),
      callback_(new SDFFCallback),
      sdffMaterialType_(engine::addShader(*device.getVideoDriver(), OGLFontVS, OGLFontFS, *callback_,
                                          video::EMT_TRANSPARENT_ALPHA_CHANNEL)) {}

void FlexibleFontManager::addFontLoader(std::unique_ptr<IFontLoader> loader) {
    loaders_.push_back(std::move(loader));
}

FlexibleFont* FlexibleFontManager::getFont(const io::path& fileName) {
    if (const auto known = fonts_.find(fileName); known != fonts_.end()) return known->second.get();

    const auto loader = std::ranges::find_if(
        loaders_, [&](const auto& candidate) { return candidate->isALoadableFileExtension(fileName); });
    if (loader == loaders_.end()) return nullptr;
    const Counted<io::IReadFile> file(device_.getFileSystem()->createAndOpenFile(fileName));
    if (!file) return nullptr;
    Counted<FlexibleFont> font = (*loader)->loadFont(*file);
    if (!font) return nullptr;
    return fonts_.emplace(fileName, std::move(font)).first->second.get();
}

void FlexibleFontManager::removeFont(const FlexibleFont* font) {
    const auto place =
        std::ranges::find_if(fonts_, [&](const auto& entry) { return entry.second.get() == font; });
    if (place == fonts_.end()) return;
    // Kept because callers may still hold the pointer; moved out before erase() destroys the
    // entry.
    removedFonts_.push_back(std::move(place->second));
    fonts_.erase(place);
}
