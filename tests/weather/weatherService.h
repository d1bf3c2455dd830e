/*
 * Builds the XML with which a test server answers a weather query, choosing METARs or TAFs by the
 * dataSource in the request.
 */
#pragma once

#include <string>
#include <vector>

/// What the web service answers: METARs as plain text, TAFs in CDATA sections.
inline std::string makeWeatherReply(const std::string& request, const std::vector<std::string>& metars,
                                    const std::vector<std::string>& tafs) {
    std::string reply = R"(<?xml version="1.0" encoding="UTF-8"?><response><errors/><data>)";
    if (request.find("dataSource=metars") != std::string::npos) {
        // The text is put in unescaped, so a METAR must not contain < or &; a TAF may, thanks to
        // its CDATA section.
        for (const std::string& text : metars)
            reply += "<METAR><raw_text>" + text + "</raw_text><station_id>-</station_id></METAR>";
    } else {
        for (const std::string& text : tafs)
            reply += "<TAF><raw_text><![CDATA[" + text + "]]></raw_text></TAF>";
    }
    return reply + "</data></response>\n";
}
