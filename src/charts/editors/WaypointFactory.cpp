/*
 * Edits a waypoint on one form, where the usage rows stand between its own fields and its two
 * flags. The first flag is preset to 1, the second to 0.
 */
#include "charts/editors/WaypointFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void WaypointFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                           const ChartPosition* position) const {
    const Form fields = {
        {"Ident", L"Identifier: ", "XXX", STRING},
        makeRemarksRow(),
    };
    const Form flags = {
        {"pub", L"Public", "1", BOOLEAN},
        {"rp", L"Reporting Point", "0", BOOLEAN},
    };
    editPoint({context, chart, isNew, id}, position,
              join({makePointRows(type), fields, makeUsageRows(), flags}));
}
