/*
 * Starts the installation of two packages and keeps calling Update on the running program's
 * UpdateManager until, in the same poll, both are listed as installed and none is waiting.
 */
#include <gtest/gtest.h>

#include "support/RunningProgram.h"
#include "support/waitUntil.h"
#include "updates/TestMirror.h"
#include "updates/UpdateManager.h"

struct ArrivingPackages : RunningProgram {};

TEST_F(ArrivingPackages, AreInstalledBesideTheListOfThem) {
    UpdateManager& updates = *context.updateManager;
    TestMirror mirror;
    for (const char* id : {"island", "coast"})
        updates.install(mirror.offer(id, "chart", {{"Elements.dat", id}}), {Mirror(mirror.path("/"))});
    EXPECT_TRUE(waitUntil([&] {
        updates.Update();
        return updates.getInstalled().size() == 2 && updates.getWaiting().empty();
    }));
}
