#pragma once

#include <cstdint>
#include <string>

#include "charts/IChartElement.h"

/// A yes or no that packages store as a byte and get back unchanged. Anything but 0 is yes.
using FlagByte = std::uint8_t;

/// What the ten kinds of elements share. Their fields are public: renderers read them, and tools that make
/// packages fill them.
class BasicElement : public IChartElement {
public:
    /// The kind as "Type" in an element's ini file names it.
    static std::string getDescriptor(Type type);

    Type getType() const final { return type_; }
    /// The text of its ini file.
    std::string createDescriptionString() const override;
    int getTrieInsertionNameCount() const override { return 0; }
    std::string getTrieInsertionName(int) const override { return {}; }
    void writeStaticData(ElementInfo& info) const final;

protected:
    explicit BasicElement(Type type) : type_(type) {}

    void writeDescriptor(IniFile& ini) const;

private:
    /// See readKindInfo().
    virtual unsigned getKindInfo() const { return 0; }

    Type type_;
};

/// The two info bytes behind the type as one number, the first being its low half.
constexpr unsigned readKindInfo(const ElementInfo& info) { return info[1] | info[2] << 8; }

/// Null when there is no element or it is of another kind.
template <class Element>
const Element* elementCast(const IChartElement* element) {
    return element && element->getType() == Element::type ? static_cast<const Element*>(element) : nullptr;
}
