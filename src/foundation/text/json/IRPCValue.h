#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// A JSON value. Each node owns the values inside it.
class IRPCValue {
public:
    enum Type { Null, Boolean, Double, Integer, String, Array, Object };

    virtual ~IRPCValue() = default;
    virtual Type getType() const = 0;
};

class NULLValue final : public IRPCValue {
public:
    Type getType() const override { return Null; }
};

template <class T, IRPCValue::Type type>
class ScalarValue final : public IRPCValue {
public:
    explicit ScalarValue(T held) : value(std::move(held)) {}
    Type getType() const override { return type; }

    T value;
};

using BooleanValue = ScalarValue<bool, IRPCValue::Boolean>;
using DoubleValue = ScalarValue<double, IRPCValue::Double>;
using IntegerValue = ScalarValue<long long, IRPCValue::Integer>;
using StringValue = ScalarValue<std::string, IRPCValue::String>;  // UTF-8

class ArrayValue final : public IRPCValue {
public:
    Type getType() const override { return Array; }

    void append(std::unique_ptr<IRPCValue> element) { elements_.push_back(std::move(element)); }
    std::size_t size() const { return elements_.size(); }
    IRPCValue* operator[](std::size_t index) const { return elements_[index].get(); }

private:
    std::vector<std::unique_ptr<IRPCValue>> elements_;
};

/// Members are kept, walked and written in ascending byte order of their names.
class ObjectValue final : public IRPCValue {
public:
    using Members = std::map<std::string, std::unique_ptr<IRPCValue>, std::less<>>;

    Type getType() const override { return Object; }

    /// False, and nothing changes, when there is a member of that name.
    bool insert(std::string name, std::unique_ptr<IRPCValue> value) {
        return members_.try_emplace(std::move(name), std::move(value)).second;
    }

    /// Null when there is no such member.
    IRPCValue* find(std::string_view name) const {
        const auto member = members_.find(name);
        return member == members_.end() ? nullptr : member->second.get();
    }

    /// Removes the member and hands it over; null when there is none.
    std::unique_ptr<IRPCValue> steal(std::string_view name) {
        const auto member = members_.find(name);
        return member == members_.end() ? nullptr : std::move(members_.extract(member).mapped());
    }

    Members::const_iterator begin() const { return members_.begin(); }
    Members::const_iterator end() const { return members_.end(); }

private:
    Members members_;
};

inline std::unique_ptr<IRPCValue> createRPCValue(std::string value) {
    return std::make_unique<StringValue>(std::move(value));
}
inline std::unique_ptr<IRPCValue> createRPCValue(const char* value) {  // which would else become a bool
    return std::make_unique<StringValue>(value);
}
inline std::unique_ptr<IRPCValue> createRPCValue(bool value) { return std::make_unique<BooleanValue>(value); }
inline std::unique_ptr<IRPCValue> createRPCValue(double value) {
    return std::make_unique<DoubleValue>(value);
}
inline std::unique_ptr<IRPCValue> createRPCValue(long long value) {
    return std::make_unique<IntegerValue>(value);
}
