/*
 * Builds the rows that several element editors share and runs the steps they have in common. An
 * editor for one place joins its rows and hands them to editPoint(), which presets the position,
 * shows the form and stores. The steps pass values on through the editor's ini file.
 */
#include "charts/editors/forms.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "charts/elements/base/BasicElement.h"
#include "charts/elements/base/KeyReader.h"
#include "charts/elements/base/KeyWriter.h"
#include "foundation/geo/units.h"
#include "shell/Context.h"
#include "terrain/TerrainManager.h"

using enum IniEntry::ValueType;

Form join(std::initializer_list<Form> forms) {
    Form joined;
    for (const Form& form : forms) joined.insert(joined.end(), form.begin(), form.end());
    return joined;
}

IniEntry makeTypeRow(IChartElement::Type type) {
    return {"Type", L"Type: ", BasicElement::getDescriptor(type), NOT_EDITABLE};
}

Form makePointRows(IChartElement::Type type) {
    return {makeTypeRow(type),
            {"Long", L"Longitude [°]: ", "8", DOUBLE},
            {"Lat", L"Latitude [°]: ", "49", DOUBLE}};
}

Form makeVertexRows() {
    return {{"Long", L"Longitude [°]: ", "8.5", DOUBLE}, {"Lat", L"Latitude [°]: ", "49.5", DOUBLE}};
}

IniEntry makeRemarksRow() { return {"Rem", L"Remarks: ", "-", STRING}; }

Form makeUsageRows() {
    return {{"highAltUsage", L"Used for high ifr", "0", BOOLEAN},
            {"lowAltUsage", L"Used for low ifr", "0", BOOLEAN},
            {"usedByAirways", L"Used by airways", "0", BOOLEAN}};
}

void presetPosition(ElementEditor& editor, const ChartPosition* position) {
    if (position) KeyWriter(editor.getFile()).position(*position);
}

// Takes the place from the editor's file, so the position must have been preset or entered before.
// The terrain answers in metres: 100 m are divided by the metres per foot and rounded to 328 ft.
std::optional<int> findGroundFt(Context& context, ElementEditor& editor) {
    ChartPosition place;
    KeyReader(editor.getFile()).position(place);
    if (!context.terrainManager || !isOnEarth(place)) return {};
    constexpr std::chrono::milliseconds longestWait(300);  // a slow disk mustn't keep the form from him
    const std::optional<float> metres =
        context.terrainManager->findElevation(place, std::chrono::steady_clock::now() + longestWait);
    return metres ? std::optional(static_cast<int>(std::lround(*metres / metresPerFoot))) : std::nullopt;
}

// The preset must come first, since after the form it would overwrite the coordinates entered
// there. When the form returns false, nothing is stored.
void editPoint(ElementEditor editor, const ChartPosition* position, const Form& form) {
    presetPosition(editor, position);
    if (editor.runStage(form)) editor.store();
}

std::size_t getEnteredCount(ElementEditor& editor, std::string_view key) {
    // The negative number is cut off before the conversion to size_t, which would turn -3 into a
    // huge count.
    return std::max(editor.getFile().getInt("", key), 0);
}

bool editVertices(ElementEditor& editor, std::string_view countKey, const Form& form,
                  std::string (*getSection)(std::size_t index)) {
    // The count is read once, before the first vertex form. With 3 entered, the sections for 0, 1
    // and 2 are shown; with 0 the result is true at once. Storing is left to the caller.
    for (std::size_t i = 0, count = getEnteredCount(editor, countKey); i < count; ++i)
        if (!editor.runStage(form, getSection(i))) return false;
    return true;
}
