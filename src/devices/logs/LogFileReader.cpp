#include "devices/logs/LogFileReader.h"

#include <iostream>
#include <utility>

#include "devices/SensorRecords.h"
#include "sensors/records/allDataTypes.h"

LogFileReader::LogFileReader(const std::string& path) : types_(getAllDataTypes()) {
    calculateLogIndex(path);
    file_.open(path, std::ios::binary);
    const std::optional<LogHeader> header = LogHeader::read(file_);
    if (!header) return;
    std::cout << "indexOffset: " << static_cast<int>(header->indexOffset) << "\n";
    if (header->indexOffset == 0 || header->indexOffset > greatestLogOffset) return;

    const auto size = static_cast<std::uint64_t>(file_.seekg(0, std::ios::end).tellg());
    std::optional<LogIndex> index = LogIndex::read(file_.seekg(header->indexOffset), size);
    if (!index) return;
    index_ = std::move(*index);
    types_ = header->types;
    recordsEnd_ = header->indexOffset;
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
