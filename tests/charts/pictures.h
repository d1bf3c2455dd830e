/*
 * Writes plain pictures for tests through the Irrlicht driver, creating the folders first.
 */
#pragma once

#include "foundation/Counted.h"
#include "support/TemporaryFolder.h"

/// A picture of one colour, with the folders that it needs.
inline void writePicture(irr::video::IVideoDriver& driver, const std::string& path, irr::video::SColor color,
                         irr::core::dimension2du size) {
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    const Counted<irr::video::IImage> image(driver.createImage(irr::video::ECF_A8R8G8B8, size));
    image->fill(color);
    // A failed assertion leaves only this function, so the calling test goes on unless it checks
    // for fatal failures.
    ASSERT_TRUE(driver.writeImageToFile(image.get(), path.c_str()));
}

/// A square one.
inline void writePicture(irr::video::IVideoDriver& driver, const std::string& path, irr::video::SColor color,
                         irr::u32 size = 4) {
    writePicture(driver, path, color, irr::core::dimension2du(size, size));
}
