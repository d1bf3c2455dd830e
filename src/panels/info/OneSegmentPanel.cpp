#include "panels/info/OneSegmentPanel.h"

#include "app/Context.h"
#include "app/IniEditor.h"
#include "foundation/IniFile.h"
#include "foundation/strings.h"
#include "graphics/Drawer2D.h"
#include "panels/instruments/trustMarks.h"

using namespace irr;

namespace {

const video::SColor white{0xFFFFFFFF};
const video::SColor grey{0xFF808890};

/// Readable on a box of that colour.
video::SColor getLabelColor(video::SColor box) {
    return {255, 255 - box.getRed(), 255 - box.getGreen(), 255 - box.getBlue()};
}

/// Without the frame that may be around the box.
core::recti getInside(const core::recti& area) {
    const core::vector2di frame(getFrameWidth(area), getFrameWidth(area));
    return {area.UpperLeftCorner + frame, area.LowerRightCorner - frame};
}

core::recti getUpperHalf(core::recti area) {
    area.LowerRightCorner.Y -= area.getHeight() / 2;
    return area;
}

core::recti getLowerHalf(core::recti area) {
    area.UpperLeftCorner.Y = getUpperHalf(area).LowerRightCorner.Y;
    return area;
}

}  // namespace

OneSegmentPanel::OneSegmentPanel(Context& context, const INavigation* navigation, video::SColor colour,
                                 SegmentType type)
    : context_(context),
      colour_(colour),
      box_(*context.device->getVideoDriver(), *context.drawer, context.getPath("media/onesegment.png"), 0.4f,
           0.1f),
      cross_(context.device->getVideoDriver()->getTexture(context.getPath("media/gauge_none.png").c_str())),
      segment_(context, navigation, type) {}

void OneSegmentPanel::render(const core::recti& area) {
    const Trust trust = segment_.update();
    drawBox(area, trust);
    const core::recti inside = getInside(area);
    if (FlexibleFont* const font = context_.getFlexibleFont()) {
        label_.set(segment_.getLabel());
        label_.draw(*font, getUpperHalf(inside), getLabelColor(colour_));
        value_.set(segment_.getText());
        value_.draw(*font, getLowerHalf(inside), trust <= Trust::Doubtful ? white : grey);
    }
    if (trust == Trust::Old) drawCross(*context_.drawer, cross_, getLowerHalf(inside));
}

/// With a frame around a doubtful value, and dark without a value that counts.
void OneSegmentPanel::drawBox(const core::recti& area, Trust trust) const {
    if (trust == Trust::Doubtful) {
        box_.drawButton(area, nullptr, doubtfulColor);
        box_.drawButton(getInside(area), nullptr, colour_);
    } else {
        const video::SColor dark = colour_.getInterpolated(0xFF08090B, 0.3f);
        box_.drawButton(area, nullptr, trust == Trust::Good ? colour_ : dark);
    }
}

OneSegmentPanelFactory::OneSegmentPanelFactory(Context& context, const INavigation* navigation)
    : IPanelFactory(context),
      navigation_(navigation),
      preview_(
          context.device->getVideoDriver()->getTexture(context.getPath("media/onesegment.png").c_str())) {}

void OneSegmentPanelFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    const auto get = [&](const char* key) { return u32(convertStringTo<int>(ini.get(section, key))) & 0xFF; };
    colour_ = {255, get("Color.R"), get("Color.G"), get("Color.B")};
    SegmentValue::readType(ini.get(section, "Type"), type_);
}

bool OneSegmentPanelFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section,
                     {{"Color", L"Select Color", "0,0,128", IniEntry::COLOR_RGB},
                      {"Type", L"Type: ",
                       "HEADING;BEARING;ETE;ETA;DISTANCE;NEXTWPT;GROUNDSPEED;ALTITUDE;ALTITUDE_AGL;UTC;DATE;"
                       "POSITION;SATCOUNT;PRESSURE_INSIDE;PRESSURE_OUTSIDE;TEMPERATURE_INSIDE;"
                       "TEMPERATURE_OUTSIDE;PRESSURE_ALTITUDE_INSIDE",
                       IniEntry::ONE_OF}});
    const bool accepted = editor.run(ini);
    ini.set(section, "SensorCount", "0");
    return accepted;
}

void OneSegmentPanelFactory::renderPreview(const core::recti& area) {
    context_.drawer->setColor(colour_);
    context_.drawer->draw(preview_, area);
    context_.drawer->setColor(white);
    gui::IGUIFont* const font = context_.device->getGUIEnvironment()->getSkin()->getFont();
    if (!font) return;
    font->draw(SegmentValue::getPreviewLabel(type_), getUpperHalf(area), getLabelColor(colour_), true, true,
               &area);
    static const core::stringw noValue(L"n/A");
    font->draw(noValue, getLowerHalf(area), white, true, true, &area);
}

std::unique_ptr<IPanel> OneSegmentPanelFactory::createPanel() {
    return std::make_unique<OneSegmentPanel>(context_, navigation_, colour_, type_);
}
