#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

class IniIterator;

/// A document of sections that hold keys with values, such as every file of settings below data/.
/// Sections and keys are in byte order: "P10" comes before "P2". Keys before the first "[section]" line
/// belong to the section "". Not locked.
class IniFile {
public:
    using Section = std::map<std::string, std::string, std::less<>>;
    using Sections = std::map<std::string, Section, std::less<>>;

    IniFile() = default;
    /// Empty when the file can't be read. Bytes 0 damage only their lines.
    explicit IniFile(const std::string& path);

    /// Adds what the ini text holds; other sections and keys stay. A byte 0 ends the text.
    void setFromString(std::string_view text);
    std::string toString() const;
    void print() const;
    /// False when the file couldn't be written; the old one is then untouched.
    [[nodiscard]] bool save(const std::string& path) const;

    bool isSectionAvailable(std::string_view section) const { return sections_.contains(section); }
    bool isAvailable(std::string_view section, std::string_view key) const { return find(section, key); }
    /// Empty when the section is missing.
    const Section& getSection(std::string_view section) const;
    const Sections& getSections() const { return sections_; }

    /// The value, else the default or an empty text.
    const std::string& get(std::string_view section, std::string_view key) const;
    const std::string& get(std::string_view section, std::string_view key,
                           const std::string& byDefault) const;
    /// For a default made on the spot, which a reference would outlive.
    std::string get(std::string_view section, std::string_view key, std::string&& byDefault) const;

    /// The number at the start of the value, see convertStringTo(): 0 when there is none.
    int getInt(std::string_view section, std::string_view key) const;
    double getDouble(std::string_view section, std::string_view key) const;
    /// Whether that number is another than 0.
    bool getFlag(std::string_view section, std::string_view key) const { return getInt(section, key) != 0; }

    void set(std::string_view section, std::string_view key, std::string value);
    void setSection(std::string_view section, Section keys);
    void removeSection(std::string_view section);
    /// Replaces all keys of the section `to`, which is empty when `from` is missing.
    void moveSection(std::string_view from, std::string_view to);

    std::unique_ptr<IniIterator> createNewIterator() const;

private:
    const std::string* find(std::string_view section, std::string_view key) const;
    void read(std::string_view text);

    Sections sections_;
};

/// Walks through all sections, and through the keys of each. The document must not change meanwhile.
class IniIterator {
public:
    explicit IniIterator(const IniFile::Sections& sections);

    bool isSectionAvail() const { return section_ != sections_.end(); }
    bool isValueAvail() const { return isSectionAvail() && key_ != section_->second.end(); }
    void gotoNextSection();
    void gotoNextValue() { ++key_; }

    const std::string& getCurrentSection() const { return section_->first; }
    const std::string& getCurrentKey() const { return key_->first; }
    const std::string& getCurrentValue() const { return key_->second; }

private:
    const IniFile::Sections& sections_;
    IniFile::Sections::const_iterator section_;
    IniFile::Section::const_iterator key_;
};
