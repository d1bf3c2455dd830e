/*
 * Lays out labels so that they make room for each other, and draws them. Adding a label gives its
 * rectangle to the solver and marks a start as pending; rendering starts the descent in the
 * background and, once it has ended, takes the positions over into the boxes. Until then they are
 * drawn where they were. The solver works in a frame kept from the view, so moving the map needs
 * no new descent, but turning it does.
 */
#include "map2d/labels/LabelLayer.h"

#include "foundation/math/angles.h"
#include "graphics/contrast.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/FontScope.h"
#include "map2d/MapPainter.h"
#include "map2d/view/pixels.h"
#include "shell/Context.h"

using namespace irr;

constexpr double toleratedTurnDeg = 5;
constexpr unsigned solverSteps = 400;
constexpr double solverAngleStep = 0.017453292522222223;  // one degree
constexpr double solverThreshold = 0.01;
constexpr double solverSecs = 15;

static RectangleGradientDescent::Box getSpaceLimit(core::dimension2di screen) {
    // Six screens wide and high around the frame's origin: a screen of 1000 by 600 gives -3000 to
    // 3000 and -1800 to 1800.
    return {-3.0 * screen.Width, -3.0 * screen.Height, 3.0 * screen.Width, 3.0 * screen.Height};
}

/// As near to what is asked for as lets the text be read.
static video::SColor getBoxColour(const LabelLook& look) {
    const video::SColor box = look.backgroundColor.value_or(darkened(look.color));
    // Tries the wanted colour, then a darker one. If the letters can't be read on either, the
    // opposite of their own colour is taken without a further test.
    for (const video::SColor colour : {box, darkened(box)})
        if (getContrast(look.color, colour) >= readableContrast) return colour;
    return getOpposite(look.color);
}

LabelLayer::LabelLayer(const MapScene& scene)
    : scene_(scene), background_(scene.getPicture("label")), solver_(getSpaceLimit(scene.sizes.screen)) {}

void LabelLayer::dropRectangles() {
    // The abort must come first, as the rectangles belong to the worker while it runs.
    solver_.abort();
    solver_.getRectangleGradientDescent().clear();
}

void LabelLayer::clear() {
    dropRectangles();
    boxes_.clear();
    // The labels that are added next are reckoned in the view as it is now.
    frame_ = getViewFrame();
}

/// Around the middle of the view, not around the aircraft: only there is a pixel as wide as it is high.
RGDContent::Frame LabelLayer::getViewFrame() const {
    const MapView& view = scene_.view;
    return {view.getProjection().getBounds().getCentre(), view.getTopTrack(), view.getMetresPerPixel()};
}

RGDContent& LabelLayer::add(const LabelPlace& place, core::dimension2du size) {
    RGDContent& box = boxes_.emplace_back(place, size, frame_);
    box.calculateRGDRect(solver_, frame_);
    // Only marked here: solve() then starts one descent for all the labels added since the last
    // frame, not one for each.
    startPending_ = true;
    return box;
}

void LabelLayer::addRGDText(const std::wstring& text, const LabelPlace& place, const LabelLook& look) {
    const FlexibleFont* const font = scene_.context.getFlexibleFont();
    if (!accepting_ || !font || text.empty() || !scene_.options.descriptions) return;
    // Seen from too far away, only texts that are to be shown at any scale are taken.
    if (!look.alwaysShow && scene_.view.currentDegAreaOverScreenArea() > farthestTexts) return;

    const float scale = font->keepReadable(look.scale) * scene_.options.textSize;
    const core::dimension2du plain = font->getDimension(text.c_str());
    // The rectangle has the scaled size, while the letters go into their buffer unscaled and are
    // scaled on drawing: a text of 100 by 20 at scale 1.5 takes up 150 by 30 pixels.
    const core::dimension2du size(roundToPixel(plain.Width * scale), roundToPixel(plain.Height * scale));
    RGDContent::Text& label = add(place, size).text.emplace();
    font->fillMeshBuffer(label.letters, text.c_str(), font->getDefaultTabSize(), look.centreLines,
                         look.color);
    label.dimension = font->getDimensionWithTabs(text.c_str(), font->getDefaultTabSize(), {1, 1});
    label.scale = scale;
    label.halo = getOpposite(look.color);
    // The background's buffer then stays empty, by which drawText() knows that the letters need a
    // halo.
    if (!look.withBackground || !background_) return;

    // Built around the origin, so that drawing only has to shift it to the label's centre.
    const core::vector2df half(size.Width / 2.0f, size.Height / 2.0f);
    Drawer2D::fillRectWithCornerMeshBuffer(label.background, {-half, half}, 0.15f,
                                           static_cast<float>(scene_.sizes.measure * 0.003), background_,
                                           getBoxColour(look));
    set2DMaterialParams(label.background.Material, video::ETC_CLAMP, video::ETC_CLAMP,
                        video::EMT_TRANSPARENT_ALPHA_CHANNEL);
}

