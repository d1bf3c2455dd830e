#include "gui/toolkit/FingerOnGUI.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/Slider.h"

using namespace irr;
using namespace gui;

/// A dialog that doesn't scroll, with controls of Irrlicht's own.
class FingerTest : public ToolkitWindow {
protected:
    FingerTest() {
        box->addItem(L"one");
        box->addItem(L"two");
        bar->setMax(100);
        bar->setPos(50);
        frame();
    }

    void draw(core::position2di from, core::vector2di way) {
        press(from);
        for (const s32 part : {4, 2, 1}) move(from + way / part);
        lift(from + way);
    }
    bool isListOpen() const { return box->getElementFromPoint({150, 170}) != nullptr; }

    IGUIEditBox* const edit = gui->addEditBox(L"120", {100, 50, 300, 90}, true, dialog);
    IGUIComboBox* const box = gui->addComboBox({100, 110, 300, 150}, dialog);
    IGUIScrollBar* const bar = gui->addScrollBar(true, {100, 300, 500, 340}, dialog);
};

TEST_F(FingerTest, OpensNothingWhereItOnlyPasses) {
    for (const IGUIElement* control : std::initializer_list<IGUIElement*>{edit, box, bar}) {
        draw(control->getAbsolutePosition().getCenter() + core::position2di(20, 0), {5, 100});
        EXPECT_NE(gui->getFocus(), edit);
        EXPECT_FALSE(isListOpen());
        EXPECT_EQ(bar->getPos(), 50);
    }

    tap(edit);
    EXPECT_EQ(gui->getFocus(), edit);
    draw(edit->getAbsolutePosition().getCenter(), {0, 100});
    EXPECT_EQ(gui->getFocus(), edit) << "goes on being typed into";
    tap(box);
    EXPECT_TRUE(isListOpen());
}

TEST_F(FingerTest, MovesAThumbAlongItsWay) {
    draw({300, 320}, {80, 20});
    EXPECT_GT(bar->getPos(), 60);
}

TEST_F(FingerTest, SetsASliderWithATapOrAlongItsWay) {
    float position = -1;
    new Slider(*gui, *dialog, {100, 400, 500, 440}, [&](float moved) { position = moved; });
    draw({300, 420}, {10, -100});
    EXPECT_EQ(position, -1);
    tap({300, 420});
    EXPECT_NEAR(position, 0.5, 0.01);
    draw({300, 420}, {90, 30});
    EXPECT_NEAR(position, 0.75, 0.01);
}
