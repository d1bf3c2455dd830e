#pragma once

#include <string>

class DataLocations;

// A kind of data, such as "Terrain/", on its way to another data folder. The copy is made under a random name
// and gets its place only when data/data.ini has it. Until then, and until all of them are there, the
// originals stay. Each step can wait for the disk on which it must be done: whatever happens meanwhile, a
// whole set of the files is in use.

/// Makes the folder for the copy in the data folder `to`. Empty when it can't be written or noted.
std::string beginMove(const DataLocations& locations, const std::string& kind, const std::string& to);

/// The data lie in the folder `to` from now on: what `copy` holds, or with "" what is there already. With
/// `removesOriginals` those go at the first start that finds each of them in use at the new place.
[[nodiscard]] bool completeMove(DataLocations& locations, const std::string& kind, const std::string& to,
                                const std::string& copy, bool removesOriginals);

/// Takes every move as far as it gets with the disks that are there.
void finishMoves(const DataLocations& locations);
