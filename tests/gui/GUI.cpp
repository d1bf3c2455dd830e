/*
 * Checks how a layout read from an ini file becomes elements of the user interface, and how check
 * boxes then govern other elements. A test describes its sections as lists of keys, layout()
 * numbers them into an IniFile, and build() makes a GUI from it within the fixture's window. The
 * fixture is also the device's event receiver: a tap goes to the user interface, whose event comes
 * back through OnEvent() and is handed to GUI::Update(), where the boxes take effect. Elements are
 * reached by the Id of their section.
 */
#include "gui/GUI.h"

#include "foundation/text/IniFile.h"
#include "support/TestWindow.h"

using namespace irr;
using core::recti;

/// What a test means by a layout: sections in their order, each a list of keys with values.
using Sections = std::vector<IniFile::Section>;

// The sections are named E0, E1 and so on without gaps, and EleCount tells their number. The ratio
// is a text, as in a file, so that a test can pass a damaged one.
static IniFile layout(const Sections& sections, const std::string& ratio = "1") {
    IniFile ini;
    ini.set("", "EleCount", std::to_string(sections.size()));
    ini.set("", "Ratio", ratio);
    for (std::size_t i = 0; i < sections.size(); ++i)
        ini.setSection(std::string("E").append(std::to_string(i)), sections[i]);
    return ini;
}

static std::string text(const recti& r) {
    return std::to_string(r.UpperLeftCorner.X) + "," + std::to_string(r.UpperLeftCorner.Y) + "," +
           std::to_string(r.LowerRightCorner.X) + "," + std::to_string(r.LowerRightCorner.Y);
}

// The members are destroyed in reverse order, so the layout goes before the window whose user
// interface it uses.
class Layouts : public testing::Test, private IEventReceiver {
protected:
    Layouts() { window.device.setEventReceiver(this); }

    // The new layout is made before the old one is destroyed, so for a moment both have elements
    // in the same window. References from an earlier call, to the GUI or to its elements, must not
    // be used afterwards.
    GUI& build(const IniFile& ini, recti area = {0, 0, 800, 480}, bool keepAspect = false) {
        built = std::make_unique<GUI>(window.gui, ini, area, parent, keepAspect);
        return *built;
    }

    // The Id must exist, since getElement() gives null for an unknown one, and Element must fit
    // its type, as the cast is not checked.
    template <class Element = gui::IGUIElement>
    Element& get(const char* id) {
        return *static_cast<Element*>(built->getElement(id));
    }

    std::string ticked(std::initializer_list<const char*> ids) {
        std::string result;
        for (const char* id : ids)
            if (get<gui::IGUICheckBox>(id).isChecked()) result += id;
        return result;
    }

    // Aims at the centre of the element, so the element needs a Rect with some area and nothing
    // may lie over it there. A check box changes on release, hence both events.
    void tap(const char* id) {
        const core::position2di centre = get(id).getAbsolutePosition().getCenter();
        SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
        event.MouseInput.X = centre.X;
        event.MouseInput.Y = centre.Y;
        for (const EMOUSE_INPUT_EVENT kind : {EMIE_LMOUSE_PRESSED_DOWN, EMIE_LMOUSE_LEFT_UP}) {
            event.MouseInput.Event = kind;
            window.gui.postEventFromUser(event);
        }
    }

    TestWindow window;
    gui::IGUIElement* const parent = window.gui.addWindow({0, 0, 800, 480});
    std::unique_ptr<GUI> built;

private:
    bool OnEvent(const SEvent& event) override {
        // Events can arrive before the first layout is there. The result is false in any case, so
        // that the user interface goes on handling the event.
        if (event.EventType == EET_GUI_EVENT && built) built->Update(event.GUIEvent);
        return false;
    }
};

