#include "charts/backgrounds/dirtyCheck.h"

#include <algorithm>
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

constexpr char neededRoom[] = "neededRoom";  // in bytes

/// An attempt takes long, so one that has failed is repeated only with more room.
static bool isWorthAnAttempt(const IniFile& marker, const std::string& folder) {
    const std::string bytes = marker.get("", neededRoom);
    return bytes.empty() || hasRoomFor(convertStringTo<std::uint64_t>(bytes), folder);
}

static std::string findNeededRoom(const std::string& folder) {
    constexpr std::uint64_t more = 4 << 20;
    std::error_code error;
    const std::uint64_t available = std::filesystem::space(folder, error).available;
    return error ? "" : std::to_string(std::max(available, roomForSettings) - roomForSettings + more);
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
        marker.set("", neededRoom, *done ? "" : findNeededRoom(group.front().getFolderPath()));
        if (!marker.save(markerPath)) writeLog("Couldn't write " + markerPath + "\n");
    }
    return changed;
}
