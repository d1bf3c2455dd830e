/*
 * Filters a number with a place that only moves forward until reset(), from Start to Integer or
 * straight to Fraction. Rejected characters don't move it, so "x-5.2.3" becomes "-5.23".
 */
#pragma once

#include "shell/input/IInvalidCharDetector.h"

/// Keeps digits, the first decimal point, and a minus before both.
class InvalidDoubleDetector : public IInvalidCharDetector {
public:
    bool nextChar(wchar_t character) override {
        const bool valid = isDigit(character) || (place_ == Start && character == L'-') ||
                           (place_ != Fraction && character == L'.');
        if (valid && character == L'.')
            place_ = Fraction;
        else if (valid && place_ == Start)
            place_ = Integer;
        return valid;
    }
    void reset() override { place_ = Start; }

private:
    enum { Start, Integer, Fraction } place_ = Start;
};
