#pragma once

#include "gui/guiUtilities.h"
#include "shell/IProgressCallback.h"

/// For what takes a while after the start: tells the user to wait.
class StdProgressCallback : public IProgressCallback {
public:
    explicit StdProgressCallback(irr::IrrlichtDevice& device) : device_(device) {}
    void nextStep() override { showPleaseWait(device_); }

private:
    irr::IrrlichtDevice& device_;
};
