#pragma once

#include <string>
#include <vector>

#include "foundation/irrlicht.h"

class IniFile;

// The panels as a configuration has them: in sections without a gap between their numbers, which also name
// the panels here. Later ones lie over earlier ones. Both orientations of the screen share the sections and
// the numbers of the pages, so a page is there as long as either has a panel on it.

std::string getPanelSection(int number);
int getPanelCount(const IniFile& ini);
int getPage(const IniFile& ini, int panel);

/// In fractions of the screen, from its upper left corner.
using ScreenPart = irr::core::rect<double>;

/// The rows of the screen that the menu leaves free: places of panels are stored relative to them.
struct PanelRows {
    PanelRows(int top, int bottom, int screenHeight)
        : top(double{1} * top / screenHeight), height(double{1} * (bottom - top) / screenHeight) {}

    double top, height;  // fractions of the screen
};

std::vector<int> settings_readCurrentPagePanels(const IniFile& ini, int page, bool portrait);
std::vector<ScreenPart> settings_readCurrentRectangles(const IniFile& ini, const std::vector<int>& panels,
                                                       const PanelRows& rows);
void writePanelRectangle(IniFile& ini, int panel, const ScreenPart& place, const PanelRows& rows);

/// At least 1.
int calcPageCountFromIni(const IniFile& ini);
/// Takes an empty page out, so that those behind it move up. False when the page isn't empty.
bool cleanPage(IniFile& ini, int page);

/// Lets a section that isn't counted yet be the last panel: on the first page, in a quarter of the room.
void appendPanel(IniFile& ini, const std::string& factoryName, int factoryIndex, bool portrait);
/// The numbers of all later panels change.
void removePanel(IniFile& ini, int panel);
/// Lays the panel over all others. It gets the last number.
void raisePanel(IniFile& ini, int panel);

// Both move a panel and return its new page. At either end a new page opens. A page left empty goes.

int movePanelToNextPage(IniFile& ini, int panel);
int movePanelToPreviousPage(IniFile& ini, int panel);
