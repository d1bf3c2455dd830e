#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "gui/freeRoom.h"
#include "panels/TimedMessages.h"

class Context;

/// The box near the bottom of the screen in which the system tells the pilot something without a dialog. It
/// shows the timed messages as long as there are any, and then fades out. A tap dismisses them all. So that
/// no other tap does, the box keeps clear of all controls, and as far as it can of what panels show, and
/// nobody feels it or dismisses what it says before it could be read. Times are those of getMilliSecs(),
/// positions are pixels of the window.
class MessageLine {
public:
    explicit MessageLine(Context& context);

    TimedMessages& getMessages() { return messages_; }
    const TimedMessages& getMessages() const { return messages_; }
    /// See TimedMessages.
    void setAccepting(bool accepting);

    /// Shows a text of its own; an empty one changes nothing. `closeLine` draws a button's outline below it,
    /// for those who wouldn't think of tapping the box.
    void show(const std::wstring& text, irr::video::SColor background, irr::video::SColor textColor,
              int durationMs, bool closeLine, std::uint64_t nowMs);

    /// While disabled the box is neither seen nor felt.
    void setDisabled(bool disabled);

    /// Something that isn't the user interface's is drawn there in this frame.
    void keepClearOf(const irr::core::recti& place, OccupiedArea::Kind kind) {
        const OccupiedArea area{place, kind};
        if (std::ranges::find(occupied_, area) == occupied_.end()) occupied_.push_back(area);
    }

    /// An aircraft or a mast ahead is drawn there in this frame. Where there is free room the box doesn't lie
    /// on it, but it follows no movement: it steps aside once and stays there, until its usual place has been
    /// free for long.
    void keepInSight(const irr::core::recti& aircraft) { aircraft_.push_back(aircraft); }

    /// Widens the rows that the box keeps clear of while panels can be seen, until they are freed.
    void reserveRows(int top, int bottom) { reserved_.include(top, bottom); }
    void freeRows() { reserved_ = {}; }

    /// The font or the screen is another one.
    void OnFontChanged() { paragraphs_ = {}; }

    /// Draws the box over everything else, in this part of the window.
    void render(const irr::core::recti& room, std::uint64_t nowMs);

    /// Whether a finger there is the box's.
    bool covers(irr::core::position2di place) const;

    /// False when the event was the box's.
    bool processEvent(const irr::SEvent& event);

    struct Rows {
        int top = std::numeric_limits<int>::max(), bottom = 0;
        bool isEmpty() const { return top >= bottom; }
        void include(int otherTop, int otherBottom);
    };

    /// Where the parts of the box lie.
    struct Layout {
        Layout() = default;
        Layout(irr::core::dimension2di textSize, int screenWidth, int bottom, const Rows& reserved,
               bool closeLine, int buttonHeight);
        void moveTo(irr::core::position2di corner);
        irr::core::recti box, text, close;
    };

private:
    /// A text broken into lines, kept until it is another one.
    struct Paragraph {
        /// True when it was another one.
        bool fit(const std::wstring& newText, int newWidth, const irr::gui::IGUIFont& font);
        std::wstring text;
        int width = 0;  // at most
        irr::core::stringw wrapped;
        irr::core::dimension2di size;
    };

    void hide();
    void arrange(const irr::core::recti& room, std::uint64_t nowMs);
    void findPlace(const irr::core::recti& room, const Rows& reserved);
    void keepAside(const irr::core::recti& room);
    irr::core::recti getSurroundings(const irr::core::recti& aircraft) const;
    void stepAside(const irr::core::recti& room);
    void comeBack(std::uint64_t nowMs);
    bool covers(const irr::core::recti& area) const { return layout_.box.isRectCollided(area); }
    void draw() const;

    Context& context_;
    TimedMessages messages_;
    bool disabled_ = false;
    Rows reserved_;

    bool shown_ = false;
    bool pressed_ = false;       // by a finger that began inside
    std::uint64_t readMs_ = 0;   // what was told until then could be read when it began
    std::uint64_t frameMs_ = 0;  // when the box was drawn last
    std::uint64_t placeMs_ = 0;  // and when first at this place
    bool closeLine_ = false;
    std::wstring text_;
    std::array<Paragraph, 4> paragraphs_;  // the widest first
    std::size_t shownParagraph_ = 0;
    irr::video::SColor background_, textColor_;
    std::uint64_t startMs_ = 0;
    int durationMs_ = 0;

    Layout usual_, layout_;
    std::vector<OccupiedArea> occupied_, formerlyOccupied_;  // in this frame, and in the last one
    bool isChanging_ = false;                                // they differed

    std::vector<irr::core::recti> aircraft_;  // in this frame
    irr::core::vector2di aside_;              // offset of the box from its usual place, to uncover them
    std::uint64_t usualTakenMs_ = 0;          // when they were at that place last
    std::uint64_t searchMs_ = 0;              // when it looked for free room last
};
