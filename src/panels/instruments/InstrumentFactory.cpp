#include "panels/instruments/InstrumentFactory.h"

#include "foundation/math/rects.h"
#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "shell/Context.h"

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
