#include "view3d/Map3DFactory.h"

#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"
#include "view3d/Map3D.h"

constexpr wchar_t settings[] =
    L"useSkyBox,Skybox,1,BOOLEAN;"
    L"renderSpeedBar,Render SpeedBar,1,BOOLEAN;"
    L"renderAltBar,Render AltitudeBar,1,BOOLEAN;"
    L"renderVSpeedBar,Render VerticalSpeedBar,1,BOOLEAN;"
    L"renderTrackBar,Render Track/BearingBar,1,BOOLEAN;"
    L"pfdVertRatio,Aspect Ratio of vertical PFD bars: ,0.3,DOUBLE;"
    L"speedRange,Speedrange of the SpeedBar [Knots]:,40,INT;"
    L"altRange,Altituderange of the AltitudeBar [feet]:,400,INT;"
    L"vSpeedRange,Verical Speedrange of the Vertical SpeedBar [feet/min]: ,400,INT;"
    L"trackRange,Range in degrees of the Track/BearingBar: ,40,INT;"
    L"terrain,Terrain & Obstacles,1,BOOLEAN;"
    L"lowObstacles,Low Obstacles,0,BOOLEAN;"
    L"privateAirports,Private Airports,0,BOOLEAN;"
    L"heliports,Heliports,0,BOOLEAN;"
    L"lowIFR,Low IFR Fixes,1,BOOLEAN;"
    L"highIFR,High IFR Fixes,0,BOOLEAN;"
    L"standAlone,standalone Fixes,0,BOOLEAN;"
    L"glider,Render UL/Gliderports,0,BOOLEAN;"
    L"closed,Render Closed Airports,0,BOOLEAN;"
    L"renderBank,Render bank angle / lateral acceleration,1,BOOLEAN;"
    L"renderTrueMagHeading,Render True/Mag. Heading,0,BOOLEAN;"
    L"renderTrueAirspeed,Render True Airspeed (if available),1,BOOLEAN;";

Map3DFactory::Map3DFactory(Context& context)
    : IPanelFactory(context), preview_(context.getPicture("media/map3d_preview.png")) {}

std::string Map3DFactory::getName() const { return Map3D::name; }

void Map3DFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    next_ = ViewSetup::read(ini, section);
}

bool Map3DFactory::setup(IniFile& ini, const std::string& section) {
    if (!IniEditor(context_, section, settings, "Map3DOptions.hti").run(ini)) return false;
    ini.set(section, "SensorCount", "0");
    return true;
}

void Map3DFactory::renderPreview(const irr::core::recti& area) {
    if (preview_) context_.drawer->draw(preview_, area);
}

std::unique_ptr<IPanel> Map3DFactory::createPanel() { return std::make_unique<Map3D>(context_, next_); }
