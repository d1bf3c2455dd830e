/*
 * Connects the fusion engine to the program: createFusionPlatform() fills in the paths of two ini
 * files and the roll of the screen, and adds an object through which the engine asks, draws and
 * reports on the program's window.
 */
#include "ahrs/screens/fusionScreens.h"

#include "ahrs/screens/GnssSourceDialog.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/system/builtInSensors.h"

namespace {

class FusionScreens final : public IFusionScreens {
public:
    explicit FusionScreens(Context& context) : context_(context) {}

    std::optional<GnssSource> askForGnssSource(const std::string& extSensorConfigPath) override {
        return GnssSourceDialog(context_, extSensorConfigPath).run();
    }
    void printMessage(const std::wstring& text) override { drawState(*context_.device, text); }
    // Irrlicht's run() handles the window's waiting events. Its result, false once the window
    // closes, is dropped here.
    void keepWindowAlive() override { context_.device->run(); }
    void showError(const std::wstring& text) override { showMessageBox(*context_.device, text); }

private:
    Context& context_;
};

}  // namespace

FusionPlatform createFusionPlatform(Context& context) {
    FusionPlatform platform;
    platform.calibrationPath = context.getPath("data/calibration.ini");
    platform.extSensorConfigPath = context.getPath("data/extSensorConfig.ini");
    // Read once, when the platform is made.
    platform.screenOrientationRoll = getScreenOrientationRoll();
    platform.screens = std::make_unique<FusionScreens>(context);
    return platform;
}
