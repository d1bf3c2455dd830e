/*
 * Stamps copies of a frame model along a course into two mesh buffers. The constructor flattens
 * the model into one vertex and one index list and works out how many copies fit a buffer;
 * createMesh() reserves that much, and build() refills the same buffers at each call. It starts at
 * the segment closest to the aircraft and works outwards both ways, while a Row per buffer counts
 * down the room left.
 */
#include "procedures/boxes/BoxBuilder.h"

#include <algorithm>
#include <cmath>

#include "procedures/course/flatMap.h"
#include "procedures/course/lines.h"

using namespace irr;

namespace {

constexpr float spacingMetres = 800;
constexpr float boxDepthMetres = 66;
constexpr int maxVertexCount = 32000;  // of a buffer, whose indices have 16 bits
constexpr int maxBoxCount = 500;
constexpr double maxRangeMetres = 40000;
constexpr u32 entryBoxColor = 0xFF46D1FF, boxColor = 0xFFFF50FF;

/// From one point of the course to its neighbour, in the metre frame.
struct Segment {
    // The turn takes the shorter way round: from 350 to 10 degrees it is +20, so a box half way is
    // turned to 360 and not to 180.
    Segment(const ChartPosition& reference, const CourseElement& from, const CourseElement& to)
        : start(ChartPosition2Vector3df(reference, from.position, static_cast<float>(from.altitude))),
          way(ChartPosition2Vector3df(reference, to.position, static_cast<float>(to.altitude)) - start),
          length(way.getLength()),
          startCourse(from.course),
          turn(Angle180(to.course - from.course)),
          color(from.isEntry || to.isEntry ? entryBoxColor : boxColor) {}

    // Initialised in the order declared here: `way` needs `start`, and `length` needs `way`.
    const core::vector3df start, way;
    const float length;
    const double startCourse, turn;
    const video::SColor color;
};

}  // namespace

/// The boxes in one buffer.
class BoxBuilder::Row {
public:
    Row(const BoxBuilder& model, scene::IMeshBuffer* buffer, const BoxRequest& request)
        : model_(model),
          buffer_(*static_cast<scene::SMeshBuffer*>(buffer)),
          size_(request.width, request.height, boxDepthMetres),
          room_(std::min(model.maxSingleCopyCount_, maxBoxCount)) {
        buffer_.Vertices.set_used(0);  // clear() would free them
        buffer_.Indices.set_used(0);
    }

    bool hasRoom() const { return room_ > 0; }

    void add(const Segment& segment, float metres) {
        batchRect(segment, metres / segment.length);
        --room_;
    }

    /// From its start, and short of its end.
    void batchRectLine(const Segment& segment) {
        if (segment.length < 1e-7) return;
        // The first box stands at the start, so short segments of a curve get one each, and 1700 m
        // gets them at 0, 800 and 1600 m. The end is left to the next segment's start.
        for (float metres = 0; metres < segment.length && hasRoom(); metres += spacingMetres)
            add(segment, metres);
    }

    /// Isn't counted.
    void addEnd(const Segment& segment) { batchRect(segment, 1); }

    void finish() {
        // The buffers are hinted as static, so Irrlicht uploads new contents only after they are
        // marked as changed.
        buffer_.setDirty();
        buffer_.recalculateBoundingBox();
    }

private:
    // Scales, turns and then moves: a turn after the move would swing the box round the frame's
    // origin. Only the heading is applied, so boxes stay upright on a climb.
    void batchRect(const Segment& segment, float part) {
        core::matrix4 rotation;
        rotation.setRotationDegrees({0, static_cast<float>(segment.startCourse + part * segment.turn), 0});
        const core::vector3df centre = segment.start + segment.way * part;
        // Taken before the vertices go in, since the model's indices count from 0: in the third
        // copy of a 24-vertex model, index 5 becomes 53.
        const u32 first = buffer_.Vertices.size();
        for (video::S3DVertex vertex : model_.vertices_) {
            vertex.Pos *= size_;
            rotation.rotateVect(vertex.Pos);
            vertex.Pos += centre;
            rotation.rotateVect(vertex.Normal);
            vertex.Color = segment.color;
            buffer_.Vertices.push_back(vertex);
        }
        for (const u16 index : model_.indices_) buffer_.Indices.push_back(static_cast<u16>(first + index));
    }

