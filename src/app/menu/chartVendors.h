#pragma once

#include "app/menu/PopUpMenu.h"

/// Lets the user choose whose charts are shown, from now on and after the next start.
void openChartVendors(Context& context, PopUpMenu& popUp);
