/*
 * Gives tests a page element in a window, along with a picture to show on it and a way to read
 * back the visible texts. Pictures go into the same folder that the page gets in its options, so a
 * page can name them without a path.
 */
#pragma once

#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "gui/markup/AMLGUIElement.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "support/AppWindow.h"
#include "support/TemporaryFolder.h"

/// A window with a page of 800 × 400 pixels, and a folder for files of pages.
class PageWindow : public AppWindow {
protected:
    // Runs after the members are initialised, so the page already exists when the picture is
    // written.
    PageWindow() { paint("red.png", {20, 10}); }

    void paint(const char* name, irr::core::dimension2du size) {
        const Counted<irr::video::IImage> picture(window.driver.createImage(irr::video::ECF_A8R8G8B8, size));
        picture->fill(0xFFFF0000);
        window.driver.writeImageToFile(picture.get(), folder.path(name).c_str());
    }

    AMLGUIElement* makePage(const AMLOptions& options) {
        return new AMLGUIElement(*this, {.rectangle = {0, 0, 801, 401}}, options);
    }

    /// All texts that can be seen, without the breaks of their lines.
    static std::vector<std::string> textsIn(const irr::gui::IGUIElement* element) {
        // A hidden element hides its whole subtree, so its children aren't visited.
        if (!element->isVisible()) return {};
        std::vector<std::string> texts;
        if (dynamic_cast<const BeautifulGUIText*>(element))
            texts.push_back(replaceString(convertWStringToUtf8String(element->getText()), "\n", " "));
        for (const irr::gui::IGUIElement* child : element->getChildren())
            for (const std::string& text : textsIn(child)) texts.push_back(text);
        return texts;
    }

    // Must stay declared before the page, whose initialiser already asks for the path.
    const TemporaryFolder folder;
    AMLGUIElement* page = makePage({.folder = folder.path()});
};
