#pragma once

class Context;

/// Makes all panels anew from data/config.ini, so that they take up what has changed around them. That
/// deletes the menu, too; see PanelManager for when.
void reloadPanels(Context& context);
