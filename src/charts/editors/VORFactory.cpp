/*
 * Edits a VOR on one form, joined from the point rows, its own fields, the usage rows and the
 * magnetic variation. The frequency is asked for as two whole numbers, one under "MHZ" and one
 * under "KHZ".
 */
#include "charts/editors/VORFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void VORFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                      const ChartPosition* position) const {
    const Form fields = {
        {"MHZ", L"Frequency (Megahertz): ", "0", INT},
        {"KHZ", L"Frequency (Kilohertz): ", "0", INT},
        {"Ident", L"Identifier: ", "XXX", STRING},
        {"Name", L"Name: ", "VOR", STRING},
        {"FSS", L"Flight Service Stations: ", "-", STRING},
        makeRemarksRow(),
        {"Tacan", L"Tacan channel: ", "", STRING},
        {"VORType", L"VOR-Type: ", "VORTAC;VOR;VORDME;TACAN", ONE_OF},
    };
    // Kept apart from the other fields so that join() can place it last.
    const Form variation = {{"magneticVariation", L"Magnetic Variation [°]:", "0", DOUBLE}};
    editPoint({context, chart, isNew, id}, position,
              join({makePointRows(type), fields, makeUsageRows(), variation}));
}
