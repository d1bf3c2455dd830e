#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

#include "procedures/boxes/BoxBuilder.h"

/// Rebuilds the boxes around the aircraft on a thread whenever the course has changed or the aircraft has
/// flown half way through them. Three meshes take turns, so the one that is drawn is never written.
/// All calls come from the main thread.
class ProcedureBoxes {
public:
    struct Mesh {
        Counted<irr::scene::SMesh> mesh;
        ChartPosition position = {};  // the aircraft's when it was built, and the origin of its frame
        float altitude = 0;
    };

    /// The thread builds at most once in each `period`. For the model see BoxBuilder.
    ProcedureBoxes(irr::video::IVideoDriver& driver, const irr::scene::IMesh* model,
                   std::chrono::milliseconds period = std::chrono::seconds(1));
    ~ProcedureBoxes();

    /// Without a request nothing is built; without a course list the last one stays. True when a new mesh
    /// waits for activateMesh().
    [[nodiscard]] bool handOver(const std::optional<BoxRequest>& request, const CourseList* newCourseList);
    void activateMesh() { std::swap(active_, buffer_); }
    const Mesh& getActive() const { return active_; }

private:
    void procMain(std::stop_token stop);

    irr::video::IVideoDriver& driver_;
    const BoxBuilder builder_;
    const std::chrono::milliseconds period_;
    Mesh active_{builder_.createMesh()};
    Mesh buffer_{builder_.createMesh()};  // the spare one

    std::mutex mutexMessageAndPos_;
    std::optional<BoxRequest> request_;
    std::optional<CourseList> newCourseList_;
    bool updateExecuted_ = false;    // there was a hand-over since the thread last looked
    bool newMeshAvailable_ = false;  // while it isn't, `loading_` is the thread's, also without the lock
    Mesh loading_{builder_.createMesh()};

    std::jthread thread_;
};
