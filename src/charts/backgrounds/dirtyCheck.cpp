#include "charts/backgrounds/dirtyCheck.h"

#include <cstdio>
#include <filesystem>
#include <optional>

#include "charts/backgrounds/mipMaps.h"
#include "foundation/files/Logger.h"
#include "foundation/files/disk.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/ProgressDialog.h"

/// False when the disk doesn't take the new pictures. Nothing when the user has cancelled.
static std::optional<bool> syncBehindProgressScreen(Context& context, const BackgroundLibrary::Group& group) {
    ProgressDialog dialog(context);
    dialog.takeOverScreen();
    bool isCancelled = false;
    const bool done =
        bgSync(group, *context.device->getVideoDriver(), [&](const std::wstring& text, double progress) {
            return isCancelled = dialog.renderAll(text.c_str(), progress, true);
        });
    if (isCancelled) return std::nullopt;
    showPleaseWait(*context.device);
    return done;
}

constexpr char tooLittleRoom[] = "tooLittleRoom";  // in bytes

/// An attempt takes long, so one that has failed is repeated only with clearly more room.
static bool isWorthAnAttempt(const IniFile& marker, const std::string& folder) {
    const std::string before = marker.get("", tooLittleRoom);
    return before.empty() || hasRoomFor(convertStringTo<std::uint64_t>(before), folder);
}

bool syncDirtyBackgrounds(Context& context, const BackgroundLibrary& library) {
    bool changed = false;
    for (const auto& [vendor, group] : library.getGroups()) {
        const std::string markerPath = group.front().getFolderPath() + "dirty.ini";
        IniFile marker(markerPath);
        const bool dirty = marker.getFlag("", "dirty");
        writeLog("dfile: " + markerPath + "\ndirty: " + (dirty ? "1\n" : "0\n"));
        if (!dirty || !isWorthAnAttempt(marker, group.front().getFolderPath())) continue;

        std::printf("Dirty flag found...\n");
        changed = true;  // the former common set goes first, whatever happens then
        const auto done = syncBehindProgressScreen(context, group);
        if (!done) break;
        marker.set("", "dirty", *done ? "0" : "1");
        std::error_code error;
        const auto disk = std::filesystem::space(group.front().getFolderPath(), error);
        marker.set("", tooLittleRoom, *done || error ? "" : std::to_string(disk.available));
        if (!marker.save(markerPath)) writeLog("Couldn't write " + markerPath + "\n");
    }
    return changed;
}
