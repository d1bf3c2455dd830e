#pragma once

#include <string>

#include "procedures/direct/DirectProcedure.h"
#include "procedures/plan/FlightPlan.h"

/// Makes direct-tos for 120 kt with all checks on, and needs no window.
class PlainFactory : public IProcedureFactory {
public:
    std::string getName() const override { return "Direct"; }
    IProcedure::Type getType() const override { return IProcedure::TYPE_DIRECT; }
    void renderPreview(const IndicatedProcedure*, irr::core::recti) override {}
    std::unique_ptr<IProcedure> Create() override { return to({}); }
    std::unique_ptr<IProcedure> CreateFromIni(IChart* chart, const IniFile* file, const std::string& section,
                                              unsigned index) override {
        return std::make_unique<DirectProcedure>(chart, file, section, index, this);
    }
    void writeGeneralValues(IProcedure* procedure) const override {
        procedure->targetGroundSpeed = 120;
        procedure->targetTurnRate = 2.5;
        procedure->checkAltitude = procedure->checkCourse = procedure->checkGroundSpeed = true;
    }

    std::unique_ptr<IProcedure> to(ChartPosition position, double altitude = IProcedure::autoAltitude) {
        auto direct = std::make_unique<DirectProcedure>(position, this);
        direct->setLocationAltitude(altitude);
        return direct;
    }
};

/// A procedure whose course list the test draws.
class DrawnProcedure : public IProcedure {
public:
    explicit DrawnProcedure(CourseList list, std::string name = {}, const CourseOrder& order = {})
        : IProcedure(&defaults_), name_(std::move(name)) {
        setCourse(std::move(list), order);
    }
    std::string getName() const override { return name_; }
    Type getType() const override { return TYPE_NULL; }
    void calculateCourseList(ChartPosition, double, double) override {}

private:
    static inline NullProcedureFactory defaults_;
    std::string name_;
};

/// A plan that starts where the test says.
class TestPlan : public FlightPlan {
public:
    using FlightPlan::append;
    using FlightPlan::chainCourseLists;
    using FlightPlan::deleteShortProcedures;

    std::optional<CourseElement> start;
    int changes = 0;

private:
    std::optional<CourseElement> findStart() const override { return start; }
    void OnPlanChanged() override { ++changes; }
    void OnProcedureRemoved() override {}
};