TEST_F(Layouts, PlaceElementsByFractions) {
    const recti screen(0, 0, 800, 480);
    // Fractions count from the area's upper left corner and are cut to whole pixels: 0.999 of 100
    // gives 99, and with the area's 10 that is 109. Commas and semicolons both separate. A fifth
    // value replaces the fourth, so the bottom becomes 1 × 480. What is missing or no number
    // counts as 0.
    const struct {
        const char *fractions, *ratio;
        recti area;
        bool keepAspect;
        recti expected;
    } cases[] = {
        {"0.5,0.5,1,1", "1", screen, false, {400, 240, 800, 480}},
        {"0.1; 0.25 ,\t0.5;0.75", "1", screen, false, {80, 120, 400, 360}},
        {"0.1,0.25,0.5,0.75,1", "1", screen, false, {80, 120, 400, 480}},
        {"0.1,0.25,0.5,0.75,", "1", screen, false, {80, 120, 400, 0}},
        {"0.5,,x,1", "1", screen, false, {400, 0, 0, 480}},
        {"0.25,0.5", "1", screen, false, {200, 240, 0, 0}},
        {"", "1", screen, false, {0, 0, 0, 0}},
        {"0,0,0.999,0.999", "1", {10, 10, 110, 110}, false, {10, 10, 109, 109}},
        {"0,0,1,1", "1", {0, 0, 1000, 500}, true, {250, 0, 750, 500}},
        {"0,0,1,1", "4", {10, 20, 1010, 520}, true, {10, 145, 1010, 395}},
        {"0.5,0,1,0.5", "2", {0, 0, 400, 400}, true, {200, 50, 400, 150}},
        {"0,0,1,1", "", {0, 0, 1000, 500}, true, {500, 0, 500, 500}},
        {"", "1", screen, true, {0, 0, 0, 0}},
    };
    // With keepAspect the ratio, width by height, shrinks the element's own rectangle about its
    // centre, not the area. In the case with ratio 2 the fractions give (200, 0) to (400, 200);
    // the height becomes 200 / 2 = 100, and the element lies from 50 to 150.
    for (const auto& c : cases) {
        const IniFile ini =
            layout({{{"Type", "SpecialRectangle"}, {"Id", "a"}, {"Rect", c.fractions}}}, c.ratio);
        EXPECT_EQ(text(build(ini, c.area, c.keepAspect).getSpecialRectangle("a")), text(c.expected))
            << c.fractions << " of " << text(c.area);
    }
}

TEST_F(Layouts, HaveWindowsOfTheirRatio) {
    const struct {
        const char* ratio;
        recti area, expected;
    } cases[] = {
        {"1", {0, 0, 800, 480}, {160, 0, 640, 480}},
        {"2", {0, 0, 800, 480}, {0, 40, 800, 440}},
        {"1", {100, 50, 300, 150}, {150, 50, 250, 150}},
        {"", {0, 0, 800, 480}, {400, 0, 401, 480}},
    };
    // The window is the largest of its ratio in the middle of the area. For ratio 1, 800 × 480
    // leaves a width of 480 and (800 - 480) / 2 = 160 on either side; for ratio 2 the height is
    // 800 / 2 = 400, with 40 above and below.
    for (const auto& c : cases) {
        gui::IGUIWindow* added =
            addWindowForRatio(window.gui, layout({}, c.ratio), c.area, false, nullptr, 7);
        EXPECT_EQ(text(added->getAbsolutePosition()), text(c.expected)) << "ratio " << c.ratio;
        EXPECT_EQ(added->getID(), 7);
        EXPECT_FALSE(added->getCloseButton()->isVisible());
        EXPECT_FALSE(added->getDrawTitlebar());
    }
}

