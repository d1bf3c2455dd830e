#pragma once

#include "gui/toolkit/IAggregatableGUIElement.h"

/// Lets one of Irrlicht's own elements take part in a strip. The element leaves its former parent, belongs to
/// the adapter and fills it.
class AggregatableGUIElementAdapter : public IAggregatableGUIElement {
public:
    AggregatableGUIElementAdapter(irr::gui::IGUIEnvironment* environment, irr::gui::IGUIElement* element,
                                  const ElementOptions& options);

    void updateAbsolutePosition() override;
};

// Each makes an element and its adapter. The id is the element's; getFirstGUIElementChild() gives the
// element.

AggregatableGUIElementAdapter* addAggregatableStaticText(irr::gui::IGUIEnvironment* environment,
                                                         const wchar_t* text,
                                                         irr::gui::EGUI_ALIGNMENT horizontal,
                                                         irr::gui::EGUI_ALIGNMENT vertical, float space);
AggregatableGUIElementAdapter* addAggregatableButton(irr::gui::IGUIEnvironment* environment,
                                                     const wchar_t* caption, float space, int id);
AggregatableGUIElementAdapter* addAggregatableEditBox(irr::gui::IGUIEnvironment* environment,
                                                      const wchar_t* text, float space, bool border, int id);
AggregatableGUIElementAdapter* addAggregatableCheckBox(irr::gui::IGUIEnvironment* environment,
                                                       const wchar_t* caption, bool checked, float space,
                                                       int id);
AggregatableGUIElementAdapter* addAggregatableComboBox(irr::gui::IGUIEnvironment* environment, float space,
                                                       int id);

/// Null when the element is null or has no children.
irr::gui::IGUIElement* getFirstGUIElementChild(const irr::gui::IGUIElement* element);
