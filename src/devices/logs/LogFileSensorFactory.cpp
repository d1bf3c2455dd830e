#include "devices/logs/LogFileSensorFactory.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <iostream>
#include <utility>

#include "devices/logs/LogFileForwarderFactory.h"
#include "devices/logs/LogFileSensor.h"
#include "foundation/files/files.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "sensors/records/allDataTypes.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"
#include "shell/prompts.h"

static bool isLogFile(const std::string& name) {
    return !isHidden(name) && convertStringToUpper(name).ends_with(".DAT");
}

std::vector<std::string> findLogFiles(const std::string& folder) {
    std::vector<std::pair<std::filesystem::file_time_type, std::string>> files;
    const auto add = [&files](const std::string& path) {
        std::error_code error;
        if (std::string name = stripDir(path); isLogFile(name))
            files.emplace_back(std::filesystem::last_write_time(path, error), std::move(name));
    };
    runForAllFiles(folder, add, false);
    std::ranges::sort(files, std::greater());
    std::vector<std::string> names;
    for (auto& [time, name] : files) names.push_back(std::move(name));
    return names;
}

LogFileSensorFactory::LogFileSensorFactory(Context& context, ISensorHost& host)
    : NamedSensorFactory(getAllDataTypes(), name), context_(context), host_(host) {}

void LogFileSensorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    path_ = context_.getPath("Logs/" + ini.get(section, "fileName"));
    const std::string& level = ini.get(section, "level");
    warning_ = level == "GOOD"          ? ISensor::GOOD
               : level == "MAYBE_WRONG" ? ISensor::MAYBE_WRONG
                                        : ISensor::WRONG;
    if (!fileExist(path_)) std::cout << "ERROR: File " << path_ << " does not exist.\n";
}

bool LogFileSensorFactory::setup(IniFile& ini, const std::string& section) {
    const std::string folder = context_.getPath("Logs/");
    std::string choices;
    for (const std::string& file : findLogFiles(folder)) choices += (choices.empty() ? "" : ";") + file;
    if (choices.empty()) {
        tellAndWait(context_, L"There is no recorded flight in\n" + convertUtf8ToWString(folder) +
                                  L"\nSetup, Forwarding, Add LogFile records one.");
        return false;
    }
    const std::vector<IniEntry> entries = {
        {"fileName", L"Choose LogFile: ", choices, IniEntry::ONE_OF},
        {"level", L"Warning level indication: ", "WRONG;MAYBE_WRONG;GOOD", IniEntry::ONE_OF},
        {"folder", L"Folder: ", folder, IniEntry::NOT_EDITABLE}};
    return IniEditor(context_, section, entries, "Forwarding.hti").run(ini);
}

std::unique_ptr<ISensor> LogFileSensorFactory::Create() {
    LogFileForwarderFactory::finishRecordings(*context_.sensorManager);
    return std::make_unique<LogFileSensor>(host_, *context_.sensorManager, path_, warning_);
}
