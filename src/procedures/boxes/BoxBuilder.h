#pragma once

#include <vector>

#include "foundation/Counted.h"
#include "procedures/course/CourseElement.h"

/// Where the aircraft is and how large a box. All in metres.
struct BoxRequest {
    ChartPosition position;
    double altitude = 0;
    float width = 33;
    float height = 33;
};

/// Lines a course list with boxes, 800 m apart, which the pilot flies through. Any thread may use it.
class BoxBuilder {
public:
    /// Copies the model: a frame of size 1 around the origin, open along z. Without one nothing is built.
    explicit BoxBuilder(const irr::scene::IMesh* model);

    /// Without boxes, but with room for all that build() puts in.
    Counted<irr::scene::SMesh> createMesh() const;

    /// Fills buffer 0 with the boxes ahead of the aircraft and buffer 1 with those behind, in the metre frame
    /// of its position. False when the course has no direction there.
    bool build(irr::scene::SMesh& mesh, const CourseList& course, const BoxRequest& request) const;

    /// How far the boxes of one mesh reach, in metres.
    double getRange() const;

private:
    class Row;

    std::vector<irr::video::S3DVertex> vertices_;
    std::vector<irr::u16> indices_;
    int maxSingleCopyCount_ = 0;  // boxes that a buffer holds
};
