#pragma once

namespace view3d {

class Camera;
class Sheet;

/// Horizon, pitch ladder, the lines of an instrument landing system and the centre mark. `screenRoot` is the
/// square root of the screen's area.
void drawCockpitSymbols(const Sheet& sheet, const Camera& camera, double screenRoot);

}  // namespace view3d
