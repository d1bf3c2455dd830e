#pragma once

#include <string>

#include "foundation/text/IniFile.h"

/// The folder of the user's own elements, with e-1.ini, e-2.ini and so on for the ids -1, -2 and so on. Each
/// change is one rename, so that neither a power cut nor a full disk loses an element or leaves a gap.
/// What answers false has changed nothing.
class CustomElementFiles {
public:
    /// The folder ends with '/' and needn't exist.
    explicit CustomElementFiles(std::string folder) : folder_(std::move(folder)) {}

    /// Empty when the file can't be read.
    IniFile read(int id) const { return IniFile(getPath(id)); }

    /// A file that has this name already couldn't be loaded, or lies behind a gap: it is kept under another.
    [[nodiscard]] bool add(int id, const IniFile& content) const;
    [[nodiscard]] bool replace(int id, const IniFile& content) const { return content.save(getPath(id)); }
    /// The file of the last id takes the place.
    [[nodiscard]] bool remove(int id, int lastId) const;

private:
    std::string getPath(int id) const;

    const std::string folder_;
};
