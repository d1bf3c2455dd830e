#pragma once

#include <array>
#include <memory>
#include <vector>

#include "sensors/core/ISensor.h"

class SensorManager;

/// What a receiver delivers: a record of each type with whether it's new and how far to trust it.
class GDL90Records {
public:
    /// The manager must know the types.
    GDL90Records(const SensorManager& sensors, const std::vector<ISensorData::Type>& types);

    /// Null for a type that isn't delivered.
    ISensorData* find(ISensorData::Type type) const { return entries_[type].record.get(); }

    /// The record of a type that is delivered.
    template <class Record>
    Record& get(ISensorData::Type type) {
        return static_cast<Record&>(*entries_[type].record);
    }

    // Whoever changes a record says so.

    void setNew(ISensorData::Type type, ISensor::WarningLevel warning = ISensor::GOOD);
    template <class Record>
    void set(const Record& record, ISensor::WarningLevel warning = ISensor::GOOD) {
        get<Record>(record.getType()) = record;
        setNew(record.getType(), warning);
    }
    void setWarning(ISensorData::Type type, ISensor::WarningLevel warning) {
        entries_[type].warning = warning;
    }
    /// The record stays what it is, but has no source any more.
    void degrade(ISensorData::Type type);

    /// From now on nothing is new.
    void clearNews();

    bool isNew(ISensorData::Type type) const { return entries_[type].isNew; }
    ISensor::WarningLevel getWarning(ISensorData::Type type) const { return entries_[type].warning; }

private:
    struct Entry {
        std::unique_ptr<ISensorData> record;
        bool isNew = false;
        ISensor::WarningLevel warning = ISensor::WRONG;
    };

    std::array<Entry, ISensorData::typeCount> entries_;
};
