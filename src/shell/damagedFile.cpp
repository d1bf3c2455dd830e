/*
 * Builds one message from the path, which has to be UTF-8, and logs it before the box is shown.
 */
#include "shell/damagedFile.h"

#include "foundation/files/Logger.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"

void tellOfDamagedFile(irr::IrrlichtDevice& device, const std::string& path) {
    const std::string text = "A file of the program is missing or damaged:\n" + path;
    writeLog(text + "\n");
    showMessageBox(device, convertUtf8ToWString(text));
}
