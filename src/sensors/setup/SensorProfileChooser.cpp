#include "sensors/setup/SensorProfileChooser.h"

#include <algorithm>
#include <cmath>

#include "foundation/text/IniFile.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/BeautifulGUIImage.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/ScrollBar.h"
#include "gui/toolkit/StaticText.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/sensorSettings.h"
#include "shell/Context.h"
#include "shell/modalLoop.h"
#include "shell/prompts.h"

using namespace irr;
using namespace gui;

/// Pixels of the screen as it is now.
struct SensorProfileChooser::Layout {
    explicit Layout(const Context& context)
        : width(context.getScreenWidth()),
          height(context.getScreenHeight()),
          row(context.getRecommendedButtonHeight()) {
        const double root = getScreenRoot(*context.device->getVideoDriver());
        margin = static_cast<s32>(std::lround(0.01 * root));
        columns = std::max(1, (width - 2 * margin) / static_cast<s32>(std::lround(0.25 * root)));
    }

    core::recti title() const { return {margin, margin, width - margin, margin + row}; }
    core::recti list() const { return {margin, 2 * margin + row, width - margin, height - 2 * margin - row}; }
    /// In the lowest row, between two tenths of the width.
    core::recti button(s32 from, s32 to) const {
        return {from * width / 10, height - margin - row, to * width / 10, height - margin};
    }
    float cellWidth() const { return static_cast<float>(width - 2 * margin) / static_cast<float>(columns); }

    s32 width, height, row, margin, columns;
};

static void showBox(const Context& context, const std::wstring& text, const wchar_t* button = L"OK") {
    new CMBox(*context.device, text, 0.75f, 0.75f, button);
}

SensorProfileChooser::SensorProfileChooser(Context& context, const SensorManager& sensors)
    : context_(context), sensors_(sensors) {}

bool SensorProfileChooser::chooseSensorConfigOverride(IniFile& settings) {
    running_ = true;
    hasChosen_ = false;
    open(settings);
    runModalLoop(context_, {.isOpen = [this] { return running_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); },
                            .update = [&] { chooseTappedCell(settings); },
                            .OnScreenChanged =
                                [&] {
                                    close();
                                    open(settings);
                                }});
    showPleaseWait(*context_.device);  // sensors may take a while to start
    close();
    return hasChosen_;
}

void SensorProfileChooser::open(const IniFile& settings) {
    const Layout layout(context_);
    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    window_ = gui.addWindow({0, 0, layout.width, layout.height}, true);
    makeBare(*window_);
    addText(gui, L"Please select your sensor configuration profile:", layout.title(), window_)
        ->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    addButtons(layout, getSensorCount(settings) != 1);
    addList(layout);
}

void SensorProfileChooser::close() {
    if (window_) removeWithFocus(*context_.device->getGUIEnvironment(), *window_);
    window_ = nullptr;
    cells_.clear();
    websiteBox_ = nullptr;
}

void SensorProfileChooser::addButtons(const Layout& layout, bool hasLastSettings) {
    IGUIEnvironment& gui = *context_.device->getGUIEnvironment();
    useLast_ =
        hasLastSettings ? gui.addButton(layout.button(1, 4), window_, -1, L"Use Last Settings") : nullptr;
    help_ = gui.addButton(layout.button(hasLastSettings ? 6 : 1, 9), window_, -1, L"Help");
}

void SensorProfileChooser::addList(const Layout& layout) {
    IGUIEnvironment* gui = context_.device->getGUIEnvironment();
    const float rowSpace = layout.cellWidth() / static_cast<float>(layout.list().getHeight());
    const float cellSpace = 1 / static_cast<float>(layout.columns);
    auto* list = new AggregateGUIElement(gui, Strip::ScrollingColumn, {.space = 0.98f, .id = looks::Clear});
    const auto addGap = [&] { list->addSubElement(new EmptyGUIElement(gui, {.space = 0.1f * rowSpace})); };

    addGap();
    const auto& profiles = sensors_.getSensorConfigOverrides();
    for (std::size_t i = 0; i < profiles.size();) {
        auto* row = new AggregateGUIElement(gui, Strip::Row, {.space = rowSpace, .id = looks::ActiveClear});
        for (s32 column = 0; column < layout.columns; ++column, ++i) {
            if (i < profiles.size()) {
                cells_.push_back(addCell(*profiles[i], layout));
                row->addSubElement(cells_.back().element);
            } else {
                row->addSubElement(new EmptyGUIElement(gui, {.space = cellSpace}));
            }
        }
        list->addSubElement(row);
        addGap();
    }
    addGap();

    auto* bar = new ScrollBar(gui, Axis::Vertical, {.space = 0.02f, .id = looks::ScrollBar});
    bar->linkToScrollable(list);
    new AggregateGUIElement(gui, Strip::Row,
                            {.id = looks::Clear, .parent = window_, .rectangle = layout.list()}, {list, bar});
}

