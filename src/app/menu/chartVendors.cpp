#include "app/menu/chartVendors.h"

#include "charts/IChart.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

static void switchVendor(Context& context, int index) {
    PanelManager& panels = *context.panelManager;
    panels.getStandardLoadingCallback()->nextStep();
    context.chart->setCurrentVendor(index);

    const std::string path = context.getPath("data/data.ini");
    IniFile settings(path);
    settings.set("", "Vendor", context.chart->getVendorName(index));
    if (!settings.save(path)) panels.tellOfLostChanges();
    panels.OnChartChanged();
}

void openChartVendors(Context& context, PopUpMenu& popUp) {
    const IChart& chart = *context.chart;
    std::vector<PopUpMenu::Row> rows;
    for (int i = 0; i < chart.getVendorCount(); ++i) {
        const std::wstring name = convertUtf8ToWString(chart.getVendorName(i));
        rows.push_back({i == chart.getCurrentVendor() ? name + L" (in use)" : name,
                        [&context, i] { switchVendor(context, i); }});
    }
    if (rows.empty())
        showMessageBox(*context.device, L"No charts are installed.");
    else
        popUp.open(L"Chart vendor", std::move(rows));
}
