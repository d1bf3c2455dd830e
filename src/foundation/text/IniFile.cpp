/*
 * Keeps ini text as a sorted map of sections, each a sorted map of keys. Text comes in through
 * read(), which drives an IniParser and stores names and values unescaped; toString() escapes them
 * again, and save() writes the result. Lookups of values end in find(), which adds nothing, while
 * set(), setSection() and moveSection() create what is missing through findOrAdd(). Comments and
 * the order of the lines are not kept.
 */
#include "foundation/text/IniFile.h"

#include <cstdio>
#include <utility>

#include "foundation/files/files.h"
#include "foundation/files/keptFiles.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/IniParser.h"
#include "foundation/text/byteOrderMark.h"
#include "foundation/text/strings.h"

namespace {

// A string is built only for a new key. lower_bound() gives the first entry that isn't less than
// the key, which is also where a new one belongs, so the hint spares a second search.
template <class Map>
typename Map::mapped_type& findOrAdd(Map& map, std::string_view key) {
    auto place = map.lower_bound(key);
    if (place == map.end() || place->first != key)
        place = map.emplace_hint(place, key, typename Map::mapped_type());
    return place->second;
}

}  // namespace

IniFile::IniFile(const std::string& path) {
    constexpr std::size_t longest = 256 << 20;
    const std::string text = readFile(path, longest).value_or("");
    // So a failing card or a power cut leaves it. The bytes 0 would get into names and paths.
    const bool isDamaged = text.find('\0') != text.npos;
    if (isDamaged) reportDamagedFile(path);
    // Text without a byte 0 is read as it is, since dropDamagedIniLines() would also leave out a
    // key that is spread over several lines.
    read(isDamaged ? dropDamagedIniLines(text) : text);
}

void IniFile::setFromString(std::string_view text) { read(text.substr(0, text.find('\0'))); }

void IniFile::read(std::string_view text) {
    text = skipByteOrderMark(text);
    IniParser parser;
    std::string section;
    Section* keys = nullptr;  // of that section, once it has one
    const auto store = [&] {
        // The pointer spares a search for the section at each key, and stays valid because a
        // std::map doesn't move its entries when others are added. The test for null matters for
        // keys before the first section, whose name "" equals the initial one. A section without
        // keys never gets here and so isn't created.
        if (!keys || section != parser.getSection()) {
            section = parser.getSection();
            keys = &findOrAdd(sections_, unescapeIniStrings(section));
        }
        findOrAdd(*keys, unescapeIniStrings(parser.getKey())) = unescapeIniStrings(parser.getValue());
    };
    while (parser.readLine(text)) store();
    // After "key =" this still gives an empty value. Within a key the line feed completes nothing,
    // so a last line without '=' is lost.
    if (parser.doStep('\n')) store();  // the last line may lack its end
}

std::string IniFile::toString() const {
    std::string text;
    for (const auto& [section, keys] : sections_) {
        // The section "" sorts before all others, so its keys come first and need no header to be
        // read back into it.
        if (!section.empty()) text.append("[").append(escapeIniStrings(section)).append("]\n");
        for (const auto& [key, value] : keys) {
            if (key.empty()) continue;  // " = value" would be read as a key that runs into the next line
            text.append(escapeIniStrings(key)).append(" = ").append(escapeIniStrings(value)).append("\n");
        }
        text += '\n';
    }
    return text;
}

void IniFile::print() const {
    const std::string text = toString();
    std::fwrite(text.data(), 1, text.size(), stdout);
}

bool IniFile::save(const std::string& path) const { return replaceFile(path, toString()); }

const std::string* IniFile::find(std::string_view section, std::string_view key) const {
    const Section& keys = getSection(section);
    const auto found = keys.find(key);
    return found == keys.end() ? nullptr : &found->second;
}

const IniFile::Section& IniFile::getSection(std::string_view section) const {
    // Static, because the returned reference has to outlive the call.
    static const Section none;
    const auto found = sections_.find(section);
    return found == sections_.end() ? none : found->second;
}

const std::string& IniFile::get(std::string_view section, std::string_view key) const {
    static const std::string none;
    return get(section, key, none);
}

const std::string& IniFile::get(std::string_view section, std::string_view key,
                                const std::string& byDefault) const {
    const std::string* value = find(section, key);
    return value ? *value : byDefault;
}

std::string IniFile::get(std::string_view section, std::string_view key, std::string&& byDefault) const {
    const std::string* value = find(section, key);
    return value ? *value : std::move(byDefault);
}

int IniFile::getInt(std::string_view section, std::string_view key) const {
    return convertStringTo<int>(get(section, key));
}

double IniFile::getDouble(std::string_view section, std::string_view key) const {
    return convertStringTo<double>(get(section, key));
}

void IniFile::set(std::string_view section, std::string_view key, std::string value) {
    findOrAdd(findOrAdd(sections_, section), key) = std::move(value);
}

void IniFile::setSection(std::string_view section, Section keys) {
    findOrAdd(sections_, section) = std::move(keys);
}

void IniFile::removeSection(std::string_view section) {
    // Searched for first, because erase() takes no string_view as a key before C++23.
    const auto found = sections_.find(section);
    if (found != sections_.end()) sections_.erase(found);
}

void IniFile::moveSection(std::string_view from, std::string_view to) {
    const auto found = sections_.find(from);
    // The node is taken out before the target is looked up, so no key is copied and both names may
    // be the same: the section then leaves the map and comes back with its keys. A missing `from`
    // gives an empty node, and with it an empty section.
    auto moved = found == sections_.end() ? Sections::node_type() : sections_.extract(found);
    findOrAdd(sections_, to) = moved ? std::move(moved.mapped()) : Section();
}

std::unique_ptr<IniIterator> IniFile::createNewIterator() const {
    return std::make_unique<IniIterator>(sections_);
}

IniIterator::IniIterator(const IniFile::Sections& sections)
    : sections_(sections), section_(sections.begin()) {
    // Without any section key_ stays unset; isValueAvail() asks for the section first and so
    // doesn't touch it.
    if (isSectionAvail()) key_ = section_->second.begin();
}

void IniIterator::gotoNextSection() {
    if (!isSectionAvail()) return;
    ++section_;
    // key_ points into the map of one section, so it has to start anew in the next.
    // gotoNextValue() checks nothing: isValueAvail() must be true before it.
    if (isSectionAvail()) key_ = section_->second.begin();
}
