#pragma once

#include <functional>
#include <optional>

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"

class SensorManager;

/// A compass rose that turns with the heading, a marker that the pilot sets by touching it, and a pointer to
/// the course of the procedure flown.
class Compass final : public RoundInstrument {
public:
    /// The bearing in degrees to where the procedure leads next. None while no procedure is flown.
    using CourseSource = std::function<std::optional<double>()>;

    Compass(Context& context, CourseSource getCourse);

    std::string getName() const override { return "Compass"; }
    bool processEvent(const irr::SEvent& event) override;

    /// For an instrument outside of the layout: with an outline, it also has a ground of its own.
    void setStyle(irr::video::SColor corners, const irr::video::SColor* outline);

    struct Heading {
        Trust trust = Trust::None;
        double degrees = 0;
    };
    /// What the source of headings tells, or the track if it only has that.
    static Heading getHeading(const SensorManager& sensors);

private:
    Trust drawDial() override;
    void drawMarker(double bearing, irr::video::SColor color);

    const CourseSource getCourse_;
    irr::video::ITexture* const rose_;
    irr::video::ITexture* const aircraft_;
    irr::video::ITexture* const marker_;
    double heading_ = 0;        // the last one known
    double markedBearing_ = 0;  // as the rose has it
};

class CompassFactory final : public InstrumentFactory {
public:
    CompassFactory(Context& context, Compass::CourseSource getCourse)
        : InstrumentFactory(context, "Compass", "comp_preview"), getCourse_(std::move(getCourse)) {}

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<Compass>(context_, getCourse_); }

    const Compass::CourseSource getCourse_;
};
