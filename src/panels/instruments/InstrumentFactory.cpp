#include "panels/instruments/InstrumentFactory.h"

#include "app/Context.h"
#include "foundation/IniFile.h"
#include "foundation/rects.h"
#include "graphics/Drawer2D.h"

InstrumentFactory::InstrumentFactory(Context& context, std::string name, const std::string& preview)
    : IPanelFactory(context),
      name_(std::move(name)),
      preview_(context.getPicture("media/" + preview + ".png")) {}

bool InstrumentFactory::setup(IniFile& ini, const std::string& section) {
    ini.set(section, "SensorCount", "1");
    ini.set(section, "Sensor0", "-1");
    return true;
}

void InstrumentFactory::renderPreview(const irr::core::recti& area) {
    if (preview_) context_.drawer->draw(preview_, makeQuadratic(area));
}
