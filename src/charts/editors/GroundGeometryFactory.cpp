#include "charts/editors/GroundGeometryFactory.h"

#include <algorithm>

#include "charts/IChart.h"
#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

/// The user enters half metres; a line's width code counts tenths. That of an area means its size.
static void carryOverWidth(IniFile& file) {
    constexpr int codesPerStep = 5;
    if (file.getInt("", "geotype") == GroundGeometryElement::AREA) return;
    const int steps = std::clamp(file.getInt("", "width"), 0, UINT16_MAX / codesPerStep);
    file.set("", "additionalData", std::to_string(steps * codesPerStep));
}

void GroundGeometryFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                                 const ChartPosition*) const {
    const Form form = {
        {"type", L"Type: ", "0", INT},
        {"geotype", L"Geo Type: ", "0", INT},
        {"altitude", L"Altitude (ft MSL): ", std::to_string(GroundGeometryElement::noAltitude), INT},
        {"width", L"Width (0.5m): ", "0", INT},
        {"name", L"Name: ", "T", STRING},
        {"posCount", L"#Vertices: ", "2", INT},
    };
    ElementEditor editor(context, chart, isNew, id);
    IniFile& file = editor.getFile();
    file.set("", "Type", getStringDescriptor());
    file.set("", "description", "");
    for (const char* key : {"additionalData", "maxWeight", "maxWeightPerTire"}) file.set("", key, "0");
    // Only the file has the width as it was entered.
    if (!isNew) file.set("", "width", chart.getCustomElementIni(id).get("", "width", "0"));

    if (!editor.runStage(form) ||
        !editVertices(editor, "posCount", makeVertexRows(), GroundGeometryElement::getVertexSection))
        return;
    carryOverWidth(file);
    editor.store();
}
