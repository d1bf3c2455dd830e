#include "sensors/uat/fisbProducts.h"

#include <algorithm>
#include <iterator>

namespace {

struct Product {
    std::uint16_t id;
    FISBFormat format;
    const char* name;
};

constexpr Product products[] = {
    {0, FISB_TEXT, "METAR and SPECI"},
    {1, FISB_TEXT, "TAF and Amended TAF"},
    {2, FISB_TEXT, "SIGMET"},
    {3, FISB_TEXT, "Convective SIGMET"},
    {4, FISB_TEXT, "AIRMET"},
    {5, FISB_TEXT, "PIREP"},
    {6, FISB_TEXT, "AWW"},
    {7, FISB_TEXT, "Winds and Temperatures Aloft"},
    {8, FISB_TEXT_GRAPHIC, "NOTAM (Including TFRs) and Service Status"},
    {9, FISB_TEXT_GRAPHIC, "Aerodrome and Airspace – D-ATIS"},
    {10, FISB_TEXT_GRAPHIC, "Aerodrome and Airspace - TWIP"},
    {11, FISB_TEXT_GRAPHIC, "Aerodrome and Airspace - AIRMET"},
    {12, FISB_TEXT_GRAPHIC, "Aerodrome and Airspace - SIGMET/Convective SIGMET"},
    {13, FISB_TEXT_GRAPHIC, "Aerodrome and Airspace - SUA Status"},
    {20, FISB_TEXT_DLAC, "METAR and SPECI"},
    {21, FISB_TEXT_DLAC, "TAF and Amended TAF"},
    {22, FISB_TEXT_DLAC, "SIGMET"},
    {23, FISB_TEXT_DLAC, "Convective SIGMET"},
    {24, FISB_TEXT_DLAC, "AIRMET"},
    {25, FISB_TEXT_DLAC, "PIREP"},
    {26, FISB_TEXT_DLAC, "AWW"},
    {27, FISB_TEXT_DLAC, "Winds and Temperatures Aloft"},
    {51, FISB_GRAPHIC, "National NEXRAD, Type 0 - 4 level"},
    {52, FISB_GRAPHIC, "National NEXRAD, Type 1 - 8 level (quasi 6-level VIP)"},
    {53, FISB_GRAPHIC, "National NEXRAD, Type 2 - 8 level"},
    {54, FISB_GRAPHIC, "National NEXRAD, Type 3 - 16 level"},
    {55, FISB_GRAPHIC, "Regional NEXRAD, Type 0 - low dynamic range"},
    {56, FISB_GRAPHIC, "Regional NEXRAD, Type 1 - 8 level (quasi 6-level VIP)"},
    {57, FISB_GRAPHIC, "Regional NEXRAD, Type 2 - 8 level"},
    {58, FISB_GRAPHIC, "Regional NEXRAD, Type 3 - 16 level"},
    {59, FISB_GRAPHIC, "Individual NEXRAD, Type 0 - low dynamic range"},
    {60, FISB_GRAPHIC, "Individual NEXRAD, Type 1 - 8 level (quasi 6-level VIP)"},
    {61, FISB_GRAPHIC, "Individual NEXRAD, Type 2 - 8 level"},
    {62, FISB_GRAPHIC, "Individual NEXRAD, Type 3 - 16 level"},
    {63, FISB_GRAPHIC, "Global Block Representation - Regional NEXRAD, Type 4 – 8 level"},
    {64, FISB_GRAPHIC, "Global Block Representation - CONUS NEXRAD, Type 4 - 8 level"},
    {81, FISB_GRAPHIC, "Radar echo tops graphic, scheme 1: 16-level"},
    {82, FISB_GRAPHIC, "Radar echo tops graphic, scheme 2: 8-level"},
    {83, FISB_GRAPHIC, "Storm tops and velocity"},
    {101, FISB_GRAPHIC, "Lightning strike type 1 (pixel level)"},
    {102, FISB_GRAPHIC, "Lightning strike type 2 (grid element level)"},
    {151, FISB_GRAPHIC, "Point phenomena, vector format"},
    {201, FISB_GRAPHIC, "Surface conditions/winter precipitation graphic"},
    {202, FISB_GRAPHIC, "Surface weather systems"},
    {254, FISB_GRAPHIC, "AIRMET, SIGMET: Bitmap encoding"},
    {351, FISB_TEXT, "System Time"},
    {352, FISB_TEXT, "Operational Status"},
    {353, FISB_TEXT, "Ground Station Status"},
    {401, FISB_GRAPHIC, "Generic Raster Scan Data Product APDU Payload Format Type 1"},
    {402, FISB_TEXT, "Generic Textual Data Product APDU Payload Format Type 1"},
    {403, FISB_GRAPHIC, "Generic Vector Data Product APDU Payload Format Type 1"},
    {404, FISB_GRAPHIC, "Generic Symbolic Product APDU Payload Format Type 1"},
    {405, FISB_TEXT, "Generic Textual Data Product APDU Payload Format Type 2"},
    {411, FISB_TEXT_DLAC, "Generic Textual Data Product APDU Payload Format Type 1"},
    {412, FISB_GRAPHIC_DLAC, "Generic Symbolic Product APDU Payload Format Type 1"},
    {413, FISB_TEXT_DLAC, "Generic Textual Data Product APDU Payload Format Type 2"},
    {600, FISB_PROPRIETARY, "FISDL Products – Proprietary Encoding"},
    {2000, FISB_DEVELOPMENTAL, "FAA/FIS-B Product 1 – Developmental"},
    {2001, FISB_DEVELOPMENTAL, "FAA/FIS-B Product 2 – Developmental"},
    {2002, FISB_DEVELOPMENTAL, "FAA/FIS-B Product 3 – Developmental"},
    {2003, FISB_DEVELOPMENTAL, "FAA/FIS-B Product 4 – Developmental"},
    {2004, FISB_PROPRIETARY, "WSI Products - Proprietary Encoding"},
    {2005, FISB_DEVELOPMENTAL, "WSI Developmental Products"},
};

Product findProduct(std::uint16_t id) {
    const auto found = std::ranges::find(products, id, &Product::id);
    return found == std::end(products) ? Product{id, FISB_UNKNOWN, "unknown"} : *found;
}

}  // namespace

const char* const FISBFormatText[] = {"FISB_TEXT",          "FISB_TEXT_GRAPHIC", "FISB_TEXT_DLAC",
                                      "FISB_GRAPHIC",       "FISB_GRAPHIC_DLAC", "FISB_PROPRIETARY",
                                      "FISB_DEVELOPMENTAL", "FISB_UNKNOWN"};

FISBFormat getFISBProductFormat(std::uint16_t productId) { return findProduct(productId).format; }
const char* getFISBProductName(std::uint16_t productId) { return findProduct(productId).name; }
