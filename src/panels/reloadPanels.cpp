/*
 * Shows the wait notice first, then has the panel manager rebuild everything from a freshly read
 * configuration.
 */
#include "panels/reloadPanels.h"

#include "foundation/text/IniFile.h"
#include "gui/guiUtilities.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

void reloadPanels(Context& context) {
    showPleaseWait(*context.device);
    context.panelManager->reload(IniFile(context.getPath("data/config.ini")));
}
