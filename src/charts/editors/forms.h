#pragma once

#include <cstddef>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "charts/ElementEditor.h"
#include "charts/IChartElement.h"

// Rows and steps that the editors of several kinds have.

using Form = std::vector<IniEntry>;

Form join(std::initializer_list<Form> forms);

/// The fixed row that names the kind.
IniEntry makeTypeRow(IChartElement::Type type);
/// That row, longitude and latitude.
Form makePointRows(IChartElement::Type type);
Form makeVertexRows();
IniEntry makeRemarksRow();
/// Of radio aids and waypoints: on which charts they are used.
Form makeUsageRows();

/// Puts the element at the position, if there is one; also an element that had another.
void presetPosition(ElementEditor& editor, const ChartPosition* position);

/// Of the ground at the element's place, in feet. None when the terrain doesn't know it, or isn't read in
/// time.
std::optional<int> findGroundFt(Context& context, ElementEditor& editor);

/// The whole editor of a kind that lies at one place and has one form.
void editPoint(ElementEditor editor, const ChartPosition* position, const Form& form);

/// What the user has entered as the number of runways, vertices or the like. 0 for a negative one.
std::size_t getEnteredCount(ElementEditor& editor, std::string_view key);

/// Shows the form once for each vertex. False as soon as the user cancels one.
[[nodiscard]] bool editVertices(ElementEditor& editor, std::string_view countKey, const Form& form,
                                std::string (*getSection)(std::size_t index));
