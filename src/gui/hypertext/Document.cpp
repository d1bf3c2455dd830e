/*
 * Keeps a page as a tree of elements and takes it through loading, layout, scrolling and drawing.
 * Between frames processEvent() merely notes the finger and feeds the scroll. render() then
 * follows a waiting link, lays the page out if its width or style has changed, updates the scroll
 * and hands the finger to the elements. A link tapped while the page is drawn only leaves its
 * target in gotoTarget_, since loading replaces the tree.
 */
#include "gui/hypertext/Document.h"

#include <cmath>
#include <ostream>
#include <utility>

#include "foundation/files/assets.h"
#include "foundation/text/strings.h"
#include "graphics/screenRoot.h"
#include "gui/hypertext/hti.h"
#include "gui/toolkit/toolkitSecs.h"

using namespace irr;

/// Screen roots per second.
constexpr double MinimumScrollSpeed = 0.02;

/// A finger that moves by more than this part of the view taps nothing.
constexpr double TappingWay = 0.05;

Document::Document(IrrlichtDevice& device)
    : device_(device), scroll_(getScreenRoot(*device.getVideoDriver()) * MinimumScrollSpeed) {}

void Document::setHTI(std::string_view text) {
    root_.reset();  // first, to make room for pictures
    root_ = parseHTI(text, *this);
    // A width of -1 forces a new layout, and a page height of 0 makes layOut() start at the top
    // instead of keeping the old page's place. The finger is reset so that a press on the old page
    // can't tap something on the new one.
    layoutWidth_ = -1;
    pageHeight_ = 0;
    scroll_.setPosition(0);
    finger_ = PageView::Away;
}

void Document::gotoFile(const std::string& file, const char* workingDir) {
    if (file == currentFile_) return;
    if (workingDir) workingDir_ = appendMissingPathDelimeter(workingDir);
    if (!load(file)) return;
    // Reached only when the file could be read. A new page ends the way forward: after A, B, back
    // to A and then C, Forwards() has no target and Backwards() leads to A.
    forwardHistory_.clear();
    if (!currentFile_.empty()) backHistory_.push_back(currentFile_);
    currentFile_ = file;
}

void Document::gotoOnNextRender(const std::string& file) {
    gotoTarget_ = file;
    finger_ = PageView::Away;
}

void Document::goThrough(std::vector<std::string>& from, std::vector<std::string>& to) {
    if (from.empty()) return;
    // With A and B behind and C shown, going back puts C into the other list, makes B current and
    // leaves A. The name is copied before pop_back() destroys it.
    to.push_back(std::exchange(currentFile_, from.back()));
    from.pop_back();
    load(currentFile_);
}

bool Document::load(const std::string& file) {
    // Any load cancels a link that still waits, which would otherwise replace this page in the
    // next frame.
    gotoTarget_.clear();
    const auto text = loadFileWithAssetSupport(*device_.getFileSystem(), workingDir_ + file);
    if (text) setHTI(*text);
    return text.has_value();
}

void Document::processEvent(const SEvent::SMouseInput& mouse) {
    fingerPlace_.set(mouse.X, mouse.Y);
    switch (mouse.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            finger_ = scroll_.isCoasting() ? PageView::Away : PageView::Pressed;  // it only stops the page
            scroll_.press(mouse.Y, toolkitSecs());
            break;
        case EMIE_MOUSE_MOVED:
        case EMIE_LMOUSE_LEFT_UP:
            // A mouse that moves without a press changes nothing but fingerPlace_.
            if (!scroll_.isDragged()) break;
            scroll_.drag(mouse.Y);
            // In a view 600 pixels high the limit is 30 pixels. Once the finger is Away, it stays
            // so until the next press, so this drag can't tap any more.
            if (scroll_.getFingerWay(mouse.Y) > TappingWay * viewHeight_) finger_ = PageView::Away;
            if (mouse.Event == EMIE_MOUSE_MOVED) break;
            scroll_.lift(toolkitSecs());
            if (finger_ == PageView::Pressed) finger_ = PageView::Lifted;
            break;
        case EMIE_MOUSE_WHEEL:
            if (const int overflow = scroll_.getOverflow(); overflow > 0) {
                // Positions run from 0 to 1 over the overflow. With a view of 400 and an overflow
                // of 800, a notch is 0.125, which is 100 pixels or a quarter of the view.
                const float notch = viewHeight_ / (4.0f * overflow);
                scroll_.setPosition(std::clamp(scroll_.getPosition() - mouse.Wheel * notch, 0.0f, 1.0f));
            }
            break;
        default:
            break;
    }
}

