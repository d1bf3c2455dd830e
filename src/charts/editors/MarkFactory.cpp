/*
 * Edits a mark on one form, in which the point rows come first and the name and remarks follow.
 * editPoint() shows and stores it.
 */
#include "charts/editors/MarkFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void MarkFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                       const ChartPosition* position) const {
    const Form fields = {
        {"Name", L"Name: ", "Mark", STRING},
        makeRemarksRow(),
    };
    editPoint({context, chart, isNew, id}, position, join({makePointRows(type), fields}));
}
