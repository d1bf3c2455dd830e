#pragma once

#include <array>
#include <memory>
#include <string>

#include "charts/IChartElement.h"

class Context;
class IChart;

/// Makes and edits the elements of one kind. Only edit() needs a window.
class IChartElementFactory {
public:
    virtual ~IChartElementFactory() = default;

    /// With the kind's defaults.
    virtual std::unique_ptr<IChartElement> Create() const = 0;

    /// Lets the user make an element, at the position if there is one, or change the own element of that id.
    /// Returns when the editor is closed. See ElementEditor.
    virtual void edit(Context& context, IChart& chart, bool isNew, int id,
                      const ChartPosition* position) const = 0;

    /// The kind as the user reads it, such as "Mark".
    virtual std::wstring getName() const = 0;
    /// The kind as "Type" in an element's ini file names it, such as "MARK".
    virtual std::string getStringDescriptor() const = 0;
};

/// By IChartElement::Type; borrowed.
using ChartElementFactories = std::array<IChartElementFactory*, IChartElement::typeCount>;
