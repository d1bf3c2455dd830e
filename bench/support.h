#pragma once

#include "foundation/irrlicht.h"

/// The window that all benchmarks share, 1280 × 720. Null without a display.
irr::IrrlichtDevice* benchWindow();

// Each thread counts for itself: what the others do holds up no frame.

/// Calls of operator new and of OpenGL's drawing so far, libraries included.
extern thread_local long allocations;
extern thread_local long irrlichtAllocations;  // those of them that Irrlicht itself made
extern thread_local long drawCalls;

/// Files opened so far, but not those in which the system tells of the machine, such as of its battery.
extern thread_local long openedFiles;
