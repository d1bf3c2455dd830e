#pragma once

#include <vector>

#include "gui/toolkit/IAggregatableGUIElement.h"
#include "gui/toolkit/IScrollable.h"
#include "gui/toolkit/KineticScroll.h"

/// How a strip lays its elements out. Those of a row or column fill it, each in proportion to its space. In a
/// scrolling one a space of 1 is the whole visible length, and what does not fit is reached with a finger,
/// the mouse wheel or a linked ScrollBar.
enum class Strip { Row, Column, ScrollingRow, ScrollingColumn };

/// A strip of elements, of which dialogs consist: rows in columns in rows. Besides it keeps the selection: a
/// tap on an activable element selects it and, unless the strip is multi-selectable, ends the selection of
/// the others. The strip's parent then gets EGET_LISTBOX_CHANGED with the strip as caller and the tapped
/// element.
///
/// Elements given to a strip leave their former parent and belong to the strip.
class AggregateGUIElement : public IAggregatableGUIElement, public IScrollable {
public:
    using Elements = std::vector<IAggregatableGUIElement*>;

    /// `activatedSubElements` are shown in place of the others after setActive(true).
    AggregateGUIElement(irr::gui::IGUIEnvironment* environment, Strip strip, const ElementOptions& options,
                        const Elements& subElements = {}, const Elements& activatedSubElements = {});

    // The elements, in the order of the layout. Indices must be valid.

    void addSubElement(IAggregatableGUIElement* element);
    void removeSubElement(unsigned index) { subElements_.at(index)->remove(); }
    unsigned getSubElementCount() const { return static_cast<unsigned>(subElements_.size()); }
    IAggregatableGUIElement* getSubElement(unsigned index) const { return subElements_.at(index); }

    void addActivatedSubElement(IAggregatableGUIElement* element);
    void removeActivatedSubElement(unsigned index) { activatedSubElements_.at(index)->remove(); }
    unsigned getActivatedSubElementCount() const {
        return static_cast<unsigned>(activatedSubElements_.size());
    }
    IAggregatableGUIElement* getActivatedSubElement(unsigned index) const {
        return activatedSubElements_.at(index);
    }

    /// Removes the elements of both kinds.
    void clear();

    // Selection

    void setMultiSelectable(bool multiSelectable) { multiSelectable_ = multiSelectable; }
    bool getMultiSelectable() const { return multiSelectable_; }

    /// Index of the first active element, which `element` then points to; -1 when there is none.
    int getSingleSelected(IAggregatableGUIElement** element = nullptr) const;

    using IAggregatableGUIElement::setActive;
    /// Selects the strip itself, tells its parent, and shows the elements for that state.
    void setActive(bool active);

    Axis getAxis() const { return axis_; }

    // Scrolling: 0 is the start of the content, 1 its end.

    /// Only a strip that has its place can scroll: after updateAbsolutePosition() of the outermost one.
    void setScrollPosition(float position, bool moveScrollBar);
    float getScrollPosition() const { return scroll_.getPosition(); }
    /// A finger is on the strip, which has seen it come down.
    bool isDragged() const { return scroll_.isDragged(); }
    /// It goes on after a finger has left it.
    bool isCoasting() const { return scroll_.isCoasting(); }
    void OnScrollBarChanged(ScrollBar* bar) override;
    float getScrollStepSize() const override;

    void setActivationLock(bool locked) override;
    void cancelPress() override;
    void updateAbsolutePosition() override;
    void removeChild(irr::gui::IGUIElement* child) override;
    bool OnEvent(const irr::SEvent& event) override;
    void draw() override;

protected:
    /// Scrolls on and lays out, if need be.
    void prepareDrawing();

private:
    template <class Function>
    void forEachElement(Function function) const;
    void take(Elements& list, IAggregatableGUIElement* element);

    double getPixelsPerSpace(const Elements& elements) const;
    int getOverflow(const Elements& elements) const;
    void layOut(const Elements& elements);

    bool OnPressed(const irr::SEvent& event);
    void OnDragged(int place);
    bool OnLifted(const irr::SEvent& event);
    void OnWheelTurned(float notches);
    bool OnActivationChanged(irr::gui::IGUIElement* element);
    void OnScrolled();
    void moveScrollBar();

    const Axis axis_;
    const bool scrollable_;
    Elements subElements_;
    Elements activatedSubElements_;
    bool multiSelectable_ = false;
    bool layoutDirty_ = true;
    KineticScroll scroll_;
};
