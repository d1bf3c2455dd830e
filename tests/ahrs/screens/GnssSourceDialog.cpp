/*
 * Leads the user's choice of a GNSS source through failing attempts until one works, then checks
 * the returned source and what was written to the settings.
 */
#include "ahrs/screens/fusionScreens.h"
#include "support/RunningProgram.h"

namespace {

using GnssSourceQuestion = RunningProgram;

TEST_F(GnssSourceQuestion, StaysUntilASourceWorks) {
    const FusionPlatform platform = createFusionPlatform(context);
    writeBytes(platform.extSensorConfigPath, "mode = 1\nbtDevice = GPS-1\nbtAddress = 00:11\n");
    // The dialog has an "Ok", the message boxes an "OK". Two attempts fail, each with a box to
    // dismiss, before the internal receiver is picked.
    std::vector<Place> places = {placeOf(window, L"Ok"), placeOf(window, L"OK"),
                                 placeOf(window, L"Start Discovery"), placeOf(window, L"OK"),
                                 placeOf(window, L"Internal gps only")};
    // Boxes take a frame to go.
    for (Place& place : places)
        place = [next = place, frames = 0]() mutable { return ++frames < 3 ? std::nullopt : next(); };
    // The dialog must still be open at this point: picking a source does not close it, confirming
    // does.
    places.push_back(
        after([&] { EXPECT_TRUE(findText(L"Select source of gps data:")); }, placeOf(window, L"Ok")));
    // Queued beforehand, since the call below returns when the dialog is done.
    tapPlacesInDialog(window, places);

    const auto source = platform.screens->askForGnssSource(platform.extSensorConfigPath);
    ASSERT_TRUE(source);
    EXPECT_FALSE(source->receiver);
    const IniFile config(platform.extSensorConfigPath);
    EXPECT_EQ(config.get("", "mode"), "0");
    // Changing the mode leaves the remembered device in place.
    EXPECT_EQ(config.get("", "btAddress"), "00:11");
    EXPECT_FALSE(findText(L"Select source of gps data:"));
}

}  // namespace