    const BoxBuilder& model_;
    scene::SMeshBuffer& buffer_;
    const core::vector3df size_;
    int room_;
};

BoxBuilder::BoxBuilder(const scene::IMesh* model) {
    for (u32 b = 0; model && b < model->getMeshBufferCount(); ++b) {
        const scene::IMeshBuffer& buffer = *model->getMeshBuffer(b);
        // The indices go first, while the size of `vertices_` is still the number of vertices from
        // earlier buffers.
        for (u32 i = 0; i < buffer.getIndexCount(); ++i)
            indices_.push_back(static_cast<u16>(vertices_.size() + buffer.getIndices()[i]));
        for (u32 i = 0; i < buffer.getVertexCount(); ++i)
            vertices_.emplace_back(buffer.getPosition(i), buffer.getNormal(i), video::SColor(0),
                                   buffer.getTCoords(i));
    }
    // 24 vertices give 1333 copies; more than 32000 give 0, and then build() refuses, as it does
    // without a model.
    if (!vertices_.empty()) maxSingleCopyCount_ = maxVertexCount / static_cast<int>(vertices_.size());
}

Counted<scene::SMesh> BoxBuilder::createMesh() const {
    Counted<scene::SMesh> mesh(new scene::SMesh);
    for (int i = 0; i < 2; ++i) {
        const Counted<scene::SMeshBuffer> buffer(new scene::SMeshBuffer);
        buffer->Vertices.reallocate(static_cast<u32>(vertices_.size() * maxSingleCopyCount_));
        buffer->Indices.reallocate(static_cast<u32>(indices_.size() * maxSingleCopyCount_));
        buffer->setHardwareMappingHint(scene::EHM_STATIC);
        mesh->addMeshBuffer(buffer.get());
    }
    return mesh;
}

double BoxBuilder::getRange() const {
    return std::min<double>(maxSingleCopyCount_ * spacingMetres, maxRangeMetres);
}

bool BoxBuilder::build(scene::SMesh& mesh, const CourseList& course, const BoxRequest& request) const {
    if (course.size() < 2 || maxSingleCopyCount_ == 0) return false;
    const auto getSegment = [&](std::size_t from, std::size_t to) {
        return Segment(request.position, course[from], course[to]);
    };
    const std::size_t start = findClosestSegment(course, request.position), last = course.size() - 1;
    const Segment closest = getSegment(start, start + 1);
    // The negation also refuses a length that isn't a number. The length is a divisor below.
    if (!(closest.length > 0.0001f)) return false;
    const core::vector3df aircraft(0, static_cast<float>(request.altitude), 0);
    // Metres along the segment to the point nearest the aircraft, whose x and z are 0 because the
    // frame has its origin there. At 1900 m of 3000 m the boxes ahead begin at 2400 m, and those
    // behind stand at 1600, 800 and 0 m.
    const float abeam =
        std::clamp((aircraft - closest.start).dotProduct(closest.way) / closest.length, 0.f, closest.length);

    Row ahead(*this, mesh.getMeshBuffer(0), request), behind(*this, mesh.getMeshBuffer(1), request);
    float metres = std::min(std::ceil(abeam / spacingMetres) * spacingMetres, closest.length);
    for (; metres <= closest.length && ahead.hasRoom(); metres += spacingMetres) ahead.add(closest, metres);
    if (start + 1 == last && ahead.hasRoom()) ahead.addEnd(closest);
    for (metres = std::floor(abeam / spacingMetres) * spacingMetres; metres >= 0 && behind.hasRoom();
         metres -= spacingMetres)
        behind.add(closest, metres);

    for (std::size_t i = start + 1; i < last && ahead.hasRoom(); ++i)
        ahead.batchRectLine(getSegment(i, i + 1));
    if (start + 1 < last && ahead.hasRoom()) behind.addEnd(getSegment(last - 1, last));
    for (std::size_t i = start; i > 0 && behind.hasRoom(); --i) behind.batchRectLine(getSegment(i, i - 1));

    ahead.finish();
    behind.finish();
    // Is made from the bounding boxes of the buffers, so both rows have to be finished first.
    mesh.recalculateBoundingBox();
    return true;
}
