/*
 * Shows a settings form as a modal dialog and reports whether it was completed. The constructors
 * give the shared base form a customization object, through which it gets its element ids, a
 * background picture and its way to the help pages. run() then loads the document into the form
 * and keeps a modal loop going for as long as the form is visible.
 */
#include "shell/IniEditor.h"

#include "graphics/skin/looks.h"
#include "gui/settings/IIniEditorCustomization.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"

using namespace irr;

namespace {

class IniEditorCustomization : public IIniEditorCustomization {
public:
    // Keeps only a reference, so the context must outlive the form.
    explicit IniEditorCustomization(Context& context) : context_(context) {}

    void OnHelpButtonPressed(const std::string& page) override { context_.showHelpPage(page); }
    int getCancelButtonId() const override { return looks::Cancellation; }
    int getOkButtonId() const override { return looks::Confirmation; }
    int getAggregationID() const override { return looks::Clear; }
    int getInvisibleAggregationID() const override { return looks::Clear; }
    int getAggregatableID() const override { return looks::Element; }
    int getScrollBarID() const override { return looks::ScrollBar; }
    video::ITexture* getAlphaBackground() const override {
        return context_.getPicture("media/alpha_back.png");
    }

private:
    Context& context_;
};

}  // namespace

IniEditor::IniEditor(Context& context, std::string section, std::vector<IniEntry> entries,
                     std::string helpPage)
    : CommonIniEditor(context, std::move(section), std::move(entries),
                      std::make_unique<IniEditorCustomization>(context), std::move(helpPage)),
      context_(context) {}

// Goes through the other constructor, so the customization is set up in one place.
IniEditor::IniEditor(Context& context, std::string section, std::wstring_view description,
                     std::string helpPage)
    : IniEditor(context, std::move(section), IniEntry::parse(description), std::move(helpPage)) {}

bool IniEditor::run(IniFile& file) {
    edit(file);
    // The callbacks capture this object, which is fine because run() doesn't return before the
    // loop has.
    runModalLoop(context_, {.isOpen = [this] { return isVisible(); },
                            .processEvent = [this](const SEvent& event) { processEvent(event); },
                            .render = [this] { render(); }});
    cancelEdit();
    return lastSuccess();
}
