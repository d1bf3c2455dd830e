/*
 * Draws a strip's background in up to two layers: a plain colour, then a sunken pane from either
 * the skin or a texture. Look decides which of them appear and is fixed at construction, as is the
 * border's width.
 */
#include "graphics/skin/AggregateSkinExtension.h"

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/screenRoot.h"

using namespace irr;
using namespace gui;

constexpr float textureCorner = 0.2f;

// The inset follows the screen's size at construction: 1920 by 1080 has a root of 1440, which
// gives 7.2 pixels. A later change of size doesn't reach it.
AggregateSkinExtension::AggregateSkinExtension(IExtendableSkin& skin, const Look& look)
    : IAggregatableSkinExtension(skin, look.highlight, look.pressedHighlight),
      look_(look),
      inset_(static_cast<float>(getScreenRoot(*skin.getDevice().getVideoDriver()) * 0.005)) {}

void AggregateSkinExtension::drawSunkenPane(IGUIElement* element, const core::recti& rectangle,
                                            const core::recti* clip) {
    if (look_.background) skin_.draw2DRectangle(element, *look_.background, rectangle, clip);
    if (!look_.sunkenPane) return;
    if (!look_.texture) {
        skin_.draw3DSunkenPane(element, skin_.getColor(EGDC_3D_HIGH_LIGHT), false, false, rectangle, clip);
        return;
    }

    // The clip rectangle is first cut down to the element, then widened by the border, so the
    // border shows only beside visible parts. An empty cut must return before that, or widening
    // would give it an area again.
    core::recti visible = rectangle;
    if (clip) {
        visible.clipAgainst(*clip);
        if (visible.getArea() == 0) return;
    }
    // The border lies around the element, so it may leave the clip rectangle.
    const core::recti withBorder(static_cast<s32>(visible.UpperLeftCorner.X - inset_),
                                 static_cast<s32>(visible.UpperLeftCorner.Y - inset_),
                                 static_cast<s32>(visible.LowerRightCorner.X + inset_),
                                 static_cast<s32>(visible.LowerRightCorner.Y + inset_));
    skin_.getDrawer2D().drawRectWithCorner(shrink(rectangle, 0), textureCorner, inset_, look_.texture,
                                           video::SColor(0xFFFFFFFF), clip ? &withBorder : nullptr);
}
