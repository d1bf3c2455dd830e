#include "panels/reloadPanels.h"

#include "foundation/text/IniFile.h"
#include "foundation/text/LanguageManager.h"
#include "gui/guiUtilities.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

void reloadPanels(Context& context) {
    static const ConstantLanguagePhrases defaultPhrases{{L"PLEASE_WAIT", L"Please wait..."}};
    showState(*context.device, lmgr->getPhrases()->getPhrase(L"PLEASE_WAIT", &defaultPhrases));
    context.panelManager->reload(IniFile(context.getPath("data/config.ini")));
}
