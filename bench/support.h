#pragma once

#include <atomic>

#include "foundation/irrlicht.h"

/// The window that all benchmarks share, 1280 × 720. Null without a display.
irr::IrrlichtDevice* benchWindow();

/// Calls of operator new and of OpenGL's drawing so far, libraries included.
extern std::atomic<long> allocations;
extern std::atomic<long> irrlichtAllocations;  // those of them that Irrlicht itself made
extern std::atomic<long> drawCalls;

/// Files opened so far, but not those in which the system tells of the machine, such as of its battery.
extern std::atomic<long> openedFiles;
