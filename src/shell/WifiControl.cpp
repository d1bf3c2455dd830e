#include "shell/WifiControl.h"

#include "gui/CMBox.h"

void WifiControl::gotoWifiSettings() {
    new CMBox(device_, L"Not supported on your operating system.\nPlease go to wifi settings manually.",
              0.75f, 0.75f, L"OK");
}
