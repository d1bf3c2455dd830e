#pragma once

#include <string>

#include "foundation/irrlicht.h"

class Drawer2D;
class FlexibleFont;
class IMultiEventReceiver;

/// What the toolkit and its dialogs know of the application.
class ICommonAppContext {
public:
    virtual ~ICommonAppContext() = default;

    virtual IMultiEventReceiver* getEventReceiver() = 0;
    virtual Drawer2D* getDrawer() = 0;
    virtual irr::IrrlichtDevice* getIrrlichtDevice() = 0;

    /// The font of the configuration; null while none is loaded.
    virtual FlexibleFont* getFlexibleFont() = 0;

    /// Size in pixels of a button that a thumb hits, on the screen as it is now.
    virtual int getRecommendedButtonWidth() const = 0;
    virtual int getRecommendedButtonHeight() const = 0;

    /// The absolute form of a path such as "media/tick.png" or "Logs/".
    virtual std::string getPath(const std::string& path) const = 0;

    /// Shows or hides the platform's own keyboard, where there is one.
    virtual void setSoftInputVisibility(bool visible) = 0;

    /// Opens a web page in the desktop's browser.
    virtual void gotoURL(const std::string& url) = 0;
};
