#include "devices/logs/LogFileReader.h"

#include <algorithm>
#include <iostream>
#include <utility>

#include "devices/SensorRecords.h"
#include "sensors/records/allDataTypes.h"

LogFileReader::LogFileReader(const std::string& path) : types_(getAllDataTypes()) {
    calculateLogIndex(path);
    file_.open(path, std::ios::binary);
    const std::optional<LogHeader> header = LogHeader::read(file_);
    if (!header || header->version > LogHeader::currentVersion) return;
    std::cout << "indexOffset: " << static_cast<int>(header->indexOffset) << "\n";
    const std::streampos start = file_.tellg();
    const auto size = static_cast<std::uint64_t>(file_.seekg(0, std::ios::end).tellg());
    const std::uint32_t offset = header->indexOffset;
    const bool isIndexed = offset != 0 && offset <= greatestLogOffset;
    std::optional<LogIndex> index;
    if (isIndexed) index = LogIndex::read(file_.seekg(offset), size);
    recordsEnd_ = isIndexed ? std::min<std::uint64_t>(offset, size) : size;
    if (!index) {  // there was no room for it, or it has been cut off
        file_.clear();
        index = LogIndex::scan(file_.seekg(start), recordsEnd_);
    }
    index_ = std::move(*index);
    types_ = header->types;
}

std::optional<LogFileReader::Record> LogFileReader::read(std::size_t entry) {
    const std::uint32_t offset = index_.entries[entry].offset;
    file_.clear();
    if (std::exchange(position_, std::nullopt) != offset) file_.seekg(offset);

    const std::optional<LogRecordHead> head = LogRecordHead::read(file_);
    if (!head || head->type >= ISensorData::typeCount) return {};
    const std::uint64_t end = std::uint64_t{offset} + LogRecordHead::size + head->length;
    if (end > recordsEnd_ || !readLogBytes(file_, head->length, image_)) return {};
    position_ = end;
    return Record{static_cast<ISensorData::Type>(head->type), image_};
}
