#include "view3d/scene/tunnel.h"

#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"

using namespace irr;

namespace {

constexpr float shortestLeg = 1e-7f;

struct Leg {
    Leg(ChartPosition aircraft, const CourseElement& from, const CourseElement& to)
        : start(ChartPosition2Vector3df(aircraft, from.position, f32(from.altitude))),
          way(ChartPosition2Vector3df(aircraft, to.position, f32(to.altitude)) - start),
          length(way.getLength()),
          startCourse(from.course),
          turn(Angle180(to.course - from.course)),
          isEntry(from.isEntry || to.isEntry) {}

    TunnelFrame at(float share) const {
        return {start + way * share, f32(startCourse + share * turn), isEntry};
    }

    const core::vector3df start, way;
    const float length;
    const double startCourse, turn;
    const bool isEntry;
};

}  // namespace

void placeTunnelFrames(const CourseList& course, ChartPosition aircraft, double altitude, float spacing,
                       std::vector<TunnelFrame>& frames) {
    frames.clear();
    if (course.size() < 2) return;
    const std::size_t first = findClosestSegment(course, aircraft), last = course.size() - 1;
    const auto getLeg = [&](std::size_t from, std::size_t to) {
        return Leg(aircraft, course[from], course[to]);
    };
    const Leg nearest = getLeg(first, first + 1);
    if (!(nearest.length >= shortestLeg)) return;
    const core::vector3df toAircraft = core::vector3df(0, f32(altitude), 0) - nearest.start;
    const float abeam = std::clamp(toAircraft.dotProduct(nearest.way) / nearest.length, 0.f, nearest.length);

    int room = 0;
    const auto add = [&](const Leg& leg, float metres) {
        frames.push_back(leg.at(metres / leg.length));
        --room;
    };
    const auto addAlong = [&](const Leg& leg) {
        if (leg.length < shortestLeg) return;
        for (float metres = 0; metres < leg.length && room > 0; metres += spacing) add(leg, metres);
    };

    room = 100;
    const float next = std::min(std::ceil(abeam / spacing) * spacing, nearest.length);
    for (float metres = next; metres <= nearest.length && room > 0; metres += spacing) add(nearest, metres);
    for (std::size_t i = first + 1; i < last && room > 0; ++i) addAlong(getLeg(i, i + 1));
    if (room > 0) frames.push_back(getLeg(last - 1, last).at(1));

    room = 50;
    for (float metres = std::floor(abeam / spacing) * spacing; metres >= 0 && room > 0; metres -= spacing)
        add(nearest, metres);
    for (std::size_t i = first; i > 0 && room > 0; --i) addAlong(getLeg(i, i - 1));
}
