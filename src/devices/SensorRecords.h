#pragma once

#include <array>
#include <memory>
#include <string_view>
#include <vector>

#include "sensors/core/ISensor.h"

class SensorManager;

/// What a sensor delivers: a record of each type with whether it's new and how far to trust it.
class SensorRecords {
public:
    /// The manager must know the types.
    SensorRecords(const SensorManager& sensors, std::vector<ISensorData::Type> types);

    const std::vector<ISensorData::Type>& getTypes() const { return types_; }

    /// Null for a type that isn't delivered, and for a number that is no type.
    ISensorData* find(ISensorData::Type type) const {
        return type >= 0 && type < ISensorData::typeCount ? entries_[type].record.get() : nullptr;
    }

    /// The record of a type that is delivered.
    template <class Record>
    Record& get(ISensorData::Type type) {
        return static_cast<Record&>(*entries_[type].record);
    }
    template <class Record>
    const Record& get(ISensorData::Type type) const {
        return static_cast<const Record&>(*entries_[type].record);
    }

    // Whoever changes a record says so.

    void setNew(ISensorData::Type type, ISensor::WarningLevel warning = ISensor::GOOD);
    template <class Record>
    void set(const Record& record, ISensor::WarningLevel warning = ISensor::GOOD) {
        get<Record>(record.getType()) = record;
        setNew(record.getType(), warning);
    }
    /// Takes over an image that somebody else has recorded or sent. False when it holds nothing that can be
    /// used.
    [[nodiscard]] bool read(ISensorData::Type type, std::string_view image,
                            ISensor::WarningLevel warning = ISensor::GOOD);
    void setWarning(ISensorData::Type type, ISensor::WarningLevel warning) {
        entries_[type].warning = warning;
    }
    /// The record stays what it is, but has no source any more.
    void degrade(ISensorData::Type type);

    /// Swaps records for the new ones of a table of the same types, where nothing is new afterwards. False
    /// when there was none.
    bool takeNewsFrom(SensorRecords& other);

    /// From now on nothing is new.
    void clearNews();

    bool isNew(ISensorData::Type type) const { return find(type) && entries_[type].isNew; }
    /// WRONG until a record was set.
    ISensor::WarningLevel getWarning(ISensorData::Type type) const {
        return find(type) ? entries_[type].warning : ISensor::WRONG;
    }

private:
    struct Entry {
        std::unique_ptr<ISensorData> record;
        bool isNew = false;
        ISensor::WarningLevel warning = ISensor::WRONG;
    };

    std::vector<ISensorData::Type> types_;
    std::array<Entry, ISensorData::typeCount> entries_;
};
