/*
 * Each drawing starts by updating the segment, and the trust that this returns decides the look of
 * the whole box: its ground, the text colour, a frame or a cross. Label and value each get half of
 * the inside, and their colours are derived from the ground so that they stay readable on it. The
 * factory keeps the colour and type last loaded, uses them for the preview and passes them to the
 * panels it makes.
 */
#include "panels/info/OneSegmentPanel.h"

#include <cmath>

#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "panels/info/boxColours.h"
#include "panels/instruments/trustMarks.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

namespace {

const video::SColor white{0xFFFFFFFF};
const video::SColor grey{0xFF808890};

/// Clear of the frame that may be around the box.
core::recti getInside(const core::recti& area) {
    // The sides lose twice as much as top and bottom.
    const core::vector2di frame(2 * getFrameWidth(area), getFrameWidth(area));
    return {area.UpperLeftCorner + frame, area.LowerRightCorner - frame};
}

/// Lines are higher than their capitals and figures. With the empty parts outside, more of the box is filled.
core::recti addEmptyParts(core::recti line, f32 above, f32 below) {
    // Measured before either edge moves, so both shares refer to the original height: 100 pixels
    // with 0.15 above and below become 130.
    const auto height = f32(line.getHeight());
    line.UpperLeftCorner.Y -= s32(std::lround(height * above));
    line.LowerRightCorner.Y += s32(std::lround(height * below));
    return line;
}

core::recti getUpperHalf(core::recti area) {
    area.LowerRightCorner.Y -= area.getHeight() / 2;
    return area;
}

core::recti getLowerHalf(core::recti area) {
    // Starting where the upper half ends leaves no gap at odd heights: 101 is split into 51 and
    // 50.
    area.UpperLeftCorner.Y = getUpperHalf(area).LowerRightCorner.Y;
    return area;
}

}  // namespace

OneSegmentPanel::OneSegmentPanel(Context& context, const INavigation& navigation, video::SColor colour,
                                 SegmentType type)
    : context_(context),
      colour_(colour),
      box_(*context.device->getVideoDriver(), *context.drawer, context.getPath("media/onesegment.png"), 0.4f,
           0.1f),
      cross_(context.getPicture("media/gauge_none.png")),
      segment_(context, navigation, type) {}

/// Dark unless the value counts, and framed when it is doubtful.
void OneSegmentPanel::render(const core::recti& area) {
    const Trust trust = segment_.update();
    const bool counts = trust <= Trust::Doubtful;
    // In Irrlicht the factor is the share of the colour itself, so 30 percent of it remains: a
    // blue of 128 becomes 46.
    const video::SColor ground = counts ? colour_ : colour_.getInterpolated(0xFF08090B, 0.3f);
    box_.drawButton(area, nullptr, ground);
    if (trust == Trust::Doubtful) drawDoubtfulFrame(*context_.device->getVideoDriver(), area);
    const core::recti inside = getInside(area);
    // Without a font the box, frame and cross are still drawn.
    if (FlexibleFont* const font = context_.getFlexibleFont()) {
        label_.set(segment_.getLabel());
        label_.draw(*font, addEmptyParts(getUpperHalf(inside), 0.15f, 0), getLabelColour(colour_, ground));
        value_.set(segment_.getText());
        value_.draw(*font, addEmptyParts(getLowerHalf(inside), 0.15f, 0.15f),
                    getVisibleColour(counts ? white : grey, ground));
    }
    // The cross covers just the value, so the label still tells what is missing.
    if (trust == Trust::Old) drawCross(*context_.drawer, cross_, getLowerHalf(inside));
}

OneSegmentPanelFactory::OneSegmentPanelFactory(Context& context, const INavigation& navigation)
    : IPanelFactory(context), navigation_(navigation), preview_(context.getPicture("media/onesegment.png")) {}

void OneSegmentPanelFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    colour_ = readBoxColour(ini, section);
    SegmentValue::readType(ini.get(section, "Type"), type_);
}

bool OneSegmentPanelFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section,
                     {getBoxColourEntry(), {"Type", L"Type: ", SegmentValue::listTypes(), IniEntry::ONE_OF}},
                     "PanelSetup.hti");
    const bool accepted = editor.run(ini);
    // Written whether or not the pilot accepts; the returned value alone tells which.
    ini.set(section, "SensorCount", "0");
    return accepted;
}

void OneSegmentPanelFactory::renderPreview(const core::recti& area) {
    context_.drawer->setColor(colour_);
    context_.drawer->draw(preview_, area);
    // The drawer is shared, and the box colour left in it would tint later pictures.
    context_.drawer->setColor(white);
    gui::IGUIFont* const font = context_.device->getGUIEnvironment()->getSkin()->getFont();
    if (!font) return;
    font->draw(SegmentValue::getPreviewLabel(type_), getUpperHalf(area), getLabelColour(colour_, colour_),
               true, true, &area);
    static const core::stringw noValue(L"n/A");
    font->draw(noValue, getLowerHalf(area), getVisibleColour(white, colour_), true, true, &area);
}

std::unique_ptr<IPanel> OneSegmentPanelFactory::createPanel() {
    return std::make_unique<OneSegmentPanel>(context_, navigation_, colour_, type_);
}
