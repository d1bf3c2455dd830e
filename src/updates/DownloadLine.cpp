/*
 * Turns the progress of the downloads into one line of text and draws it at the bottom of the
 * panel area. An empty text means that nothing is shown, and update(), getTop() and render() all
 * go by it.
 */
#include "updates/DownloadLine.h"

#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "shell/Context.h"

using namespace irr;

void DownloadLine::update(const DownloadThread& downloads, double nowSecs) {
    constexpr double readingSecs = 0.5, bytesPerMB = 1e6;
    constexpr std::size_t longestName = 24;
    if (downloads.isIdle()) {
        if (!text_.empty()) text_ = L"";
        return;
    }
    if (nowSecs - measuredSecs_ < readingSecs) return;
    const auto progress = downloads.getProgress();
    if (!progress) return;

    // The first reading has nothing to compare with and shows 0. Later ones divide the bytes since
    // the last reading by the time: 3,000,000 bytes in 0.5 s are 6 MB/s.
    const double speed =
        text_.empty() ? 0 : (progress->arrivedBytes - measuredBytes_) / (nowSecs - measuredSecs_);
    // Whole numbers round down, so 199 of 200 bytes are 99 %. An empty total gives 0 instead of a
    // division by zero.
    const std::uint64_t percent =
        progress->totalBytes > 0 ? 100 * progress->presentBytes / progress->totalBytes : 0;
    const std::string figures = ": " + std::to_string(percent) + " %, " +
                                roundToString(speed / bytesPerMB, 2) + " MB/s, " +
                                std::to_string(progress->waitingCount + 1) + " left";
    text_ = (convertUtf8ToWString(progress->name).substr(0, longestName) + convertStringToWString(figures))
                .c_str();
    measuredSecs_ = nowSecs;
    measuredBytes_ = progress->arrivedBytes;
}

int DownloadLine::getTop() const {
    if (text_.empty()) return context_.getScreenHeight();
    return context_.getPanelArea().LowerRightCorner.Y - context_.getRecommendedButtonHeight();
}

void DownloadLine::render() const {
    if (text_.empty()) return;
    core::recti place = context_.getPanelArea();
    place.UpperLeftCorner.Y = getTop();
    context_.device->getVideoDriver()->draw2DRectangle(0xD0000000, place);
    context_.device->getGUIEnvironment()->getSkin()->getFont()->draw(text_, place, 0xFFFFFFFF, true, true);
}
