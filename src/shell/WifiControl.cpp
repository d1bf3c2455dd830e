/*
 * Leaves the network settings to the user and only says so in a message box.
 */
#include "shell/WifiControl.h"

#include "gui/CMBox.h"

void WifiControl::gotoWifiSettings() {
    showMessageBox(device_, L"Not supported on your operating system.\nPlease go to wifi settings manually.");
}
