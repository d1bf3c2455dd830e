#include <poll.h>

#include <algorithm>
#include <optional>

#include "foundation/clock.h"
#include "foundation/text/utf8.h"
#include "graphics/engine_keys.h"

#include <X11/Xatom.h>  // these last, for their macros
#include <X11/Xlib.h>

using namespace irr;

static std::wstring convertLatinToWString(const std::string& latin) {
    std::wstring text;
    for (const char letter : latin) text += static_cast<u8>(letter);
    return text;
}

/// Nothing when the other program hasn't the text in this form, or doesn't answer.
static std::optional<std::string> requestText(Display* display, Window window, Atom clipboard, Atom form) {
    constexpr double limitSecs = 0.3;  // the pilot waits
    XConvertSelection(display, clipboard, form, clipboard, window, CurrentTime);
    XFlush(display);
    XEvent event;
    for (const double start = getSecs(); !XCheckTypedEvent(display, SelectionNotify, &event);) {
        if (getSecs() - start > limitSecs) return {};
        pollfd connection{ConnectionNumber(display), POLLIN, 0};
        poll(&connection, 1, 10);
    }
    if (event.xselection.property == None) return {};

    constexpr long mostWords = 2500;  // of four bytes: each letter is typed by itself
    Atom received = None;
    int format = 0;
    unsigned long size = 0, rest = 0;
    unsigned char* bytes = nullptr;
    XGetWindowProperty(display, window, clipboard, 0, mostWords, True, form, &received, &format, &size, &rest,
                       &bytes);
    std::optional<std::string> text;
    if (received == form && format == 8 && rest == 0) text.emplace(reinterpret_cast<char*>(bytes), size);
    if (bytes) XFree(bytes);
    return text;
}

/// Irrlicht copies one byte of each letter.
static std::wstring findCopied(const std::wstring& text, const std::wstring& bytes) {
    const auto isSame = [](wchar_t letter, wchar_t byte) { return static_cast<u8>(letter) == byte; };
    const auto found = std::ranges::search(text, bytes, isSame);
    return found.empty() ? bytes : std::wstring(found.begin(), found.end());
}

std::wstring engine::readClipboard(IrrlichtDevice& device, const std::wstring& copiedFrom) {
    // On a connection of its own, since Irrlicht takes all events that come on its one.
    Display* const display = XOpenDisplay(nullptr);
    if (!display) return {};
    const Atom clipboard = XInternAtom(display, "CLIPBOARD", False);
    const auto owner = XGetSelectionOwner(display, clipboard);
    std::wstring text;
    if (owner == device.getVideoDriver()->getExposedVideoData().OpenGLLinux.X11Window) {
        text = findCopied(
            copiedFrom,
            convertLatinToWString(device.getGUIEnvironment()->getOSOperator()->getTextFromClipboard()));
    } else if (owner != None) {
        const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
        if (const auto utf8 =
                requestText(display, window, clipboard, XInternAtom(display, "UTF8_STRING", False)))
            text = convertUtf8ToWString(*utf8);
        else
            text = convertLatinToWString(requestText(display, window, clipboard, XA_STRING).value_or(""));
    }
    XCloseDisplay(display);
    return text;
}
