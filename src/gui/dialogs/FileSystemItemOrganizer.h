#pragma once

#include <cstdint>

#include "gui/dialogs/IItemOrganizer.h"

/// The folders and files of the computer. It begins in the process's working directory, which stays as it is
/// wherever the user goes.
class FileSystemItemOrganizer : public IItemOrganizer {
public:
    FileSystemItemOrganizer();

    void setLanguage(const ILanguagePhrases& phrases) override;
    const std::vector<std::wstring>& getItemFieldLabels() const override { return labels_; }
    const std::vector<Place>& getPlaces() const override { return places_; }

    const std::string& pwd() const override { return currentPath_; }
    bool cd(const std::string& path) override;
    bool mkdir(const std::string& name) override;
    bool doesExist(const std::string& name) const override;
    std::vector<const Item*> ls(unsigned field, bool ascending) const override;

    std::string getAbsolutePath(const std::string& name) const override { return currentPath_ + "/" + name; }
    char getPathDelimeter() const override { return '/'; }

private:
    void addItem(const std::string& name);

    std::vector<std::wstring> labels_;
    std::vector<Place> places_;

    std::string currentPath_;  // absolute
    std::vector<Item> items_;
    std::vector<std::uint64_t> sizes_;  // bytes, by the items' indices
};
