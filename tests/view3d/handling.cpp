// Buttons, drags and options.

#include "ViewProgram.h"
#include "shell/EventReceiver.h"

using namespace irr;
using Mode = Viewpoint::Mode;

namespace {

class ViewHandling : public ViewProgram {
protected:
    // Sends the event through the window's device, as a real mouse would, and hands all that is
    // waiting to the view. The point is in the panel and is shifted into the window.
    void mouse(EMOUSE_INPUT_EVENT kind, Point point) {
        postMouse(window.device, kind, point + panel.UpperLeftCorner);
        while (context.eventReceiver->isEventAvailable())
            view.processEvent(context.eventReceiver->popEvent());
    }
    void drag(Point from, Point to) {
        mouse(EMIE_LMOUSE_PRESSED_DOWN, from);
        mouse(EMIE_MOUSE_MOVED, to);
        mouse(EMIE_LMOUSE_LEFT_UP, to);
    }
    void click(const std::wstring& caption) {
        ASSERT_TRUE(findText(caption));
        // A button is pressed by a drag that ends where it began.
        const Point point = findText(caption)->getAbsolutePosition().getCenter() - panel.UpperLeftCorner;
        drag(point, point);
    }

    /// Of the 3D views in the stored layout.
    int countViews(const char* key, const char* value) {
        // Reads the file again, so that options which are set but not yet stored don't count.
        const IniFile ini(home.path("data/config.ini"));
        return std::ranges::count_if(ini.getSections(), [&](const auto& section) {
            return ini.get(section.first, "FactoryName") == "3D-Map" && ini.get(section.first, key) == value;
        });
    }
    void openOptions() {
        frame();
        // The first tap makes the view show its buttons, among them the one for the options.
        tap({200, 200});
        tapText(L"Options");
    }
};

}  // namespace

TEST_F(ViewHandling, OrbitsOnlyBehindTheAircraftAndHidesItsButtons) {
    fly(500);
    mouse(EMIE_MOUSE_MOVED, {100, 100});
    EXPECT_FALSE(findText(L"Center"));
    // In the cockpit a drag shows the buttons but doesn't turn the view.
    drag({100, 100}, {300, 100});
    EXPECT_EQ(parts.viewpoint.orbit, core::vector2df());
    EXPECT_EQ(findText(L"Help")->getAbsolutePosition(), core::recti(602, 373, 700, 440));

    click(L"-");
    EXPECT_EQ(parts.viewpoint.getMode(), Mode::Chase);
    mouse(EMIE_LMOUSE_PRESSED_DOWN, {100, 100});
    mouse(EMIE_MOUSE_MOVED, {300, 140});
    // 200 pixels to the right give 15 and 40 down give 3, that is 0.075 a pixel. Until the button
    // is released this is kept apart from the orbit; then the last point counts, with 80 down
    // giving 6.
    EXPECT_EQ(parts.viewpoint.dragOffset, core::vector2df(15, 3));
    mouse(EMIE_LMOUSE_LEFT_UP, {300, 180});
    EXPECT_EQ(parts.viewpoint.orbit, core::vector2df(15, 6));
    drag({100, 200}, {100, 200});
    // The tap adds 15 to X alone. If it added the former drag once more, Y would be 12.
    EXPECT_EQ(parts.viewpoint.orbit, core::vector2df(30, 6)) << "a tap after a drag";
    click(L"Center");
    EXPECT_EQ(parts.viewpoint.orbit, core::vector2df());

    // Two fingers down make a pinch, and the mouse events that come along with touches must not
    // turn the view meanwhile.
    for (const u8 finger : {0, 1})
        view.processEvent(engine::touchEvent({finger, engine::Touch::Down, {200 + 100 * finger, 200}}));
    drag({100, 100}, {300, 100});
    EXPECT_EQ(parts.viewpoint.orbit, core::vector2df()) << "during a pinch";

    // The buttons stay for exactly 3 seconds after the last use and are gone just after.
    secs += 3;
    draw();
    EXPECT_TRUE(findText(L"Center"));
    secs += 0.001;
    draw();
    EXPECT_FALSE(findText(L"Center"));

    view.applyOptimizedSettings(IPanel::Glider);
    EXPECT_TRUE(view.getOptions().glider && !view.getOptions().lowIFR);
    view.applyOptimizedSettings(IPanel::Default);
    EXPECT_EQ(view.getOptions(), ViewOptions());
    view.applyOptimizedSettings(IPanel::HighIFR);
    IniFile ini;
    view.applyCurrentConfiguration(ini, "P0");
    view.applyOptimizedSettings(IPanel::Default);
    // Default reset the options above, but after applyCurrentConfiguration() it leaves them alone,
    // so a panel's own configuration isn't overwritten.
    EXPECT_TRUE(view.getOptions().highIFR);
}

TEST_F(ViewHandling, StoresTheOptionsOfTheFirstPage) {
    const int views = countViews("heliports", "0");
    // Starting from 2 makes sure that the 0 expected at the end was written by the dialogs.
    writeBytes(home.path("data/preferences.ini"), "settings = 2\nstyle = 0\n");
    // Each round taps the check box once. Cancel stores nothing and OK turns it on in one view.
    // The third round starts from on and so turns it off everywhere, and the fourth turns it on in
    // all views counted at the start.
    for (const auto& [button, stored] : {std::pair(L"Cancel", 0),
                                         {L"OK", 1},
                                         {L"OK for all 3D views", 0},
                                         {L"OK for all 3D views", views}}) {
        openOptions();
        tapText(L"Heliports");
        tapText(button);
        frame();
        EXPECT_EQ(countViews("heliports", "1"), stored);
        EXPECT_FALSE(findText(L"Heliports"));
    }
    EXPECT_EQ(IniFile(home.path("data/preferences.ini")).get("", "settings"), "0");
}

TEST_F(ViewHandling, KeepsItsOptionsOpenWhenTappedBesideThem) {
    openOptions();
    tapText(L"Heliports");
    // This tap would bring up the view's buttons if the dialog let it through, as the same tap
    // does after Cancel.
    tap({4, 100});
    frame();
    EXPECT_FALSE(findText(L"Center"));
    // Longer than the buttons stay, so the options must not vanish with them.
    secs += 4;
    frame();
    frame();
    ASSERT_TRUE(findText(L"Heliports"));
    EXPECT_TRUE(static_cast<gui::IGUICheckBox*>(findText(L"Heliports"))->isChecked());
    tapText(L"Cancel");
    tap({4, 100});
    EXPECT_TRUE(findText(L"Center"));
}

TEST_F(ViewHandling, WritesSmallerInSmallPanels) {
    Map3D withBars(context, ViewSetup());
    fly(500);
    const auto getLineHeight = [&](core::dimension2di size) {
        withBars.render({{100, 40}, size});
        // The letter height follows from the size last rendered, so the view must be rendered
        // before measuring.
        return withBars.getParts().canvas.measure(L"O", 1).Height;
    };
    const int usual = getLineHeight({600, 400});
    EXPECT_EQ(getLineHeight({400, 300}), usual);
    EXPECT_NEAR(getLineHeight({400, 204}), 17, 1);
    // Very small panels share one lower limit, and even a panel without any pixels has to be
    // rendered.
    for (const core::dimension2di size : {core::dimension2di(400, 138), {30, 400}, {1, 1}, {0, 0}})
        EXPECT_NEAR(getLineHeight(size), 14, 1) << "no less can be read";
}
