/*
 * Builds box meshes on a thread and passes them to the main thread under one mutex. handOver()
 * leaves the request and any new course and collects a finished mesh; procMain() looks once a
 * period whether there is reason to build. `newMeshAvailable_` decides who may touch `loading_`:
 * the thread while it is false, handOver() once it is true.
 */
#include "procedures/boxes/ProcedureBoxes.h"

#include <utility>

#include "foundation/geo/geodesy.h"
#include "graphics/meshes.h"

ProcedureBoxes::ProcedureBoxes(irr::video::IVideoDriver& driver, const irr::scene::IMesh* model,
                               std::chrono::milliseconds period)
    : driver_(driver),
      builder_(model),
      period_(period),
      thread_([this](std::stop_token stop) { procMain(stop); }) {}

ProcedureBoxes::~ProcedureBoxes() {
    thread_.request_stop();
    // The thread may still be writing to `loading_`, so it has to end before the meshes are
    // touched.
    thread_.join();
    for (const Mesh* each : {&active_, &buffer_, &loading_}) removeMeshHardwareBuffers(driver_, *each->mesh);
}

bool ProcedureBoxes::handOver(const std::optional<BoxRequest>& request, const CourseList* newCourseList) {
    const std::lock_guard lock(mutexMessageAndPos_);
    request_ = request;
    if (newCourseList) newCourseList_ = *newCourseList;
    updateExecuted_ = true;
    if (newMeshAvailable_) std::swap(loading_, buffer_);
    return std::exchange(newMeshAvailable_, false);
}

void ProcedureBoxes::procMain(std::stop_token stop) {
    CourseList course;
    std::optional<ChartPosition> lastBuildPosition;  // none until the present course has its boxes
    std::condition_variable_any sleep;
    std::unique_lock lock(mutexMessageAndPos_);
    while (!sleep.wait_for(lock, stop, period_, [&] { return stop.stop_requested(); })) {
        if (newMeshAvailable_ || !std::exchange(updateExecuted_, false)) continue;
        if (newCourseList_) {
            course = *std::exchange(newCourseList_, std::nullopt);
            lastBuildPosition.reset();
        }
        if (!request_) continue;
        const BoxRequest request = *request_;
        // With a range of 40000 m the next build comes when the aircraft is more than 20000 m
        // away.
        if (lastBuildPosition &&
            calcDistance2(*lastBuildPosition, request.position) <= builder_.getRange() / 2)
            continue;

        // Unlocked, so that handOver() needn't wait for the build.
        lock.unlock();
        const bool built = builder_.build(*loading_.mesh, course, request);
        lock.lock();
        // The last position stays as it was, so a later hand-over tries again.
        if (!built) continue;
        lastBuildPosition = loading_.position = request.position;
        loading_.altitude = static_cast<float>(request.altitude);
        newMeshAvailable_ = true;
    }
}
