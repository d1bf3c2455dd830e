/*
 * Runs a modal dialog that searches for a destination and puts one of its procedures into the
 * plan. run() shows the window, binds the search box to its widgets and stays in the modal loop
 * until isOpen_ falls. Events go to the buttons first and then to the search box. "Next" hands the
 * selected offer to its factory, which asks for details in setup() and then builds the procedure
 * for the manager. The widgets belong to the current window, so a new window has to be bound to
 * the search box again.
 */
#include "procedures/dialogs/ProcedureDialog.h"

#include "charts/IChart.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "procedures/ProcedureManager.h"
#include "procedures/search/SearchBoxHandler.h"
#include "shell/IScreen.h"
#include "shell/ResizeLock.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

// The pointers lead into this layout and die with its window, so they are fetched anew for each
// binding and not kept.
static SearchBoxHandler::Widgets findWidgets(const LayoutWindow& layout) {
    return {.edit = &layout.get<IGUIEditBox>("edest"),
            .results = &layout.get<IGUIListBox>("ldest"),
            .info = &layout.get<IGUIStaticText>("tdistbearing"),
            .ownPosition = &layout.get<IGUICheckBox>("cpos"),
            .recent = &layout.get<IGUIButton>("brecent"),
            .nearest = &layout.get<IGUIButton>("bnrst"),
            .direct = &layout.get<IGUIButton>("bdirect"),
            .procedures = &layout.get<IGUIListBox>("lprocedures"),
            .intermediate = &layout.get<IGUIButton>("bintermediate")};
}

// Null without an id as well as without a chart.
static IChartElement* findElement(const Context& context, std::optional<int> id) {
    return id && context.chart ? context.chart->getChartElement(*id) : nullptr;
}

ProcedureDialog::ProcedureDialog(Context& context, SearchBoxHandler& searchBox)
    : context_(context), searchBox_(searchBox) {
    initScreenRelated();
}

// Replaces the window, which destroys the old one with all its elements. Whatever depends on the
// layout, such as styles, row heights and the preview's place, is therefore set again here.
void ProcedureDialog::initScreenRelated() {
    const LayoutWindow& layout = window_.emplace(context_, "procedures").getLayout();
    const SearchBoxHandler::Widgets widgets = findWidgets(layout);
    previewRect_ = layout.getSpecialRectangle("previewBox");

    const Skin& skin = *context_.skin;
    widgets.intermediate->setID(skin.getButtonStyle("intermediateNormal"));
    widgets.direct->setID(skin.getButtonStyle("directNormal"));
    layout.get("bcancel").setID(looks::Cancellation);
    layout.get("bnext").setID(looks::Confirmation);
    for (IGUIListBox* list : {widgets.results, widgets.procedures})
        engine::fitListBox(*list, context_.getRecommendedButtonHeight());

    breakGUIElementText(*widgets.intermediate, *skin.getFont(), 0.04f, true);
    breakGUIElementText(*widgets.ownPosition, *skin.getFont(), 0.05f, true);
}

// The new window starts hidden, so an open dialog has to be shown again. The search box is bound
// by the callback that run() gives to the modal loop, because the destination is known only there.
void ProcedureDialog::OnScreenChanged() {
    initScreenRelated();
    if (!isOpen_) return;
    if (window_->getLayout().isDamaged()) return close();
    show();
}

void ProcedureDialog::show() { window_->show(&window_->getLayout().get("bcancel")); }

// Without a destination the handler gets a null element and index 0, so index 0 alone doesn't mean
// that there is none.
void ProcedureDialog::bindSearchBox(std::optional<int> destination, bool keepProcedureRow) {
    searchBox_.init(findElement(context_, destination), destination.value_or(0),
                    findWidgets(window_->getLayout()), keepProcedureRow);
}

// Does nothing if the dialog is open already or its layout is damaged.
void ProcedureDialog::run(std::optional<int> destination, bool keepProcedureRow) {
    if (isOpen_ || window_->getLayout().isDamaged()) return;
    isOpen_ = true;
    show();
    bindSearchBox(destination, keepProcedureRow);
    // Read before the messages are switched off, as close() puts this value back.
    acceptedMessages_ = context_.screen->isAcceptMessagesEnabled();
    context_.screen->setAcceptMessagesEnabled(false);
    runModalLoop(
        context_,
        {.isOpen = [this] { return isOpen_; },
         .processEvent = [this](const SEvent& event) { processEvent(event); },
         .update =
             [this] { window_->getLayout().get("bnext").setEnabled(searchBox_.getSelectedProcedure()); },
         .render = [this] { searchBox_.renderPreview(previewRect_); },
         .OnScreenChanged = [&] { bindSearchBox(destination, keepProcedureRow); }});
    // The loop may also end while isOpen_ still holds. Then the window has yet to be hidden and
    // the message setting restored.
    if (isOpen_) close();
}

void ProcedureDialog::close() {
    isOpen_ = false;
    window_->hide();
    context_.screen->setAcceptMessagesEnabled(acceptedMessages_);
}

void ProcedureDialog::processEvent(const SEvent& event) {
    const LayoutWindow& layout = window_->getLayout();
    const IGUIElement* const button = getClickedButton(event);
    if (button == &layout.get("bcancel")) {
        close();
    } else if (button == &layout.get("bhelp")) {
        // The help takes the place of this window, so show() has to bring back focus, back button
        // and instruments.
        context_.showHelpPage("ProcedureDialog.hti");
        show();
    } else if (button == &layout.get("bnext")) {
        setUpSelectedOffer();
    } else if (searchBox_.processEvent(event)) {
        searchBox_.finish();
        close();
    }
}

void ProcedureDialog::setUpSelectedOffer() {
    if (!searchBox_.getSelectedProcedure()) return;
    // A copy, because setup() takes the offer by a reference through which it can change it, and
    // because it is still needed after the search box has finished.
    IndicatedProcedure offer = *searchBox_.getSelectedProcedure();
    const IProcedureFactory::SetupResult result = [&] {
        // Held only while the factory asks its questions; it ends with the lambda, before this
        // dialog shows or closes its window.
        const ResizeLock lock(context_);
        return offer.factory->setup(offer, findElement(context_, offer.chartIndex));
    }();
    // The dialog stays open, and the user can choose another offer.
    if (result == IProcedureFactory::Cancelled) return show();

    searchBox_.finish();
    close();  // first, or the new procedure's warnings would be refused
    // Create() builds from what setup() has just stored in the factory. The flag is false for
    // InsertAfterCurrent and true for InsertShortest.
    context_.procedureManager->insert(offer.factory->Create(),
                                      result != IProcedureFactory::InsertAfterCurrent);
}
