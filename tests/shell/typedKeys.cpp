// Keyboards of several countries, played through the X server.
#include <filesystem>

#include "shell/EventReceiver.h"
#include "support/TestAppContext.h"

#include <X11/XF86keysym.h>  // these last, for their macros
#include <X11/Xlib.h>
#include <X11/keysym.h>

using namespace irr;

namespace {

// Keys of the server, by their place on American keyboards
constexpr unsigned keyA = 38, keyL = 46, keyBesideL = 47, pad1 = 87, pad0 = 90, padPoint = 91;
// X gives Num Lock no fixed modifier bit. The tests take the second one, where servers usually
// have it.
constexpr unsigned numLock = Mod2Mask;

class TypedKeys : public testing::Test {
protected:
    TypedKeys() {
        context.window.device.setEventReceiver(&receiver);
        context.window.gui.setFocus(&box);
    }

    // Gives the key a single symbol. The change is made in the server, so it reaches the program
    // as an event: XSync waits until the server has answered, and run() lets the device read the
    // news before a key is typed.
    void map(unsigned keycode, KeySym symbol) {
        XChangeKeyboardMapping(display, static_cast<int>(keycode), 1, &symbol, 1);
        XSync(display, False);
        context.window.device.run();
    }

    // The state holds the modifiers as they were before the event, as X defines it. With
    // NoEventMask the event goes to the client that created the window, whatever that has
    // selected.
    void send(int type, unsigned keycode, unsigned state) {
        XEvent event{};
        event.xkey.type = type;
        event.xkey.display = display;
        event.xkey.window = window.X11Window;
        event.xkey.keycode = keycode;
        event.xkey.state = state;
        XSendEvent(display, window.X11Window, False, NoEventMask, &event);
        XSync(display, False);
        context.window.device.run();
    }

    void type(unsigned keycode, unsigned state = 0) {
        send(KeyPress, keycode, state);
        send(KeyRelease, keycode, state);
    }

    TestAppContext context;
    EventReceiver receiver{context, 200};
    gui::IGUIEditBox& box = *context.window.gui.addEditBox(L"", {0, 0, 400, 40});
    // Irrlicht leaves this struct unnamed, hence the decltype. It has to stand before display,
    // which is initialised from it.
    const decltype(video::SExposedVideoData::OpenGLLinux) window =
        context.window.driver.getExposedVideoData().OpenGLLinux;
    Display* const display = static_cast<Display*>(window.X11Display);
};

}  // namespace

TEST_F(TypedKeys, TypeWhatIsPrintedOnThem) {
    const struct {
        KeySym first, second;  // pressed one after the other
        const wchar_t* text;
    } cases[] = {
        {XK_Cyrillic_de, XK_Ukrainian_ghe_with_upturn, L"дґ"},
        {XK_Greek_lambda, XK_Greek_sigma, L"λσ"},
        {XK_lstroke, XK_zacute, L"łź"},
        {XK_udiaeresis, XK_EuroSign, L"ü€"},
        {XK_dead_acute, XK_Greek_eta, L"ή"},
        {XK_dead_circumflex, XK_o, L"ô"},
        {XK_dead_tilde, XK_x, L"x"},
        {XF86XK_AudioMute, XK_a, L"a"},
    };
    // A dead key writes nothing until the next one comes: acute and eta give one ή, while tilde
    // and x have no common letter and leave the plain x.
    for (const auto& [one, other, text] : cases) {
        map(keyL, one);
        map(keyBesideL, other);
        box.setText(L"");
        type(keyL);
        type(keyBesideL);
        EXPECT_STREQ(box.getText(), text);
    }
}

TEST_F(TypedKeys, TakeTheNumberPadForDigitsOrForTheCursor) {
    const std::filesystem::path screenshots = context.home.path("Screenshots");
    // is_empty() throws for a folder that doesn't exist.
    std::filesystem::create_directory(screenshots);
    for (const unsigned key : {pad1, pad0, padPoint}) type(key, numLock);
    EXPECT_STREQ(box.getText(), L"10.");

    // Shift reverses Num Lock on the pad, so by its own state this release would be that of
    // Insert. It has to count as the key that was pressed.
    send(KeyPress, pad0, numLock);
    send(KeyRelease, pad0, numLock | ShiftMask);
    EXPECT_STREQ(box.getText(), L"10.0");
    EXPECT_TRUE(std::filesystem::is_empty(screenshots)) << "of the key that it is without Num Lock";

    send(KeyPress, pad0, 0);
    EXPECT_TRUE(receiver.isKeyDown(KEY_INSERT));
    send(KeyRelease, pad0, numLock);
    EXPECT_FALSE(receiver.isKeyDown(KEY_INSERT));
    EXPECT_FALSE(std::filesystem::is_empty(screenshots));

    // Home puts the cursor before "10.0", and the point without Num Lock is Delete, which takes
    // the 1 away.
    type(XKeysymToKeycode(display, XK_Home));
    type(padPoint);
    EXPECT_STREQ(box.getText(), L"0.0");
}

TEST_F(TypedKeys, MarkTheTextWithCtrlWhereverTheLetterIs) {
    map(keyA, XK_Greek_alpha);
    type(keyA);
    type(keyA);
    // Marks both letters, so that the next one replaces them. Unmarked they would stay, and the
    // box would hold more than one α.
    type(keyA, ControlMask);
    type(keyA);
    EXPECT_STREQ(box.getText(), L"α");
}
