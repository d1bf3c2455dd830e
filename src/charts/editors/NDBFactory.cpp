/*
 * Edits an NDB on one form, joined from the point rows, its own fields, the usage rows and the
 * magnetic variation. editPoint() presets the position, shows the form and stores the element.
 */
#include "charts/editors/NDBFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void NDBFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                      const ChartPosition* position) const {
    const Form fields = {
        {"Ident", L"Identifier: ", "XXX", STRING},
        {"Name", L"Name: ", "NDB", STRING},
        {"Freq", L"Frequency (kHz): ", "0", INT},
        makeRemarksRow(),
    };
    // A form of its own, so that join() can put it after the usage rows.
    const Form variation = {{"magneticVariation", L"Magnetic Variation [°]:", "-2000", DOUBLE}};
    editPoint({context, chart, isNew, id}, position,
              join({makePointRows(type), fields, makeUsageRows(), variation}));
}
