#pragma once

#include <string>
#include <string_view>

namespace units {
class UnitConverter;
}

/// Builds the hypertext page of an element: rows of plain texts and blue headings.
class DetailsPage {
public:
    static constexpr std::string_view noDescription = "No detailed description available.";

    /// The page of a kind that has nothing to tell but its remarks.
    static std::string ofRemarks(std::string_view remarks);

    void addText(std::string_view text);
    void addHeading(std::string_view text);
    /// The heading, and the remarks with a line for each entry. Nothing for empty ones.
    void addRemarks(std::string_view remarks);
    /// Also when they are empty.
    void addRemarksSection(std::string_view remarks);

    /// It takes at least one row.
    std::string toHTI() const { return "\\R" + rows_ + "\\n"; }

private:
    void addRow(const std::string& command);

    std::string rows_;
};

/// Chart data separate the entries of a text by a semicolon and ten blanks. Gives each its line.
std::string splitEntries(std::string_view text);

/// A whole number in the user's unit of altitude.
std::string formatAltitude(int feet, const units::UnitConverter& converter);
/// The same, a blank and the unit.
std::string formatAltitudeWithUnit(int feet, const units::UnitConverter& converter);
