#include "weather/sources/textProducts.h"

#include <cstdio>
#include <iostream>
#include <optional>
#include <utility>

#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "sensors/uat/UATFISBHeader.h"
#include "sensors/uat/dlac.h"
#include "sensors/uat/fisbProducts.h"
#include "sensors/uat/informationFrames.h"
#include "weather/reports/Metar.h"
#include "weather/reports/Taf.h"

static std::optional<std::string> readTextOfFrame(std::size_t offset, const UATUplinkPackage& uplink,
                                                  bool trace) {
    UATFISBHeader header;
    if (!readUATFISBHeader(header, offset, uplink)) return {};
    if (trace) {
        header.print();
        hex_dump(std::cout, header.payload.data(), header.payload.size(), true);
    }
    if (getFISBProductFormat(header.product_id) != FISB_TEXT_DLAC) return {};
    return decodeDlac(header.payload);
}

std::vector<std::string> readTextProducts(const UATUplinkPackage& uplink, bool trace) {
    if (trace) {
        std::cout << "new UATUplinkPackage: \n";
        hex_dump(std::cout, uplink.data(), uplink.size(), true);
    }

    std::vector<std::string> texts;
    std::size_t offset = firstUATIFrameOffset;
    if (uplink.size() < offset + uatIFrameHeaderSize || getUATIFrameLength(offset, uplink) == 0) return texts;
    while (offset != 0 && offset < uplink.size()) {
        const unsigned type = getUATIFrameType(offset, uplink);
        const std::size_t next = getNextUATIFrameOffset(offset, uplink);
        if (trace)
            std::printf("i: %zu, frameType: %u, length: %u, total length: %u\n", offset, type,
                        getUATIFrameLength(offset, uplink), static_cast<unsigned>(next - offset));
        if (type == fisbFrameType)
            if (auto text = readTextOfFrame(offset, uplink, trace)) texts.push_back(std::move(*text));
        offset = next;
    }
    return texts;
}

std::unique_ptr<AMetarTafBase> makeReportOfTextProduct(std::string_view text) {
    // Long reports are wrapped and indented. A line end that stuck to a group would make it unreadable.
    std::string groups = replaceString(std::string(text) + ' ', "\n ", " ");
    groups = replaceString(groups, "TAF.AMD ", "TAF AMD ");  // as ground stations spell an amendment

    const AMetarTafBase::Lines lines = splitReport(groups, " ");
    if (lines.empty() || lines.front().empty()) return nullptr;
    const std::string& product = lines.front().front();
    std::unique_ptr<AMetarTafBase> report;
    if (product == "METAR" || product == "SPECI") report = std::make_unique<Metar>(lines);
    if (product == "TAF") report = std::make_unique<Taf>(lines);
    return report && !report->getStation().empty() ? std::move(report) : nullptr;
}
