#include "app/menu/PlaybackWindow.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "graphics/skin/Skin.h"
#include "gui/toolkit/BeautifulCheckBox.h"
#include "gui/toolkit/Slider.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/SensorManager.h"
#include "shell/Context.h"

using namespace irr;

constexpr float lowestSpeed = 0.25f, highestSpeed = 64;

void PlaybackWindow::open() {
    const MenuWindow& window = window_.emplace(context_, 20, 2, MenuWindow::Place::Bottom);
    slider_ = new Slider(*context_.device->getGUIEnvironment(), window.getElement(),
                         window.getCell(0, 0, 0.8), [this](float position) { seek(position); });
    addLoopBox(window.getCell(0, 0.8, 1));

    stateButtons_ = {window.addButton(L"Play", window.getCell(1, 0, 0.16)),
                     window.addButton(L"Pause", window.getCell(1, 0.16, 0.32)),
                     window.addButton(L"Stop", window.getCell(1, 0.32, 0.48))};
    slower_ = window.addButton(L"-", window.getCell(1, 0.48, 0.575));
    speed_ = window.addText(L"", window.getCell(1, 0.575, 0.705));
    faster_ = window.addButton(L"+", window.getCell(1, 0.705, 0.8));
    close_ = window.addCloseButton(window.getCell(1, 0.8, 1));
    showSpeed();
    update();
}

void PlaybackWindow::addLoopBox(const core::recti& cell) const {
    gui::IGUIEnvironment* const gui = context_.device->getGUIEnvironment();
    SensorManager& sensors = *context_.sensorManager;
    auto* const box = new BeautifulCheckBox(gui, L"Loop", {.centerV = true},
                                            {.parent = &window_->getElement(), .rectangle = cell});
    box->setChecked(sensors.getPlaybackLoop());
    box->setOnClickCallback([gui, box, &sensors](IAggregatableGUIElement*) {
        sensors.setPlaybackLoop(box->isChecked());
        gui->setFocus(nullptr);
    });
}

void PlaybackWindow::update() const {
    if (!window_) return;
    const SensorManager& sensors = *context_.sensorManager;
    const ISeekableSensor* const player = sensors.getPrimarySeekableSensor();
    slider_->setEnabled(player);
    slider_->setPosition(player ? player->getPlayPosition() : 0);
    for (gui::IGUIButton* const button : stateButtons_) button->setID(-1);
    stateButtons_[sensors.getPlaybackState()]->setID(context_.skin->getButtonStyle("greenNormal"));
}

void PlaybackWindow::processEvent(const SEvent& event) {
    const gui::IGUIElement* const clicked = window_ ? window_->takeClick(event) : nullptr;
    if (!clicked) return;
    for (const auto state : {SensorManager::PLAYING, SensorManager::PAUSED, SensorManager::AT_START})
        if (clicked == stateButtons_[state]) context_.sensorManager->setPlaybackState(state);
    if (clicked == slower_) changeSpeed(0.5f);
    if (clicked == faster_) changeSpeed(2);
    if (clicked == close_) close();
}

void PlaybackWindow::seek(float position) const {
    SensorManager& sensors = *context_.sensorManager;
    // A stopped recording would go back to its start at once.
    if (sensors.getPlaybackState() == SensorManager::AT_START)
        sensors.setPlaybackState(SensorManager::PAUSED);
    if (ISeekableSensor* const player = sensors.getPrimarySeekableSensor()) player->setPlayPosition(position);
}

void PlaybackWindow::changeSpeed(float factor) const {
    SensorManager& sensors = *context_.sensorManager;
    sensors.setPlaybackSpeed(std::clamp(sensors.getPlaybackSpeed() * factor, lowestSpeed, highestSpeed));
    showSpeed();
}

void PlaybackWindow::showSpeed() const {
    speed_->setText((convertToWString(context_.sensorManager->getPlaybackSpeed()) + L"×").c_str());
}
