#pragma once

class BackgroundLibrary;
class Context;

/// Computes the coarser levels of each vendor whose folder has a "dirty.ini" that asks for it, behind a
/// progress screen. What the user cancels stays marked. True when files have changed: load the sets anew.
bool syncDirtyBackgrounds(Context& context, const BackgroundLibrary& library);
