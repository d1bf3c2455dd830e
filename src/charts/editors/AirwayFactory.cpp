#include "charts/editors/AirwayFactory.h"

#include "charts/editors/forms.h"

using enum IniEntry::ValueType;

void AirwayFactory::edit(Context& context, IChart& chart, bool isNew, int id, const ChartPosition*) const {
    const Form form = {
        {"Type", L"Type:", getStringDescriptor(), NOT_EDITABLE},
        {"startLong", L"Start Longitude [°]:", "0", DOUBLE},
        {"startLat", L"Start Latitude [°]:", "0", DOUBLE},
        {"endLong", L"End Longitude [°]:", "0", DOUBLE},
        {"endLat", L"End Latitude [°]:", "0", DOUBLE},
        {"Name", L"Name:", "Airway", STRING},
        {"Rem", L"Remarks:", "-", STRING},
        {"SD", L"Only one direction", "0", BOOLEAN},
        {"mea", L"MEA [feet]:", "0", INT},
        {"meaAvail", L"MEA available", "0", BOOLEAN},
        {"moca", L"MOCA [feet]:", "0", INT},
        {"mocaAvail", L"MOCA available", "0", BOOLEAN},
        {"maa", L"MAA [feet]:", "0", INT},
        {"maaAvail", L"MAA available", "0", BOOLEAN},
        {"highAltUsage", L"High altitude usage", "0", BOOLEAN},
        {"lowAltUsage", L"Low altitude usage", "0", BOOLEAN},
    };
    ElementEditor editor(context, chart, isNew, id);
    if (editor.runStage(form)) editor.store();
}
