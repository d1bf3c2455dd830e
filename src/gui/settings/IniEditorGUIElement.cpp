#include "gui/settings/IniEditorGUIElement.h"

using namespace irr;
using namespace gui;

IniEditorGUIElement::IniEditorGUIElement(std::unique_ptr<CommonIniEditor> editor, IGUIElement* parent,
                                         bool closeOnScreenChange)
    : IGUIElement(EGUIET_ELEMENT, editor->getGUIEnvironment(),
                  parent ? parent : editor->getGUIEnvironment()->getRootGUIElement(), -1,
                  editor->getWindow()->getAbsolutePosition()),
      editor_(std::move(editor)),
      closeOnScreenChange_(closeOnScreenChange),
      screenSize_(Environment->getVideoDriver()->getScreenSize()) {
    addChild(editor_->getWindow());
    drop();  // the parent has a reference
}

void IniEditorGUIElement::edit(IniFile& file, std::function<void()> onSuccess) {
    onSuccess_ = std::move(onSuccess);
    editor_->edit(file);
}

bool IniEditorGUIElement::OnEvent(const SEvent& event) {
    const auto self = hold(this);  // whoever is told may remove it, too
    if (closedByScreen_) {
        closedByScreen_ = false;
        remove();
        Environment->setFocus(nullptr);
        return false;
    }
    const bool handled = IGUIElement::OnEvent(event);
    if (!editor_->isVisible()) return handled;
    editor_->processEvent(event);
    if (editor_->isVisible()) return handled;
    if (editor_->lastSuccess()) onSuccess_();
    remove();
    return handled;
}

void IniEditorGUIElement::draw() {
    if (closeOnScreenChange_ && editor_->isVisible() &&
        screenSize_ != Environment->getVideoDriver()->getScreenSize()) {
        editor_->cancelEdit();
        setVisible(false);
        // No element can be removed while all are drawn. The focus brings it the next event; then it leaves.
        Environment->setFocus(this);
        closedByScreen_ = true;
    }
    IGUIElement::draw();
    editor_->render();
}
