#pragma once

#include "shell/input/IInvalidCharDetector.h"

/// Keeps digits and a minus that is the first character.
class InvalidIntDetector : public IInvalidCharDetector {
public:
    bool nextChar(wchar_t character) override {
        const bool atStart = atStart_;
        atStart_ = false;
        return isDigit(character) || (atStart && character == L'-');
    }
    void reset() override { atStart_ = true; }

private:
    bool atStart_ = true;
};