TEST_F(Layouts, MakeEveryKindOfElement) {
    const struct {
        const char* kind;
        gui::EGUI_ELEMENT_TYPE type;
        const wchar_t* text;
    } kinds[] = {
        {"Button", gui::EGUIET_BUTTON, L"\u00DCber"},
        {"Text", gui::EGUIET_STATIC_TEXT, L"\u00DCber"},
        {"CheckBox", gui::EGUIET_CHECK_BOX, L"\u00DCber"},
        {"EditBox", gui::EGUIET_EDIT_BOX, L"5\u00B0"},
        {"ListBox", gui::EGUIET_LIST_BOX, L""},
        {"ComboBox", gui::EGUIET_COMBO_BOX, L""},
        {"VerticalScrollBar", gui::EGUIET_SCROLL_BAR, L""},
        {"HorizontalScrollBar", gui::EGUIET_SCROLL_BAR, L""},
    };
    // A section with an unknown type or with none makes no element, and must not keep the sections
    // after it from being read.
    Sections sections{{{"Type", "Nonsense"}, {"Id", "Nonsense"}}, {{"Id", "kindless"}}};
    // The file holds UTF-8, the elements wide characters: C3 9C becomes U+00DC. The literal is in
    // two pieces because b and e are hexadecimal digits and would be read as part of the escape.
    // An edit box takes its text from Default, not from Text.
    for (const auto& kind : kinds)
        sections.push_back({{"Type", kind.kind},
                            {"Id", kind.kind},
                            {"Rect", "0,0,0.5,0.5"},
                            {"Text",
                             "\xC3\x9C"
                             "ber"},
                            {"Default", "5\xC2\xB0"}});
    const GUI& gui = build(layout(sections));
    for (const auto& kind : kinds) {
        gui::IGUIElement* element = gui.getElement(kind.kind);
        ASSERT_TRUE(element) << kind.kind;
        EXPECT_EQ(element->getType(), kind.type) << kind.kind;
        // getText() may give null, which must not reach the comparison or the construction of a
        // string.
        const wchar_t* shown = element->getText();
        EXPECT_STREQ(shown ? shown : L"", kind.text) << kind.kind;
        EXPECT_EQ(element->getParent(), parent);
        EXPECT_EQ(text(element->getRelativePosition()), "0,0,400,240");
    }
    // The box has the same Default as the edit box, a 5 with a degree sign, and that counts as
    // ticked.
    EXPECT_TRUE(get<gui::IGUICheckBox>("CheckBox").isChecked());
    EXPECT_FALSE(gui.getElement("Nonsense"));
    EXPECT_FALSE(gui.getElement("kindless"));
}

TEST_F(Layouts, EditBoxesTellTheirKindOfInput) {
    // The kind of input is told by a negative ID of the element. Names must match in case:
    // int_edit is unknown and is treated like STRING_EDIT.
    for (const auto& [name, id] : std::map<std::string, int>{{"INT_EDIT", -1},
                                                             {"DOUBLE_EDIT", -2},
                                                             {"STRING_EDIT", -3},
                                                             {"", -3},
                                                             {"int_edit", -3},
                                                             {"NO_EDIT", -4},
                                                             {"MULTILINE_STRING_EDIT", -5},
                                                             {"DESTINATION_EDIT", -6},
                                                             {"TERMINAL_EDIT", -7}}) {
        build(layout({{{"Type", "EditBox"}, {"Id", "a"}, {"EditType", name}}}));
        EXPECT_EQ(get("a").getID(), id) << name;
    }
}

TEST_F(Layouts, AlignTexts) {
    // The elements' interfaces are asked for their alignment through their serialized attributes.
    // The caller owns this object and drops it at the end.
    io::IAttributes* attributes = window.device.getFileSystem()->createEmptyAttributes(&window.driver);
    for (const char* kind : {"Text", "EditBox"}) {
        for (const auto& [name, expected] : std::map<std::string, const char*>{{"Left", "upperLeft"},
                                                                               {"left", "lowerRight"},
                                                                               {"Center", "center"},
                                                                               {"Right", "lowerRight"},
                                                                               {"", "lowerRight"}}) {
            build(layout({{{"Type", kind}, {"Id", "a"}, {"HAlign", name}, {"VAlign", "Top"}}}));
            // Serializing appends, and a search by name finds the first entry, so without this the
            // alignment of the first round would be read again.
            attributes->clear();
            get("a").serializeAttributes(attributes, nullptr);
            EXPECT_EQ(attributes->getAttributeAsString("HTextAlign"), expected) << kind << " " << name;
            EXPECT_EQ(attributes->getAttributeAsString("VTextAlign"), "upperLeft") << kind;
        }
    }
    attributes->drop();
}

TEST_F(Layouts, TheLastOfAnIdCounts) {
    // Special rectangles and elements have separate sets of Ids, so "a" can name one of each. An
    // unknown rectangle is all zeros, an unknown element null.
    const IniFile ini = layout({{{"Type", "SpecialRectangle"}, {"Id", "a"}, {"Rect", "0,0,1,1"}},
                                {{"Type", "SpecialRectangle"}, {"Id", "a"}, {"Rect", "0,0,0.5,0.5"}},
                                {{"Type", "Button"}, {"Id", "a"}, {"Text", "first"}},
                                {{"Type", "Button"}, {"Id", "a"}, {"Text", "last"}}});
    const GUI& gui = build(ini);
    EXPECT_EQ(text(gui.getSpecialRectangle("a")), "0,0,400,240");
    EXPECT_EQ(text(gui.getSpecialRectangle("b")), "0,0,0,0");
    EXPECT_STREQ(get("a").getText(), L"last");
    EXPECT_FALSE(build(IniFile()).getElement("a"));
}

