#include "charts/editors/AirspaceFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void AirspaceFactory::edit(Context& context, IChart& chart, bool isNew, int id, const ChartPosition*) const {
    const Form form = {
        makeTypeRow(type),
        {"Top", L"Top (MSL) [feet]: ", "0", INT},
        {"Bot", L"Bottom (MSL) [feet]: ", "0", INT},
        {"Class", L"Class: ", "D", STRING},
        makeRemarksRow(),
        {"VCount", L"#Vertices: ", "4", INT},
    };
    // The answer is stored with the vertex, but the outline stays straight.
    const IniEntry arc = {"Arc", L"Create Arc with next two vertices", "0", BOOLEAN};
    ElementEditor editor(context, chart, isNew, id);
    if (editor.runStage(form) &&
        editVertices(editor, "VCount", join({makeVertexRows(), {arc}}), AirspaceElement::getVertexSection))
        editor.store();
}
