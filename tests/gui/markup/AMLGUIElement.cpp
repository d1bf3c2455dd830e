/*
 * Leads an AMLGUIElement through small pages written to a folder and compares the texts it then
 * shows. The fixture is also the callback of the page: web addresses and actions of links end up
 * in one log, in the order in which they come, and onAction lets a test interfere while a link is
 * still being followed. Other tests look at the navigation bar, at loaded pictures and at text
 * colours.
 */
#include "gui/markup/AMLGUIElement.h"

#include <filesystem>

#include "gui/markup/PageWindow.h"
#include "gui/toolkit/ScrollBar.h"

using namespace irr;
using namespace gui;

using Texts = std::vector<std::string>;

class Pages : public PageWindow, public IAMLActionCallback {
protected:
    Pages() {
        std::filesystem::create_directory(folder.path("more"));
        for (const char* name : {"a", "b", "c", "more/d"})
            write(name, "<text>" + std::string(name) + "</text>");
        page->setActionCallback(this);
    }

    void write(const std::string& name, const std::string& code) { writeBytes(path(name), code); }
    std::string path(const std::string& name) const { return folder.path(name + ".aml"); }

    /// Shows a page in the folder that is nothing but a link.
    void showLink(const std::string& attributes) {
        // Each call overwrites the same file, and the frame below lets the link take its place
        // before it is tapped.
        write("link", "<link id=\"link\" " + attributes + "></link>");
        page->gotoFile(path("link"));
        frame();
    }

    void gotoURL(const std::string& url) override { log += "url " + url + ". "; }
    void OnAction(const std::string& action) override {
        log += "action " + action + ". ";
        onAction();
    }

    std::string log;
    std::function<void()> onAction = [] {};
};

TEST_F(Pages, GoBackAndForward) {
    page->goBack();
    EXPECT_FALSE(page->hasContent());
    const auto expect = [this](const char* name) { EXPECT_EQ(textsIn(page), Texts{name}); };
    page->gotoFile(path("a"));
    page->gotoFile(path("b"));
    page->goBack();
    expect("a");
    page->goBack();
    expect("a");
    page->goForward();
    expect("b");
    page->goForward();
    expect("b");
    page->goBack();
    // A new page cuts off what lay ahead: b is forgotten, so forward stays at c and back leads to
    // a.
    page->gotoFile(path("c"));
    page->goForward();
    expect("c");
    page->goBack();
    expect("a");
    EXPECT_TRUE(page->hasContent());
}

TEST_F(Pages, FollowLinks) {
    // The page with the link has no text, so empty texts mean that it stayed. A web address goes
    // to the callback unchanged, $(x) included, while files are opened by the page itself.
    const struct {
        std::string attributes;
        Texts texts;
        const char* log;
    } cases[] = {
        {"href=\"b.aml\"", {"b"}, ""},
        {"href=\"more/d.aml\"", {"more/d"}, ""},
        {"href=\"" + path("c") + "\" action=\"fly\"", {"c"}, "action fly. "},
        {"href=\"https://example.org/$(x)\"", {}, "url https://example.org/$(x). "},
        {"action=\"fly\"", {}, "action fly. "},
    };
    for (const auto& [attributes, texts, expectedLog] : cases) {
        log.clear();
        showLink(attributes);
        tap(page->getElementById("link"));
        EXPECT_EQ(textsIn(page), texts) << attributes;
        EXPECT_EQ(log, expectedLog) << attributes;
        EXPECT_FALSE(window.gui.getFocus() && !texts.empty())
            << "a link that is gone would keep the keyboard";
    }

    // Links are relative to the folder of their page: d.aml on more/e is more/d.aml.
    page->gotoFile(path("more/d"));
    write("more/e", "<link id=\"link\" href=\"d.aml\"></link>");
    page->gotoFile(path("more/e"));
    frame();
    tap(page->getElementById("link"));
    EXPECT_EQ(textsIn(page), Texts{"more/d"});
}

TEST_F(Pages, MayGoAwayWithAnAction) {
    // Replaces the page while the tap on its link is being handled. The href must still be
    // followed afterwards, so b is what remains and not other.
    onAction = [this] { page->setCode("<text>other</text>"); };
    showLink("action=\"x\" href=\"b.aml\"");
    tap(page->getElementById("link"));
    EXPECT_EQ(textsIn(page), Texts{"b"});

    // Here the whole element goes away in the middle of the tap, and the href may not bring
    // anything back.
    onAction = [this] { page->remove(); };
    showLink("action=\"x\" href=\"b.aml\"");
    tap(page->getElementById("link"));
    EXPECT_TRUE(window.gui.getRootGUIElement()->getChildren().empty());
}