SensorProfileChooser::Cell SensorProfileChooser::addCell(IConfigOverride& profile, const Layout& layout) {
    IGUIEnvironment* gui = context_.device->getGUIEnvironment();
    video::ITexture* icon = profile.getIcon();
    if (!icon) icon = context_.getPicture("media/gear.png");
    constexpr float iconSpace = 3.6f, nameSpace = 2.1f, detailsSpace = 1.5f;
    const float nameHeight = layout.cellWidth() * nameSpace / (iconSpace + nameSpace + detailsSpace);
    const core::dimension2di namePlace(s32(layout.cellWidth()), s32(nameHeight));
    const std::wstring name = makeFittingText(profile.getName(), namePlace, *gui->getSkin()->getFont(), true);
    IGUIElement* details = gui->addButton({}, nullptr, -1, L"More Details");
    auto* cell = new AggregateGUIElement(
        gui, Strip::Column,
        {.space = 1 / static_cast<float>(layout.columns), .activable = true, .id = looks::ActiveClear},
        {new BeautifulGUIImage(gui, *context_.drawer, icon,
                               {.space = iconSpace, .maintainAspectRatio = true}),
         new BeautifulGUIText(gui, name.c_str(), {.centerH = true}, {.space = nameSpace}),
         new AggregatableGUIElementAdapter(
             gui, details, {.space = detailsSpace, .aspectRatio = 4, .maintainAspectRatio = true})});
    return {profile, cell, details};
}

void SensorProfileChooser::processEvent(const SEvent& event) {
    if (event.EventType != EET_GUI_EVENT) return;
    const IGUIElement* caller = event.GUIEvent.Caller;
    if (websiteBox_ && caller == websiteBox_) {
        if (event.GUIEvent.EventType == EGET_MESSAGEBOX_NO)
            context_.gotoURL(websiteProfile_->getWebsiteURL());
        websiteBox_ = nullptr;
    }
    if (event.GUIEvent.EventType != EGET_BUTTON_CLICKED || !caller) return;
    if (caller == useLast_) running_ = false;
    if (caller == help_)
        showBox(context_,
                L"Here you can select the most common sensor configuration profiles.\nIn case you need a "
                L"more sophisticated configuration (e.g. combinations of multiple sensor data sources, more "
                L"configuration parameters, etc..) please select \"Custom\" and set up your configuration in "
                L"the Advanced Sensor Setup.");
    const auto cell = std::ranges::find(cells_, caller, &Cell::details);
    if (cell != cells_.end()) showDetails(cell->profile);
}

void SensorProfileChooser::showDetails(const IConfigOverride& profile) {
    if (!profile.isApplicableWebsiteURL()) return showBox(context_, profile.getDescription());
    const int plain = context_.skin->getButtonStyle("stdNormal");  // neither is a refusal
    websiteBox_ = new CMBox(*context_.device, profile.getDescription(), 0.75f, 0.75f, L"Ok",
                            profile.getWebsiteButtonLabel().c_str(), plain, plain);
    websiteProfile_ = &profile;
}

void SensorProfileChooser::chooseTappedCell(IniFile& settings) {
    const auto cell = std::ranges::find_if(cells_, [](const Cell& each) { return each.element->isActive(); });
    if (cell == cells_.end()) return;
    cell->element->setActive(false, false);
    window_->setVisible(false);  // so that the profile's own dialogs can be used
    apply(cell->profile, settings);
    window_->setVisible(true);
}

/// The profile works on a copy: of what it leaves behind when it is cancelled nothing may be used. In flight
/// a finger slips, so a receiver that has worked goes only after a question; a no leads back to the
/// instruments.
void SensorProfileChooser::apply(IConfigOverride& profile, IniFile& settings) {
    IniFile changed = settings;
    if (!profile.OnConfigChosen(changed)) return;
    running_ = false;
    enum { Keep, Replace };  // in this order: a second tap where the tile was must not replace it
    if (sensors_.wouldLoseReceiver(changed) &&
        startChooseFromListDialog(context_, L"Your receiver has told your position. Replace it?",
                                  {L"Keep it", L"Replace"}, false) != Replace)
        return;
    hasChosen_ = true;
    settings = std::move(changed);
    if (!settings.save(context_.getPath("data/config.ini")))
        showBox(context_, L"Your choice could not be saved. It counts until you close Aurilon.");
}
