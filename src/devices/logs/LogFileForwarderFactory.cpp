#include "devices/logs/LogFileForwarderFactory.h"

#include <algorithm>
#include <filesystem>
#include <optional>

#include "devices/SensorRecords.h"
#include "devices/logs/LogFileForwarder.h"
#include "foundation/Counted.h"
#include "foundation/files/disk.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/EditType.h"
#include "gui/Question.h"
#include "gui/dialogs/inputWindow.h"
#include "gui/guiUtilities.h"
#include "panels/PanelManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/allDataTypes.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

/// Calls `accept` now, later or never.
using NameCheck = std::function<void(const std::wstring& name, std::function<void()> accept)>;

/// Nothing when the user cancels.
static std::optional<std::wstring> askForName(Context& context, const std::string& folder,
                                              const std::wstring& proposal, const NameCheck& check) {
    const std::wstring prompt =
        L"Please enter the new logfile name (characters: 0-9,A-Z,a-z,-,_):\n(Folder: " +
        convertUtf8ToWString(folder) + L")";
    IGUIEnvironment& gui = *context.device->getGUIEnvironment();
    const InputWindow input = addInputWindow(gui, nullptr, {.title = prompt, .ok = L"Ok", .text = proposal});
    const auto window = hold(input.window);
    input.editBox->setID(DESTINATION_EDIT);
    // The prompt has up to four lines: it gets all the room above the box.
    const core::recti box = input.editBox->getRelativePosition();
    input.title->setRelativePosition(
        {box.UpperLeftCorner.X, 0, box.LowerRightCorner.X, box.UpperLeftCorner.Y});
    context.eventReceiver->setBackButton(input.cancelButton);

    bool isOpen = true;
    std::optional<std::wstring> name;
    const auto processEvent = [&](const SEvent& event) {
        if (event.EventType != EET_GUI_EVENT) return;
        const auto isClicked = [&event](const IGUIElement* button) {
            return event.GUIEvent.EventType == EGET_BUTTON_CLICKED && event.GUIEvent.Caller == button;
        };
        const bool isEntered = isClicked(input.okButton) || event.GUIEvent.EventType == EGET_EDITBOX_ENTER;
        const std::wstring entered = input.editBox->getText();
        if (isEntered && !entered.empty()) check(entered, [&name, entered] { name = entered; });
        isOpen = !name && !isClicked(input.cancelButton);
    };
    runModalLoop(context, {.isOpen = [&isOpen] { return isOpen; },
                           .processEvent = processEvent,
                           .update = [&input] { input.okButton->setEnabled(*input.editBox->getText()); },
                           .renderBehind = [&context] { context.panelManager->Render(); },
                           .background = context.skin->getBackgroundColor()});
    removeWithFocus(gui, *window);
    return name;
}

static std::string makeFileName(const std::wstring& entered) {
    const auto isForbidden = [](char c) {
        return !(c == '-' || (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'));
    };
    std::string name = convertWStringToUtf8String(entered);
    std::ranges::replace_if(name, isForbidden, '_');
    return name + ".dat";
}

std::wstring LogFileForwarderFactory::findFreeName(const std::string& folder) const {
    const auto isTaken = [&](const std::wstring& name) {
        const std::string path = folder + makeFileName(name);
        return isThere(path) || isBeingWritten(path);  // a slow disk may not have it yet
    };
    const std::wstring first = L"Logfile";
    std::wstring name = first;
    for (int i = 2; isTaken(name); ++i) name = first + L"-" + convertToWString(i);
    return name;
}

void LogFileForwarderFactory::finishRecordings(const SensorManager& sensors) {
    for (std::size_t i = 0; i < sensors.getForwarderFactoryCount(); ++i)
        if (auto* const factory = dynamic_cast<LogFileForwarderFactory*>(&sensors.getForwarderFactory(i)))
            std::erase_if(factory->writers_, [](const auto& writer) { return writer.use_count() == 1; });
}

/// The path may be spelled otherwise.
bool LogFileForwarderFactory::isBeingWritten(const std::string& path) const {
    return std::ranges::any_of(writers_, [&path](const auto& writer) {
        std::error_code error;
        return !writer->isDone() &&
               (writer->getPath() == path || std::filesystem::equivalent(writer->getPath(), path, error));
    });
}

bool LogFileForwarderFactory::setup() {
    const std::string folder = context_.getPath("Logs/");
    Question replacement;  // before a flight is lost
    const auto check = [&](const std::wstring& name, std::function<void()> accept) {
        const std::string file = makeFileName(name);
        const std::wstring caption = convertUtf8ToWString(file);
        if (isBeingWritten(folder + file))
            showMessageBox(*context_.device, caption + L" is being recorded.\nPlease enter another name.");
        else if (isThere(folder + file))
            replacement.ask(*context_.device,
                            {caption + L" holds another recording. Replace it?", L"Replace", L"Cancel"},
                            std::move(accept));
        else
            accept();
    };
    const std::optional<std::wstring> name = askForName(context_, folder, findFreeName(folder), check);
    if (!name) return false;
    path_ = folder + makeFileName(*name);
    sources_.clear();
    for (const ISensorData::Type type : getAllDataTypes())
        if (ISensor* const source = context_.sensorManager->getDefaultSensor(type)) sources_[type] = source;
    return true;
}

std::unique_ptr<ISensorForwarder> LogFileForwarderFactory::Create() {
    std::erase_if(writers_, [](const auto& writer) { return writer->isDone(); });
    auto recording = std::make_unique<LogFileForwarder>(host_, path_, sources_);
    writers_.push_back(recording->getWriter());
    return recording;
}
