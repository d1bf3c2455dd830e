/*
 * Builds a small form on first use and then shows and hides the same window. Opening stores the
 * marked place and selects it; each update then writes the chosen place into the form and enables
 * the create button only while a position is known. Creating reads the chosen kind and place,
 * hides the form and hands both to the factory of that kind.
 */
#include "map2d/windows/CreationWindow.h"

#include "charts/IChart.h"
#include "charts/IChartElementFactory.h"
#include "foundation/text/strings.h"
#include "graphics/skin/looks.h"
#include "gui/comboBox.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"

using namespace irr;

constexpr int gap = 5;
// Kind, caption, two check boxes, three lines of position and two buttons: 1 + 1 + 2 + 3 + 2.
constexpr int rowCount = 9;

CreationWindow::~CreationWindow() {
    if (window_) removeWithFocus(*scene_.context.device->getGUIEnvironment(), *window_);
}

void CreationWindow::open(ChartPosition marked) {
    // listKinds() asks the chart for its factories, so the form can't be built without one.
    if (!scene_.context.chart) return;
    if (!window_) build();
    marked_ = marked;
    choosePlace(true);
    window_->setVisible(true);
    window_->getParent()->bringToFront(window_.get());
}

void CreationWindow::update() {
    if (!window_ || !window_->isVisible()) return;
    const std::optional<ChartPosition> position = getPosition();
    const auto degrees = [](double value) { return convertStringToWString(roundToString(value, 4)); };
    const std::wstring place =
        position ? degrees(position->longitude) + L"° E\n" + degrees(position->latitude) + L"° N"
                 : L"n/A\nn/A";
    // The text is set only when it differs from what is shown, as this runs every frame.
    if (const std::wstring text = L"Position:\n" + place; text != position_->getText())
        position_->setText(text.c_str());
    create_->setEnabled(position.has_value());
}

void CreationWindow::hide() {
    if (window_) window_->setVisible(false);
}

void CreationWindow::build() {
    const Context& context = scene_.context;
    gui::IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    const int rowHeight = context.getRecommendedButtonHeight();
    const core::dimension2di size(3 * context.getRecommendedButtonWidth(), rowCount * (rowHeight + gap));
    window_ = hold(gui.addWindow({core::vector2di(scene_.sizes.screen - size) / 2, size}));
    makeBare(*window_);

    // Each call takes the next place from the top, and `top` lives on in the lambda, so the order
    // of the calls below is the order on the screen. With rows of 40 pixels the window is 9 * 45 =
    // 405 high; seven places with six gaps, starting at 10, end at 400.
    auto nextRows = [&, side = rowHeight / 3, top = 2 * gap](int rows = 1) mutable {
        const core::recti place(side, top, size.Width - side, top + rows * rowHeight);
        top = place.LowerRightCorner.Y + gap;
        return place;
    };
    gui::IGUIWindow* const parent = window_.get();
    kinds_ = addIndentedComboBox(gui, nextRows(), parent);
    addText(gui, L"Create at:", nextRows(), parent);
    atMarked_ = gui.addCheckBox(true, nextRows(), parent, -1, L"marked position");
    atAircraft_ = gui.addCheckBox(false, nextRows(), parent, -1, L"current aircraft's position");
    position_ = addText(gui, L"", nextRows(3), parent);
    create_ = gui.addButton(nextRows(), parent, looks::Confirmation, L"Create");
    close_ = gui.addButton(nextRows(), parent, looks::Cancellation, L"Close");
    listKinds();
}

/// Waypoints first: they are what most pilots add.
void CreationWindow::listKinds() {
    // The type goes along as item data, because an item's index says nothing about it: waypoints
    // come first, and types without a factory are left out.
    const auto add = [&](int type) {
        if (const auto* factory = scene_.context.chart->getChartElementFactory(IChartElement::Type(type)))
            kinds_->addItem(factory->getName().c_str(), static_cast<u32>(type));
    };
    add(IChartElement::WAYPOINT);
    for (int type = 0; type < IChartElement::typeCount; ++type)
        if (type != IChartElement::WAYPOINT) add(type);
    kinds_->setMaxSelectionRows(IChartElement::typeCount);
}

void CreationWindow::choosePlace(bool marked) {
    atMarked_->setChecked(marked);
    atAircraft_->setChecked(!marked);
}

std::optional<ChartPosition> CreationWindow::getPosition() const {
    return atMarked_->isChecked() ? marked_ : findOwnPosition(*scene_.context.sensorManager);
}

void CreationWindow::processEvent(const SEvent::SGUIEvent& event) {
    if (!window_) return;
    if (event.EventType == gui::EGET_CHECKBOX_CHANGED) {
        // The box has already changed when the event arrives. Ticking one clears the other, and
        // clearing one ticks the other, so exactly one stays ticked.
        if (event.Caller == atMarked_) choosePlace(atMarked_->isChecked());
        if (event.Caller == atAircraft_) choosePlace(!atAircraft_->isChecked());
    } else if (event.EventType == gui::EGET_BUTTON_CLICKED) {
        if (event.Caller == close_) hide();
        if (event.Caller == create_) create();
    }
}

void CreationWindow::create() {
    IChart* const chart = scene_.context.chart;
    // A negative selection means that no kind is chosen.
    if (!chart || kinds_->getSelected() < 0) return;
    const auto type = static_cast<IChartElement::Type>(kinds_->getItemData(kinds_->getSelected()));
    const IChartElementFactory* const factory = chart->getChartElementFactory(type);
    // Asked for again, since the aircraft's position may have been lost after the last update.
    const std::optional<ChartPosition> position = getPosition();
    if (!factory || !position) return;
    hide();
    factory->edit(scene_.context, *chart, true, 0, &*position);
}
