/*
 * Edits a point of interest on a form with its own coordinate rows instead of the shared ones. As
 * that form has no descriptor row, the descriptor is put into the editor's file beforehand.
 */
#include "charts/editors/POIFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

// Joins the kinds below NONE with semicolons and without a leading one: A, B and C give "A;B;C".
static std::string listKinds() {
    std::string choices;
    for (int kind = 0; kind < POIElement::NONE; ++kind)
        choices +=
            (kind > 0 ? ";" : "") + POIElement::getStringFromType(static_cast<POIElement::POIType>(kind));
    return choices;
}

void POIFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                      const ChartPosition* position) const {
    const Form form = {
        {"type", L"Type:", listKinds(), ONE_OF},
        {"name", L"Name:", "", STRING},
        {"Long", L"Longitude [°]:", "", DOUBLE},
        {"Lat", L"Latitude [°]:", "", DOUBLE},
        {"Alt", L"Altitude [feet MSL]:", std::to_string(POIElement::noAltitude), INT},
    };
    // Named rather than built in the call, as the descriptor must be in the file before
    // editPoint() takes the editor over.
    ElementEditor editor(context, chart, isNew, id);
    editor.getFile().set("", "Type", getStringDescriptor());
    editPoint(std::move(editor), position, form);
}
