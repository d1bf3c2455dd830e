#include "shell/screenshots.h"

#include <filesystem>

#include "foundation/Counted.h"
#include "graphics/engine.h"

namespace fs = std::filesystem;

/// Counts on from the number of files. An earlier picture that was deleted leaves that name taken.
static fs::path nextFreeName(const fs::path& folder) {
    std::error_code ignored;
    auto number = 1 + std::distance(fs::directory_iterator(folder, ignored), fs::directory_iterator());
    const auto path = [&] { return folder / (std::to_string(number) + ".png"); };
    while (fs::exists(path(), ignored)) ++number;
    return path();
}

void saveScreenshot(const std::string& folder, irr::video::IVideoDriver& driver) {
    const Counted<irr::video::IImage> image(engine::captureWindow(driver));
    if (!image) return;
    std::error_code ignored;
    const fs::path path = nextFreeName(fs::is_directory(folder, ignored) ? folder : ".");
    driver.writeImageToFile(image.get(), path.c_str());
}
