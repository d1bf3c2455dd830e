#pragma once

/// Says of each character of a text, from the first to the last, whether it may stay.
class IInvalidCharDetector {
public:
    virtual ~IInvalidCharDetector() = default;
    virtual bool nextChar(wchar_t character) = 0;
    /// Before the next text.
    virtual void reset() = 0;

protected:
    static bool isDigit(wchar_t character) { return character >= L'0' && character <= L'9'; }
};
