#pragma once

/// The motion of content under a finger: it follows the finger and, once that is lifted, goes on for up to a
/// second, slower and slower. In whole pixels along one axis; times are seconds of any one clock.
class KineticScroll {
public:
    /// Below `minimumSpeed`, in pixels per second, the content stands still.
    explicit KineticScroll(double minimumSpeed) : minimumSpeed_(minimumSpeed) {}

    /// By how much the content is longer than what is seen of it. False when it is as before.
    bool setOverflow(int overflow);
    int getOverflow() const { return overflow_; }

    /// Where the content begins: 0 when its start is seen, -overflow when its end is.
    int getOffset() const { return offset_; }

    /// The offset as a part of the way, 0 to 1.
    float getPosition() const;
    /// Ends any motion.
    void setPosition(float position);

    // The finger, at its place along the axis

    void press(int place, double now);
    void drag(int place);
    void lift(double now);

    bool isDragged() const { return state_ == Dragged; }
    bool isCoasting() const { return state_ == Coasting; }
    /// How far the finger has moved since the press, and how far the content has.
    int getFingerWay(int place) const;
    int getContentWay() const;

    /// Call it once a frame. True when the content has moved by itself.
    bool update(double now);

private:
    void moveTo(double offset);

    enum State { Still, Dragged, Coasting };

    const double minimumSpeed_;
    int overflow_ = 0;
    int offset_ = 0;
    State state_ = Still;

    int pressPlace_ = 0;
    int offsetAtPress_ = 0;
    double releaseTime_ = 0;

    double speed_ = 0;  // pixels per second, as last measured under the finger
    int sampleOffset_ = 0;
    double sampleTime_ = 0;
};
