#include "charts/editors/AirportFactory.h"

#include "charts/IChart.h"
#include "charts/editors/forms.h"
#include "charts/elements/airport/runways.h"

using enum IniEntry::ValueType;

static Form makeAirportForm() {
    const Form fields = {
        {"Ident", L"Identifier: ", "XXXX", STRING},
        {"Name", L"Name: ", "Airport", STRING},
        makeRemarksRow(),
        {"Ele", L"Elevation [feet]: ", "0", INT},
        {"Fuel", L"Fuel: ", "100LL, JETA1", STRING},
        {"Clsd", L"Closed", "0", BOOLEAN},
        {"Heli", L"Heliport", "0", BOOLEAN},
        {"Prv", L"Private", "0", BOOLEAN},
        {"Gldr", L"Glider activities", "0", BOOLEAN},
        {"FreqCnt", L"#Frequencies: ", "1", INT},
        {"RunCnt", L"#Runways: ", "1", INT},
        {"Towered", L"Towered Airport", "0", BOOLEAN},
        {"Military", L"Military Airport", "0", BOOLEAN},
        {"TPAlt", L"Traffic Pattern Altitude (AGL) [feet]:", "1000", INT},
    };
    return join({makePointRows(IChartElement::AIRPORT), fields});
}

static Form makeRunwayForm() {
    return {
        {"Type", L"Type: ", IniEntry::joinChoices(surfaceWords), ONE_OF},
        {"Len", L"Length [feet]: ", "0", INT},
        {"Width", L"Width [feet]: ", "0", INT},
        {"Dir", L"Direction [°]: ", "180", INT},
        {"TP0", L"Left traffic? (this side)", "1", BOOLEAN},
        {"TP1", L"Left traffic? (other side)", "1", BOOLEAN},
        {"Light", L"Light", "0", BOOLEAN},
        {"Lat0", L"Threshhold latitude if available (this side) [°]:", "", DOUBLE},
        {"Long0", L"Threshhold longitude if available (this side) [°]:", "", DOUBLE},
        {"Lat1", L"Threshhold latitude if available (other side) [°]:", "", DOUBLE},
        {"Long1", L"Threshhold longitude if available (other side) [°]:", "", DOUBLE},
        {"Ele0", L"Elevation if available (this side) [feet]:", "", DOUBLE},
        {"Ele1", L"Elevation if available (other side) [feet]:", "", DOUBLE},
        {"Name0", L"Name e.g. 36L (this side):", "", STRING},
        {"Name1", L"Name e.g. 18R (other side):", "", STRING},
        {"Slope0", L"Glide slope in degrees (this side):", "", DOUBLE},
        {"Slope1", L"Glide slope in degrees (other side):", "", DOUBLE},
    };
}

static Form makeFrequencyForm() {
    return {
        {"Name", L"Frequency Name: ", "", STRING},
        {"MHZ0", L"Frequency (Megahertz): ", "", INT},
        {"KHZ0", L"Frequency (Kilohertz): ", "", INT},
    };
}

/// Their approaches stay as they are.
static bool editRunways(ElementEditor& editor) {
    IniFile& file = editor.getFile();
    for (std::size_t i = 0, count = getEnteredCount(editor, "RunCnt"); i < count; ++i) {
        const std::string section = AirportElement::getRunwaySection(i);
        for (const char* key : {"App0Cnt", "App1Cnt"})
            if (file.get(section, key).empty()) file.set(section, key, "0");
        if (!editor.runStage(makeRunwayForm(), section)) return false;
    }
    return true;
}

/// Each group keeps only its first frequency.
static bool editFrequencies(ElementEditor& editor) {
    for (std::size_t i = 0, count = getEnteredCount(editor, "FreqCnt"); i < count; ++i) {
        const std::string section = AirportElement::getFrequencySection(i);
        editor.getFile().set(section, "Count", "1");
        if (!editor.runStage(makeFrequencyForm(), section)) return false;
    }
    return true;
}

/// 0 where it is unknown.
static void layOnGround(Context& context, ElementEditor& editor) {
    editor.getFile().set("", "Ele", std::to_string(findGroundFt(context, editor).value_or(0)));
}

void AirportFactory::edit(Context& context, IChart& chart, bool isNew, int id,
                          const ChartPosition* position) const {
    ElementEditor editor(context, chart, isNew, id);
    presetPosition(editor, position);
    if (!isNew) {  // the element has joined groups of one name, but the forms ask for each that was entered
        const IniFile stored = chart.getCustomElementIni(id);
        for (const auto& [section, keys] : stored.getSections())
            if (section.starts_with("Freq")) editor.getFile().setSection(section, keys);
    }
    if (isNew) layOnGround(context, editor);
    const std::string offeredElevation = editor.getFile().get("", "Ele");
    if (!editor.runStage(makeAirportForm())) return;
    const bool isElevationLeft = editor.getFile().get("", "Ele") == offeredElevation;
    if (!editRunways(editor) || !editFrequencies(editor)) return;
    if (isNew && isElevationLeft) layOnGround(context, editor);  // where he has moved it to
    editor.store();
}
