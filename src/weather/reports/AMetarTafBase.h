#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "weather/reports/IChartElementReport.h"

/// The text of a METAR or TAF as it arrived, cut into lines and tokens. Nothing in it is checked.
class AMetarTafBase : public IChartElementReport {
public:
    using Line = std::vector<std::string>;
    using Lines = std::vector<Line>;

    /// Trims end marks and padding off every token, which may leave it empty.
    explicit AMetarTafBase(Lines lines);

    /// The first token other than TAF, AMD and COR; it may be the word METAR.
    std::string getIdentifier() const;
    /// The same behind METAR and SPECI too: what a report is filed under.
    std::string getStation() const;
    /// A forecast without a time of issue has that from which it holds.
    ReportIssue getIssue() const override;

    /// Spaces between the tokens, line feeds between the lines.
    std::string tokenToString() const;
    std::string calcHTITranslation(bool raw) const override;

protected:
    const Lines& getLines() const { return lines_; }

private:
    Lines lines_;
};

/// Whether the token opens a change group: FM..., BECMG, TEMPO, INTER or PROB30.
bool indicatesNewLine(std::string_view token);

/// Cuts a text into tokens at each of the separators, and into lines before each change group. "PROB30 TEMPO"
/// opens only one.
AMetarTafBase::Lines splitReport(std::string_view text, std::string_view separators = " ");
