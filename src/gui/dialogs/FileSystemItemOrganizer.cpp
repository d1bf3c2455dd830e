/*
 * Reads a folder of the file system into memory and hands it out sorted. cd() fills the listing:
 * it replaces the current path, the items and their sizes together, and ls() then returns pointers
 * into those items without reading the folder again. Items and sizes run in parallel, joined by an
 * item's index. mkdir() leaves the listing as it is, so a new folder shows up after the next cd().
 */
#include "gui/dialogs/FileSystemItemOrganizer.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <iostream>
#include <locale>

#include "foundation/files/files.h"
#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/numberFormats.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

using Item = IItemOrganizer::Item;

static const ConstantLanguagePhrases organizerPhrases{
    {L"File::NAME", L"Name"},  {L"File::SIZE", L"Size"}, {L"File::MODIFICATION", L"Modified"},
    {L"Place::HOME", L"Home"}, {L"Place::ROOT", L"/"},
};

// Position of the size in labels_ and in fieldTexts. This column sorts by number, since as text 10
// would come before 9.
constexpr unsigned sizeField = 1;

FileSystemItemOrganizer::FileSystemItemOrganizer() : currentPath_("/") {
    const std::string home = getUserHome();
    // setLanguage() writes the names into these two entries, so they must exist before it runs.
    places_ = {{L"", home.empty() ? "/" : home}, {L"", "/"}};
    setLanguage(organizerPhrases);

    std::error_code error;  // the working directory may be gone
    if (!cd(std::filesystem::current_path(error).string())) cd("/");
}

void FileSystemItemOrganizer::setLanguage(const ILanguagePhrases& phrases) {
    const auto get = [&](const wchar_t* key) { return phrases.getPhrase(key, &organizerPhrases); };
    labels_ = {get(L"File::NAME"), get(L"File::SIZE"), get(L"File::MODIFICATION")};
    places_[0].name = get(L"Place::HOME");
    places_[1].name = get(L"Place::ROOT");
}

bool FileSystemItemOrganizer::cd(const std::string& path) {
    std::error_code error;
    // An absolute path replaces the current one, another is appended: from /home/a, "b" leads to
    // /home/a/b and ".." to /home. Links are resolved, and a missing folder is an error.
    const auto folder = std::filesystem::canonical(std::filesystem::path(currentPath_) / path, error);
    if (error || faccessat(AT_FDCWD, folder.c_str(), R_OK | X_OK, AT_EACCESS) != 0) return false;
    // Opened before a member changes, so that a failure, as for a plain file, leaves the old
    // listing whole.
    std::filesystem::directory_iterator entry(folder, error);
    if (error) return false;

    // addItem() builds its paths from this, so it is set before the loop. An error while reading
    // ends the listing early, and cd() still succeeds.
    currentPath_ = folder.string();
    items_.clear();
    sizes_.clear();
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error))
        addItem(entry->path().filename().string());
    return true;
}

static std::wstring getSizeText(std::uint64_t size) {
    return convertStringToWString(getHumanReadableSpace(static_cast<double>(size)));
}

static std::wstring getDateText(std::time_t time) {
    std::tm local{};
    localtime_r(&time, &local);
    wchar_t text[64];
    // The year comes first, so the order of the texts is that of the times, on which ls() relies.
    return {text, std::wcsftime(text, std::size(text), L"%Y-%m-%d %H:%M", &local)};
}

void FileSystemItemOrganizer::addItem(const std::string& name) {
    struct stat64 status = {};
    if (stat64(getAbsolutePath(name).c_str(), &status) != 0) {
        std::cerr << "stat64 error (" << errno << "): " << std::strerror(errno) << '\n';
        // Zeros keep the entry in the list, for example a link without a target, with size 0 and
        // the start of the epoch as its date. The mode 0 gets it past the check for special files
        // below.
        status = {};
    }
    const auto size = static_cast<std::uint64_t>(status.st_size);
    const bool isFolder = S_ISDIR(status.st_mode);
    if (name.starts_with("._") && !isFolder) return;  // a Mac leaves one beside each file on a stick
    // Whoever opened a named pipe would wait for ever.
    if (status.st_mode != 0 && !isFolder && !S_ISREG(status.st_mode)) return;
    // The index is taken before the item is added, and its size follows at once, so both vectors
    // agree. Skipped entries have returned above.
    items_.push_back(
        {isFolder,
         name,
         {convertUtf8ToWString(name), isFolder ? L"" : getSizeText(size), getDateText(status.st_mtime)},
         static_cast<unsigned>(items_.size())});
    sizes_.push_back(size);
}

/// That of the user, if the computer has it.
static std::locale getCollationLocale() {
    for (const char* name : {"", "en_US.UTF-8"}) {
        try {
            return std::locale(name);
        } catch (const std::runtime_error&) {  // not installed
        }
    }
    return std::locale::classic();
}

std::vector<const Item*> FileSystemItemOrganizer::ls(unsigned field, bool ascending) const {
    const bool bySize = field == sizeField;
    const std::locale locale = getCollationLocale();
    const auto& collation = std::use_facet<std::collate<wchar_t>>(locale);
    std::vector<const Item*> sorted;
    std::vector<std::wstring> keys;  // by the items' indices; they compare as their texts do, but fast
    for (const Item& item : items_) {
        const std::wstring& text = item.fieldTexts[bySize ? 0 : field];
        sorted.push_back(&item);
        keys.push_back(collation.transform(text.data(), text.data() + text.size()));
    }
    std::ranges::sort(sorted, [&](const Item* a, const Item* b) {
        if (a->isFolder != b->isFolder) return a->isFolder;
        // Descending turns the sizes around: for 5 and 9 the comparison is true, unlike
        // `ascending`, so 9 goes first. Equal sizes fall back to the names, ascending in both
        // directions.
        if (bySize && sizes_[a->index] != sizes_[b->index])
            return (sizes_[a->index] < sizes_[b->index]) == ascending;
        return ascending || bySize ? keys[a->index] < keys[b->index] : keys[b->index] < keys[a->index];
    });
    return sorted;
}

bool FileSystemItemOrganizer::mkdir(const std::string& name) {
    return ::mkdir(getAbsolutePath(name).c_str(), 0770) == 0;
}

bool FileSystemItemOrganizer::doesExist(const std::string& name) const {
    return access(getAbsolutePath(name).c_str(), F_OK) == 0;
}
