#include "gui/Question.h"

#include <utility>

#include "gui/CMBox.h"
#include "gui/guiUtilities.h"

using namespace irr;

class Question::Box : public CMBox {
public:
    Box(IrrlichtDevice& device, const Texts& texts, std::function<void()> onYes)
        : CMBox(device, texts.question, 0.75f, 0.75f, texts.yes.c_str(), texts.no.c_str()),
          onYes(std::move(onYes)) {}

    void withdraw() {
        onYes = nullptr;  // a yes may still wait in the queue
        removeWithFocus(*Environment, *this);
    }

    std::function<void()> onYes;  // empty once it is answered or withdrawn
};

Question::Question() = default;

Question::~Question() { withdraw(); }

CMBox* Question::ask(IrrlichtDevice& device, const Texts& texts, std::function<void()> onYes) {
    withdraw();
    box_ = hold(new Box(device, texts, std::move(onYes)));
    return box_.get();
}

void Question::withdraw() {
    if (box_) box_->withdraw();
    box_.reset();
}

bool Question::isOpen() const { return box_ && box_->getParent(); }

bool Question::takeAnswer(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return false;
    const bool isYes = event.GUIEvent.EventType == gui::EGET_MESSAGEBOX_YES;
    if (!isYes && event.GUIEvent.EventType != gui::EGET_MESSAGEBOX_NO) return false;
    auto* const box = dynamic_cast<Box*>(event.GUIEvent.Caller);
    if (!box) return false;
    const auto onYes = std::exchange(box->onYes, nullptr);
    if (isYes && onYes) onYes();
    return true;
}
