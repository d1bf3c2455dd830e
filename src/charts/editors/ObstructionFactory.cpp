/*
 * Edits an obstruction on one form, with its place first and then its heights and yes-or-no
 * properties. The height above ground and the one above sea level are separate rows, and neither
 * is worked out from the other here.
 */
#include "charts/editors/ObstructionFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void ObstructionFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                              const ChartPosition* position) const {
    const Form fields = {
        {"Group", L"Group of Obstacles?", "0", BOOLEAN},
        {"AGL", L"Altitude AGL [feet]: ", "0", INT},
        {"MSL", L"Altitude MSL [feet]: ", "0", INT},
        makeRemarksRow(),
        {"knownLighting", L"Lighting available", "0", BOOLEAN},
        {"accuratePosition", L"Accurate position", "0", BOOLEAN},
    };
    editPoint({context, chart, isNew, id}, position, join({makePointRows(type), fields}));
}
