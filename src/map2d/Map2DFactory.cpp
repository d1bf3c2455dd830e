/*
 * Lets the user edit the settings of a map panel, and makes panels from them. setup() works on the
 * ini section only, while loadSetupFromIni() reads a section into options_, which createPanel()
 * then uses. So edited settings reach a new panel only after they have been loaded.
 */
#include "map2d/Map2DFactory.h"

#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

// One entry for each setting, ended by a semicolon: key, label, default and kind of input. In a
// ONE_OF the choices stand in place of the default, and the semicolons between them are escaped so
// as not to end the entry. The keys and the background words must be those that MapOptions reads.
constexpr wchar_t settings[] =
    L"bgType,Background Map: ,none\\;vfr\\;low ifr\\;high ifr\\;auto,ONE_OF;"
    L"drawNose,Draw distance indicating nose,1,BOOLEAN;"
    L"noseLength,Nose length [NM or km]: ,10,INT;"
    L"terrainEnable,Terrain & Obstacles,1,BOOLEAN;"
    L"lowObstacles,Low Obstacles,0,BOOLEAN;"
    L"privateAirports,Private Airports,0,BOOLEAN;"
    L"heliports,Heliports,0,BOOLEAN;"
    L"succeedingProcedures,Succeeding Procedures,1,BOOLEAN;"
    L"lowIFR,Low IFR Fixes/Airways,1,BOOLEAN;"
    L"highIFR,High IFR Fixes/Airways,0,BOOLEAN;"
    L"airspaces,Airspaces,1,BOOLEAN;"
    L"marks,Marks (Flags),0,BOOLEAN;"
    L"chartElements,Chart Elements,1,BOOLEAN;"
    L"descriptions,Descriptions,1,BOOLEAN;"
    L"airspacesBelow,Render only airspaces below [ft]: ,9999,INT;"
    L"closed,Render closed airports,0,BOOLEAN;"
    L"glider,Render UL/Gliderports,0,BOOLEAN;"
    L"irrelevant,Render irrelevant (blacklisted) airspaces,0,BOOLEAN;"
    L"airways,Render Airways,0,BOOLEAN;"
    L"taxiways,Render Taxiways etc,1,BOOLEAN;"
    L"highways,Render Highways,1,BOOLEAN;"
    L"railways,Render Railways,1,BOOLEAN;"
    L"water,Render Water,1,BOOLEAN;"
    L"coastlines,Render Coastlines,0,BOOLEAN;"
    L"countryborders,Render Country Borders,1,BOOLEAN;"
    L"pois,Render Points of Interest,1,BOOLEAN;"
    L"cities,Render Cities/Villages/...,1,BOOLEAN;"
    L"peaks,Render Peaks,1,BOOLEAN;"
    L"trafficFilterAlt,Max. traffic altitude diff. [ft]:,0,INT;"
    L"textSize,Text Size 1=100%: ,1,DOUBLE;";

Map2DFactory::Map2DFactory(Context& context)
    : IPanelFactory(context), preview_(context.getPicture("media/map_preview.png")) {}

std::string Map2DFactory::getName() const { return Map2D::name; }

void Map2DFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    options_ = MapOptions::read(ini, section);
}

bool Map2DFactory::setup(IniFile& ini, const std::string& section) {
    // When the editor returns false, nothing below is written.
    if (!IniEditor(context_, section, settings, "Map2DOptions.hti").run(ini)) return false;
    // Reading and writing back brings free input into one form: a text size of 1 becomes 100, and
    // the background "ifr" becomes "low ifr".
    MapOptions::read(ini, section).write(ini, section);  // as they are understood
    ini.set(section, "SensorCount", "2");
    ini.set(section, "Sensor0", "-1");
    ini.set(section, "Sensor1", "-1");
    return true;
}

IniFile::Section Map2DFactory::getPreset(IPanel::OptimizedSettings settings) const {
    return MapOptions::getPreset(settings, context_.getStyle2D());
}

void Map2DFactory::renderPreview(const irr::core::recti& area) {
    // Without a picture the preview stays empty.
    if (preview_) context_.drawer->draw(preview_, area);
}

std::unique_ptr<IPanel> Map2DFactory::createPanel() {
    return std::make_unique<Map2D>(context_, MapSetup{.options = options_});
}
