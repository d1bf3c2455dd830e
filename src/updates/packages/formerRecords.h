#pragma once

class DataLocations;

/// Earlier versions kept the records of packages in data/Packages, and lists and marks in the data folders.
/// Each record moves to the first disk that has all files of its package; the rest goes.
void takeFormerRecords(const DataLocations& locations);
