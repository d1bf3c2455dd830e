#include "charts/backgrounds/dirtyCheck.h"

#include <cstdio>

#include "charts/backgrounds/mipMaps.h"
#include "foundation/files/Logger.h"
#include "foundation/text/IniFile.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/ProgressDialog.h"

static bool syncBehindProgressScreen(Context& context, const BackgroundLibrary::Group& group) {
    ProgressDialog dialog(context);
    dialog.takeOverScreen();
    const bool done = bgSync(group, *context.device->getVideoDriver(),
                             [&dialog](const std::wstring& text, double progress) {
                                 return dialog.renderAll(text.c_str(), progress, true);
                             });
    if (done) showPleaseWait(*context.device);
    return done;
}

bool syncDirtyBackgrounds(Context& context, const BackgroundLibrary& library) {
    bool changed = false;
    for (const auto& [vendor, group] : library.getGroups()) {
        const std::string markerPath = group.front().getFolderPath() + "dirty.ini";
        IniFile marker(markerPath);
        const bool dirty = marker.getFlag("", "dirty");
        writeLog("dfile: " + markerPath + "\ndirty: " + (dirty ? "1\n" : "0\n"));
        if (!dirty) continue;

        std::printf("Dirty flag found...\n");
        changed = true;  // the former common set goes first, whatever happens then
        if (!syncBehindProgressScreen(context, group)) break;
        marker.set("", "dirty", "0");
        if (!marker.save(markerPath)) writeLog("Couldn't write " + markerPath + "\n");
    }
    return changed;
}
