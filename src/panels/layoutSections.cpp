/*
 * Edits the panels of a configuration directly in its sections P0, P1 and so on, with PanelCount
 * as their number. getPanels() lists them for the functions that look at pages. Removing or
 * raising a panel closes the gap in the numbers with closeGap(), and a move that empties a page
 * closes the gap in the pages with cleanPage(). Nothing is saved to disk here: the result is in
 * the caller's IniFile.
 */
#include "panels/layoutSections.h"

#include <algorithm>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

std::string getPanelSection(int number) { return "P" + std::to_string(number); }

/// There are few panels and pages: a damaged number must neither take minutes nor overflow.
static int readNumber(const IniFile& ini, const std::string& section, const char* key) {
    return std::clamp(ini.getInt(section, key), -10000, 10000);
}

int getPanelCount(const IniFile& ini) { return readNumber(ini, "", "PanelCount"); }
static void setPanelCount(IniFile& ini, int count) { ini.set("", "PanelCount", std::to_string(count)); }

int getPage(const IniFile& ini, int panel) { return readNumber(ini, getPanelSection(panel), "Page"); }
static void setPage(IniFile& ini, int panel, int page) {
    ini.set(getPanelSection(panel), "Page", std::to_string(page));
}

/// Numbers without a section don't count.
static std::vector<int> getPanels(const IniFile& ini) {
    std::vector<int> panels;
    const int count = getPanelCount(ini);
    for (int i = 0; i < count; ++i)
        if (ini.isSectionAvailable(getPanelSection(i))) panels.push_back(i);
    return panels;
}

std::vector<int> settings_readCurrentPagePanels(const IniFile& ini, int page, bool portrait) {
    std::vector<int> panels = getPanels(ini);
    std::erase_if(panels, [&](int panel) {
        const bool isPortrait = ini.getFlag(getPanelSection(panel), "Portrait");
        return getPage(ini, panel) != page || isPortrait != portrait;
    });
    return panels;
}

std::vector<ScreenPart> settings_readCurrentRectangles(const IniFile& ini, const std::vector<int>& panels,
                                                       const PanelRows& rows) {
    std::vector<ScreenPart> places;
    for (const int panel : panels) {
        const auto read = [&ini, section = getPanelSection(panel)](const char* key) {
            return std::clamp(ini.getDouble(section, key), -10.0, 10.0);
        };
        // Only the vertical places depend on the free rows. With top 0.1 and height 0.8, a stored
        // 1 becomes 0.9.
        places.emplace_back(read("ViewPortSX"), rows.top + rows.height * read("ViewPortSY"),
                            read("ViewPortTX"), rows.top + rows.height * read("ViewPortTY"));
    }
    return places;
}

void writePanelRectangle(IniFile& ini, int panel, const ScreenPart& place, const PanelRows& rows) {
    const auto write = [&ini, section = getPanelSection(panel)](const char* key, double value) {
        ini.set(section, key, convertToString(value));
    };
    write("ViewPortSX", place.UpperLeftCorner.X);
    // Undoes the conversion in settings_readCurrentRectangles(), so both need the same rows, and
    // their height must not be 0.
    write("ViewPortSY", (place.UpperLeftCorner.Y - rows.top) / rows.height);
    write("ViewPortTX", place.LowerRightCorner.X);
    write("ViewPortTY", (place.LowerRightCorner.Y - rows.top) / rows.height);
}

int calcPageCountFromIni(const IniFile& ini) {
    // Starts at 1, so a configuration without panels has a page too. Panels on pages 0 and 2 make
    // 3, as the empty page between them counts.
    int count = 1;
    for (const int panel : getPanels(ini)) count = std::max(count, getPage(ini, panel) + 1);
    return count;
}

bool cleanPage(IniFile& ini, int page) {
    const std::vector<int> panels = getPanels(ini);
    // Looks at both orientations: a page that is empty in one may be in use in the other.
    if (std::ranges::any_of(panels, [&](int panel) { return getPage(ini, panel) == page; })) return false;
    for (const int panel : panels)
        if (const int other = getPage(ini, panel); other > page) setPage(ini, panel, other - 1);
    return true;
}

void appendPanel(IniFile& ini, const std::string& factoryName, int factoryIndex, bool portrait) {
    // The count is the first free number. Other keys that the section already holds stay in it.
    const int panel = std::max(getPanelCount(ini), 0);
    const std::string section = getPanelSection(panel);
    ini.set(section, "FactoryName", factoryName);
    ini.set(section, "FactoryIndex", std::to_string(factoryIndex));
    ini.set(section, "Page", "0");
    ini.set(section, "Portrait", portrait ? "1" : "0");
    ini.set(section, "ViewPortSX", "0.0");
    ini.set(section, "ViewPortSY", "0.0");
    ini.set(section, "ViewPortTX", "0.5");
    ini.set(section, "ViewPortTY", "0.5");
    setPanelCount(ini, panel + 1);
}

/// Gives the panels behind a removed one their new numbers.
static void closeGap(IniFile& ini, int gap) {
    // The count still includes the gap and isn't changed here: removePanel() lowers it afterwards,
    // raisePanel() fills the last number. With 4 panels and gap 1, P2 becomes P1 and P3 becomes
    // P2.
    const int count = getPanelCount(ini);
    for (int i = gap + 1; i < count; ++i) {
        const std::string from = getPanelSection(i), to = getPanelSection(i - 1);
        // When the next number has no section, the target must lose its own, or raisePanel() would
        // leave the raised panel in its old place as well.
        if (ini.isSectionAvailable(from))
            ini.moveSection(from, to);
        else
            ini.removeSection(to);
    }
}

void removePanel(IniFile& ini, int panel) {
    ini.removeSection(getPanelSection(panel));
    closeGap(ini, panel);
    setPanelCount(ini, getPanelCount(ini) - 1);
}

void raisePanel(IniFile& ini, int panel) {
    // Copied first, because closeGap() writes the next panel over this section.
    const IniFile::Section raised = ini.getSection(getPanelSection(panel));
    closeGap(ini, panel);
    ini.setSection(getPanelSection(getPanelCount(ini) - 1), raised);
}

int movePanelToNextPage(IniFile& ini, int panel) {
    const int page = getPage(ini, panel);
    setPage(ini, panel, page + 1);
    // The panel has left before this, so its old page can count as empty. If it was alone on page
    // 1, page 2 moves up and the panel is on page 1 again, together with those of page 2.
    return cleanPage(ini, page) ? page : page + 1;
}

int movePanelToPreviousPage(IniFile& ini, int panel) {
    int page = getPage(ini, panel) - 1;
    if (page < 0) {
        // No page lies before 0, so all panels go back by one to free it.
        for (const int other : getPanels(ini)) setPage(ini, other, getPage(ini, other) + 1);
        page = 0;
    }
    setPage(ini, panel, page);
    // In either case the panel came from page + 1. Closing that page doesn't renumber the panel's
    // own, which lies before it.
    cleanPage(ini, page + 1);
    return page;
}
