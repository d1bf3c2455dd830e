#pragma once

#include <memory>
#include <string>

#include "charts/IChartElementFactory.h"

/// What the factories of all kinds share; each adds its name and its editor.
template <class Element>
class ElementFactory : public IChartElementFactory {
public:
    static constexpr IChartElement::Type type = Element::type;

    std::unique_ptr<IChartElement> Create() const final { return std::make_unique<Element>(); }
    std::string getStringDescriptor() const final { return Element::getDescriptor(type); }
};
