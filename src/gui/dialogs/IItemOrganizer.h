#pragma once

#include <string>
#include <vector>

class ILanguagePhrases;

/// What a file chooser browses: folders of items, one of which is the current one, and places to start from.
/// Names and paths are the organizer's own bytes, mostly UTF-8.
class IItemOrganizer {
public:
    struct Item {
        bool isFolder;
        std::string name;
        std::vector<std::wstring> fieldTexts;  // one for each label, the first is the name
        unsigned index;                        // in the folder's listing
    };
    struct Place {
        std::wstring name;
        std::string path;
    };

    virtual ~IItemOrganizer() = default;

    /// Translates labels and places.
    virtual void setLanguage(const ILanguagePhrases& phrases) = 0;
    /// Titles of the columns; there is at least one.
    virtual const std::vector<std::wstring>& getItemFieldLabels() const = 0;
    virtual const std::vector<Place>& getPlaces() const = 0;

    // The current folder

    virtual const std::string& pwd() const = 0;
    /// False when the folder can't be entered; all stays as it was then.
    virtual bool cd(const std::string& path) = 0;
    virtual bool mkdir(const std::string& name) = 0;
    virtual bool doesExist(const std::string& name) const = 0;

    /// Folders first, both kinds sorted by a field. Valid until the next cd().
    virtual std::vector<const Item*> ls(unsigned field, bool ascending) const = 0;

    // Paths

    /// Of a name in the current folder.
    virtual std::string getAbsolutePath(const std::string& name) const = 0;
    /// What separates the folders of a path.
    virtual char getPathDelimeter() const = 0;
};