TEST_F(Pages, TellWhichFileIsMissing) {
    page->gotoFile(path("a"));
    // The second one is the folder itself, which exists but is no page.
    for (const std::string& missing : {path("none"), folder.path()}) {
        page->gotoFile(missing);
        EXPECT_EQ(textsIn(page), Texts{"File could not be opened: " + missing});
    }
    page->goBack();
    page->goBack();
    EXPECT_EQ(textsIn(page), Texts{"a"});
}

TEST_F(Pages, EndAtAZeroByte) {
    // The length is given because a plain literal would end at the zero: 14 + 1 + 14 = 29 bytes.
    write("a", std::string("<text>a</text>\0<text>b</text>", 29));
    page->gotoFile(path("a"));
    EXPECT_EQ(textsIn(page), Texts{"a"});
}

TEST_F(Pages, KeepTheirPlaceWhenTextsGrow) {
    auto* other = makePage({.navButtons = AMLGUIElement::defaultNavButtons});
    const Texts none;
    const IGUIElement* bar = other->getSubElement(0);
    EXPECT_FALSE(bar->isVisible());
    other->setCode(
        "<aggregate align=\"horizontal\"><aggregate space=\"0.9\" scrollId=\"s\" id=\"column\">"
        "<text id=\"text\">Some words</text><empty space=\"3\" /></aggregate>"
        "<scrollbar scrollId=\"s\" id=\"bar\" /></aggregate>");
    EXPECT_TRUE(bar->isVisible());
    frame();

    const auto get = [other](const char* id) { return other->getElementById(id); };
    const auto tapButton = [&](const wchar_t* caption) {
        // Each button sits in an adapter, so it is found two levels below the bar.
        for (const IGUIElement* adapter : bar->getChildren())
            for (const IGUIElement* button : adapter->getChildren())
                if (button->getText() == std::wstring(caption)) tap(button);
        frame();
    };
    const float space = get("text")->getRecommendedSpace();
    dynamic_cast<ScrollBar*>(get("bar"))->setPos(0.5f, true);
    tapButton(L"+");
    tapButton(L"+");
    // Each + multiplies by 1.1, so two make 1.21, and the - after them leads back to 1.1. The 1
    // restores the exact size, which dividing could miss by rounding.
    EXPECT_NEAR(get("text")->getRecommendedSpace(), space * 1.21, 0.005);
    EXPECT_EQ(dynamic_cast<ScrollBar*>(get("bar"))->getPos(), 0.5f);
    EXPECT_NEAR(dynamic_cast<AggregateGUIElement*>(get("column"))->getScrollPosition(), 0.5, 0.01);
    tapButton(L"-");
    EXPECT_NEAR(get("text")->getRecommendedSpace(), space * 1.1, 0.005);
    tapButton(L"1");
    EXPECT_EQ(get("text")->getRecommendedSpace(), space);

    other->gotoFile(path("a"));
    other->gotoFile(path("b"));
    frame();
    tapButton(L"<");
    EXPECT_EQ(textsIn(other), Texts{"a"});
    tapButton(L">");
    EXPECT_EQ(textsIn(other), Texts{"b"});
}

TEST_F(Pages, RemoveNoPicturesOfOthers) {
    paint("shared.png", {10, 10});
    const auto isLoaded = [this](const char* name) {
        return window.driver.findTexture(folder.path(name).c_str()) != nullptr;
    };
    // Loaded before the page asks for it, hence not the page's to remove.
    window.driver.getTexture(folder.path("shared.png").c_str());
    write("pictures", "<img src=\"red.png\" /><img src=\"shared.png\" />");
    page->gotoFile(path("pictures"));
    // Builds the page again while red.png is already loaded; the page must still know the picture
    // as its own.
    page->setLanguage("de");
    frame();
    EXPECT_TRUE(isLoaded("red.png"));
    page->gotoFile(path("a"));
    frame();
    EXPECT_FALSE(isLoaded("red.png"));
    EXPECT_TRUE(isLoaded("shared.png"));
}

TEST_F(Pages, TakeTheirTextColorFromTheSkinOrTheirMaker) {
    EXPECT_EQ(page->getDefaultTextColor(), skin->getColor(EGDC_BUTTON_TEXT));
    EXPECT_EQ(makePage({.textColor = 0xFF123456})->getDefaultTextColor(), video::SColor(0xFF123456));
}