void LabelLayer::addRGDCallback(IRGDCallback& callback, long long elementId, const LabelPlace& place,
                                core::dimension2du size) {
    if (!accepting_) return;
    RGDContent& box = add(place, size);
    // Only the address is kept: the callback has to live as long as the box, which is until
    // clear().
    box.callback = &callback;
    box.elementId = elementId;
}

void LabelLayer::solve() {
    // The difference is taken across north: a frame at 358 degrees and a view at 2 are 4 apart,
    // which is tolerated.
    if (std::abs(Angle180(frame_.rotationDeg - scene_.view.getTopTrack())) > toleratedTurnDeg) {
        dropRectangles();
        frame_ = getViewFrame();
        for (RGDContent& box : boxes_) box.calculateRGDRect(solver_, frame_);
        // The descent itself starts in a later frame, once the view no longer turns away from the
        // new frame. While it keeps turning fast, rectangles are laid anew each time.
        startPending_ = true;
    } else if (startPending_) {
        startPending_ = false;
        solver_.start(solverSteps, solverAngleStep, solverThreshold, false, solverSecs);
        solving_ = true;  // also when it refuses: the boxes then go to where it would have begun
    }
    // Positions are read only after the end, since until then the worker is changing them. This
    // happens once for each descent.
    if (solving_ && !solver_.isRunning()) {
        solving_ = false;
        for (RGDContent& box : boxes_) box.backAnnotatePosition(frame_);
    }
}

core::recti LabelLayer::calcFinalRGDContentRect(const RGDContent& box) const {
    // The seen point is in pixels of the panel; adding the panel's corner makes it one of the
    // window.
    const core::vector2df centre =
        scene_.view.getSeenPoint(box.getLabelPosition()) + toFloat(scene_.view.getPanel().UpperLeftCorner);
    const core::vector2df half(box.getSize().Width / 2.0f, box.getSize().Height / 2.0f);
    return {roundToPixel(centre - half), roundToPixel(centre + half)};
}

void LabelLayer::render() {
    // Comes before the check for a font, so the layout goes on even when nothing can be drawn.
    solve();
    FlexibleFont* const font = scene_.context.getFlexibleFont();
    if (!font) return;
    const FontScope fontScope(*font);
    font->setDefaultFatness(font->getDefaultFatness() * 0.98f - 0.05f);

    const core::recti& panel = scene_.view.getPanel();
    for (const RGDContent& box : boxes_) {
        const core::recti area = calcFinalRGDContentRect(box);
        // Labels wholly outside the panel are left out of the drawing, but keep their place in the
        // layout.
        if (!area.isRectCollided(panel)) continue;
        if (box.text) {
            drawText(*box.text, area, *font);
        } else {
            // For this call the viewport is the whole screen, so the callback gets the panel's
            // rectangle to know its limits.
            const engine::ViewportScope window(scene_.driver, {{0, 0}, scene_.sizes.screen});
            box.callback->render(box, scene_.map, &panel);
        }
    }
}

void LabelLayer::drawText(const RGDContent::Text& text, const core::recti& area, FlexibleFont& font) const {
    const bool hasBox = text.background.getIndexCount() > 0;
    if (hasBox) {
        // The background is drawn in pixels of the panel, the letters below in those of the
        // window, hence the two rectangles.
        const core::recti inPanel = area - scene_.view.getPanel().UpperLeftCorner;
        const core::vector2df centre = toFloat(inPanel.UpperLeftCorner + inPanel.LowerRightCorner) / 2;
        scene_.drawer.draw2DMeshBuffer(text.background, centre, {1, 1}, 0, {0, 0});
    }
    FontScope fontScope(font);
    fontScope.setScale(text.scale);
    // On a box the contrast comes from its colour; without one the halo has to set the letters off
    // from the map.
    if (!hasBox) font.setDefaultHalo(text.halo);
    const core::vector2di rim(2, 2);  // outlines reach beyond the letters' own box
    font.drawFontMeshBuffer(text.letters, text.dimension,
                            {area.UpperLeftCorner - rim, area.LowerRightCorner + rim}, true, true, nullptr);
}