void Document::layOut(const Style& style, const core::recti& area) {
    Style zoomed = style;
    if (style.font) {
        zoomed.size = style.font->getDefaultScale().X;
        // The size starts from the font's own scale each time, so zoom steps don't pile up over
        // the frames: a zoom_ of 2 gives the factor 1.21.
        zoomed.enlarge(std::pow(1.1, zoom_));
    }
    const bool changed = layoutWidth_ != area.getWidth() || !(layoutStyle_ == zoomed);
    // Has to be taken before the layout replaces pageHeight_. An offset of -300 on a page of 1000
    // is 0.3; if the page grows to 2000 in a view of 500, the position becomes 0.3 * 2000 / 1500 =
    // 0.4, so again 0.3 of the page lies above.
    const double partAbove = pageHeight_ > 0 ? -scroll_.getOffset() / double(pageHeight_) : 0;
    if (changed) {
        layoutStyle_ = zoomed;
        layoutWidth_ = area.getWidth();
        pageHeight_ = root_->calcRelativeViewPort(zoomed, layoutWidth_).getHeight();
    }
    viewHeight_ = area.getHeight();
    const int overflow = std::max(pageHeight_ - viewHeight_, 0);
    scroll_.setOverflow(overflow);
    // What the reader has before the eyes stays there.
    if (changed && overflow > 0)
        scroll_.setPosition(static_cast<f32>(std::min(partAbove * pageHeight_ / overflow, 1.0)));
}

void Document::render(const Style& style, const core::recti& area, const core::recti& clip) {
    // The name is moved out first, because load() clears gotoTarget_ and gotoFile() only has a
    // reference to what it is given.
    if (!gotoTarget_.empty()) gotoFile(std::exchange(gotoTarget_, {}));
    if (!root_) return;
    layOut(style, area);
    scroll_.update(toolkitSecs());

    PageView view{*device_.getVideoDriver(), clip, finger_, fingerPlace_};
    // Without a finger the elements get the place of the mouse cursor instead.
    if (finger_ == PageView::Away) view.pointer = device_.getCursorControl()->getPosition();
    if (!clip.isPointInside(view.pointer)) view.finger = PageView::Away;
    // A lifted finger lasts for one frame: the view has its own copy, and the next frame must not
    // tap again.
    if (finger_ == PageView::Lifted) finger_ = PageView::Away;
    root_->render(area.UpperLeftCorner + core::position2di(0, scroll_.getOffset()), view);
}

std::string Document::toHTML(const std::string& title) const {
    return "<!DOCTYPE HTML PUBLIC \"-//W3C//DTD HTML 4.01 Transitional//EN\" "
           "\"http://www.w3.org/TR/html4/loose.dtd\">\n"
           "<html>\n"
           "<head>\n"
           "<meta http-equiv=\"content-type\" content=\"text/html; charset=UTF-8\">\n"
           "<link rel=\"stylesheet\" type=\"text/css\" href=\"css/style.css\">\n"
           "<title>" +
           title +
           "</title>\n"
           "</head>\n"
           "<body style=\"margin-top:1%;margin-left:10%;margin-right:10%;\">\n" +
           (root_ ? root_->toHTML() : "") + "</body>\n</html>";
}

void Document::print(std::ostream& out) const {
    if (root_) root_->print(out, 0);
}
