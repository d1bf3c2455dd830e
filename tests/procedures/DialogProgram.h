/*
 * Lets tests tap through the procedure dialogs. A Place is a function that gives a point, or
 * nothing as long as there is nothing to tap; it is evaluated when its turn comes, so it can name
 * elements that do not exist yet. A test passes a list of them to inProcedureDialog, which opens
 * the dialog, has them tapped and checks that nothing is left behind.
 */
#pragma once

#include <gmock/gmock.h>

#include "foundation/text/utf8.h"
#include "gui/keyboard/typing.h"
#include "procedures/RouteProgram.h"

/// The program with a finger that finds its way through the dialogs about procedures.
class DialogProgram : public RouteProgram {
protected:
    using RouteProgram::RouteProgram;

    /// The visible ones, in the order of their making.
    template <class Element>
    std::vector<Element*> findAll(irr::gui::IGUIElement* root = nullptr) {
        std::vector<Element*> found;
        for (irr::gui::IGUIElement* child : (root ? root : window.gui.getRootGUIElement())->getChildren()) {
            // Skips everything inside it as well, even children that are themselves marked as
            // visible.
            if (!child->isVisible()) continue;
            if (auto* element = dynamic_cast<Element*>(child)) found.push_back(element);
            for (Element* element : findAll<Element>(child)) found.push_back(element);
        }
        return found;
    }
    std::vector<std::string> getRows(int list) {
        // Throws if fewer lists are visible.
        const irr::gui::IGUIListBox& box = *findAll<irr::gui::IGUIListBox>().at(list);
        std::vector<std::string> rows;
        for (irr::u32 i = 0; i < box.getItemCount(); ++i)
            rows.push_back(convertWStringToUtf8String(box.getListItem(i)));
        return rows;
    }
    template <class... Texts>
    static auto rowsWith(Texts... texts) {
        // Demands exactly as many rows as texts, in this order; each row need only contain its
        // text.
        return testing::ElementsAre(testing::HasSubstr(texts)...);
    }

    void typeText(const std::wstring& text) {
        // The same key code for each character, so the text comes from the character alone.
        for (const wchar_t character : text) typeKey(window.device, character, irr::KEY_KEY_X);
    }
    Place text(const std::wstring& caption) { return placeOf(window, caption); }
    Place row(int list, int index) {
        // Looks for the list when tapped, since it may be made anew until then. With rows of 40
        // pixels, index 2 is tapped 2 * 40 + 15 = 95 below the top, which fits a list that is not
        // scrolled.
        return [=, this] {
            const irr::core::recti box = findAll<irr::gui::IGUIListBox>().at(list)->getAbsolutePosition();
            return box.UpperLeftCorner +
                   irr::core::position2di(20, index * context.getRecommendedButtonHeight() + 15);
        };
    }
    Place styled(const char* style) {
        return [=, this]() -> std::optional<irr::core::position2di> {
            for (const irr::gui::IGUIButton* button : findAll<irr::gui::IGUIButton>())
                if (button->getID() == context.skin->getButtonStyle(style))
                    return button->getAbsolutePosition().getCenter();
            // No such button yet.
            return {};
        };
    }
    /// Does something, and leaves the dialog a frame to take it in.
    static Place act(std::function<void()> action, Place next) {
        return [action = std::move(action),
                next = std::move(next)]() mutable -> std::optional<irr::core::position2di> {
            // The first call runs the action and gives no point; later calls are passed on to the
            // next place.
            if (!action) return next();
            // Emptied before it runs, so it cannot run twice.
            std::exchange(action, nullptr)();
            return {};
        };
    }
    void inProcedureDialog(std::vector<Place> taps) {
        // Has to precede the key, because the dialog is already waiting for taps while the device
        // runs.
        tapPlacesInDialog(window, std::move(taps));
        type(irr::KEY_F3);
        ASSERT_TRUE(window.device.run());
        // A closed dialog must have given back the resize lock, the focus and the right to show
        // messages.
        EXPECT_FALSE(plan.isProcedureWindowVisible() || context.isResizeLocked() || window.gui.getFocus());
        EXPECT_TRUE(panels.isAcceptMessagesEnabled());
    }
};
