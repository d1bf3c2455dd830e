#pragma once

#include <cstdint>

// The products of the flight information service, by the id in a UATFISBHeader.

enum FISBFormat {
    FISB_TEXT,
    FISB_TEXT_GRAPHIC,
    FISB_TEXT_DLAC,  // see dlac.h
    FISB_GRAPHIC,
    FISB_GRAPHIC_DLAC,
    FISB_PROPRIETARY,
    FISB_DEVELOPMENTAL,
    FISB_UNKNOWN
};

/// The names of the formats.
extern const char* const FISBFormatText[];

FISBFormat getFISBProductFormat(std::uint16_t productId);

/// In English; "unknown" when there is no such product.
const char* getFISBProductName(std::uint16_t productId);
