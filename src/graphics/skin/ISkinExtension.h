#pragma once

#include <string>

/// A look that elements find in the skin by its name and their own id.
class ISkinExtension {
public:
    virtual ~ISkinExtension() = default;

    virtual const std::string& getName() const = 0;
};
