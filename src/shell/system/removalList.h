#pragma once

class DataLocations;

/// At the start, before anything opens them: the files in the program's own data/ that "data/remList.txt"
/// names. An earlier version may have left it.
void removeListedFiles(const DataLocations& locations);
