/*
 * Checks that the user is asked to open the wifi settings by hand, by gathering the texts of all
 * visible elements.
 */
#include "shell/WifiControl.h"

#include "support/TestWindow.h"

using namespace irr::gui;

TEST(WifiControl, SendsTheUserToTheSystemsSettings) {
    TestWindow window;
    WifiControl(window.device).gotoWifiSettings();
    std::wstring shown;
    // A lambda cannot name itself, so it is passed along as its own first argument.
    const auto collect = [&](const auto& self, const IGUIElement& element) -> void {
        if (element.isVisible()) shown += element.getText();
        for (const IGUIElement* child : element.getChildren()) self(self, *child);
    };
    collect(collect, *window.gui.getRootGUIElement());
    EXPECT_NE(shown.find(L"Please go to wifi settings manually."), std::wstring::npos);
    EXPECT_NE(shown.find(L"OK"), std::wstring::npos);
}
