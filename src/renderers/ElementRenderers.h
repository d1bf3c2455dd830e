#pragma once

#include <memory>
#include <vector>

#include "shell/Context.h"

/// Makes the renderer of each kind of chart element, and keeps them in the context's table while it lives.
class ElementRenderers {
public:
    using Table = Context::ByElementType<IChartElementRenderer*>;

    ElementRenderers(Context& context, Table& table);
    ~ElementRenderers();

private:
    Table& table_;
    std::vector<std::unique_ptr<IChartElementRenderer>> renderers_;
};
