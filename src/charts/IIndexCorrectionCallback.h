#pragma once

/// Knows which chart element id belongs to an index that a package's files name.
class IIndexCorrectionCallback {
public:
    virtual ~IIndexCorrectionCallback() = default;
    virtual int OnIndexCorrect(int localIndex) const = 0;
};
