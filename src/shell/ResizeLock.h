#pragma once

#include "shell/Context.h"

/// Holds the context's resize lock for as long as it lives.
class ResizeLock {
public:
    explicit ResizeLock(Context& context) : context_(context) { context_.grabResizeLock(); }
    ~ResizeLock() { context_.dropResizeLock(); }
    ResizeLock(const ResizeLock&) = delete;
    ResizeLock& operator=(const ResizeLock&) = delete;

private:
    Context& context_;
};
