/*
 * Asks the X server for a new size and runs the device until its driver reports that size, or 1000
 * rounds have passed.
 */
#include "support/resizeWindow.h"

#include "foundation/clock.h"

#include <X11/Xlib.h>  // last, for its macros

bool resizeWindow(irr::IrrlichtDevice& device, irr::core::dimension2du size) {
    const irr::video::IVideoDriver& driver = *device.getVideoDriver();
    const auto& window = device.getVideoDriver()->getExposedVideoData().OpenGLLinux;
    auto* x = static_cast<Display*>(window.X11Display);
    XResizeWindow(x, window.X11Window, size.Width, size.Height);
    XSync(x, 0);
    for (int tries = 0; driver.getScreenSize() != size && tries < 1000; ++tries) {
        // The driver learns of the new size from an X event, which the device takes in here.
        device.run();
        delay(1);
    }
    return driver.getScreenSize() == size;
}