TEST_F(Layouts, OpenWithADamagedNumberOfElements) {
    IniFile ini = layout({{{"Type", "Button"}, {"Id", "a"}}});
    // The count promises two billion sections, but E0 is the one that exists. It must still be
    // made, and within a bearable time.
    ini.set("", "EleCount", "2000000000");
    EXPECT_TRUE(build(ini).getElement("a"));
}

TEST_F(Layouts, RadioButtonsShowWhatBelongsToThem) {
    // Ticking B shows the buttons of domain 1 and ticking A hides them. A also names an Id that
    // doesn't exist and a button that can't be ticked; both must be passed over.
    Sections sections{{{"Type", "CheckBox"},
                       {"Id", "A"},
                       {"Rect", "0,0.1,0.4,0.2"},
                       {"Default", "1"},
                       {"Hides", "-1"},
                       {"Switches", "-1"},
                       {"ExclusiveCounterParts", "B,nobody,b0"}},
                      {{"Type", "CheckBox"},
                       {"Id", "B"},
                       {"Rect", "0,0.3,0.4,0.4"},
                       {"Default", "0"},
                       {"Hides", "1"},
                       {"Switches", "-1"},
                       {"ExclusiveCounterParts", "A"}}};
    for (const char* id : {"b0", "b1"})
        sections.push_back({{"Type", "Button"}, {"Id", id}, {"VisibilityDomain", "1"}});
    const auto expect = [&](const char* box, bool visible) {
        EXPECT_EQ(ticked({"A", "B"}), box);
        EXPECT_EQ(get("b0").isVisible(), visible);
        EXPECT_EQ(get("b1").isVisible(), visible);
    };

    build(layout(sections));
    expect("A", false);
    tap("B");
    expect("B", true);
    // A second tap on the ticked box must not untick it, or neither of the two would be chosen.
    tap("B");
    expect("B", true);
    tap("A");
    expect("A", false);

    // Now both boxes are ticked by default. A, the first in the file, stays ticked and B gives
    // way.
    sections[1]["Default"] = "1";
    build(layout(sections));
    expect("A", false);
}

TEST_F(Layouts, CheckBoxesEnableWhatBelongsToThem) {
    build(layout({{{"Type", "CheckBox"},
                   {"Id", "A"},
                   {"Rect", "0,0.1,0.4,0.2"},
                   {"VisibilityDomain", "-2"},
                   {"Hides", "-1"}},
                  {{"Type", "EditBox"}, {"Id", "theirs"}, {"VisibilityDomain", "1"}},
                  {{"Type", "EditBox"}, {"Id", "its"}}}));
    // The box starts unticked and each tap turns it over. It governs the edit box without a
    // VisibilityDomain, while the one in domain 1 stays enabled throughout.
    for (const bool enabled : {false, true, false}) {
        EXPECT_EQ(get("its").isEnabled(), enabled);
        EXPECT_TRUE(get("theirs").isEnabled());
        tap("A");
    }
}

TEST_F(Layouts, LeaveTheWindowInEitherOrder) {
    const IniFile ini = layout({{{"Type", "EditBox"}, {"Id", "a"}}, {{"Type", "CheckBox"}, {"Id", "b"}}});
    // A window has children of its own, such as the buttons of its title bar, so the layout's
    // elements are counted on top of these.
    const u32 own = parent->getChildren().getSize();
    build(ini);
    EXPECT_EQ(parent->getChildren().getSize(), own + 2);
    built.reset();
    EXPECT_EQ(parent->getChildren().getSize(), own);

    build(ini);
    // The window goes first this time. The layout must hold its elements itself, so that they can
    // still be read and then released; parent must not be used from here on.
    parent->remove();
    EXPECT_STREQ(get("a").getText(), L"");
    built.reset();
}
