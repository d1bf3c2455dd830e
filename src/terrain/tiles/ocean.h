#pragma once

/// Whether the node of the world's tree with that id has no terrain: it is all sea, or outside the world.
bool isAllOcean(unsigned id);
