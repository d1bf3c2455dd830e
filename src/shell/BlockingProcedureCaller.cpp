#include "shell/BlockingProcedureCaller.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/clock.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "net/web/IRPC.h"

using namespace irr;

BlockingProcedureCaller::BlockingProcedureCaller(IRPC& client, IrrlichtDevice& device, Drawer2D& drawer,
                                                 video::ITexture* waiting, std::function<void()> meanwhile)
    : client_(client),
      device_(device),
      drawer_(drawer),
      waiting_(waiting),
      meanwhile_(std::move(meanwhile)) {}

bool BlockingProcedureCaller::blockForResult(int callerId, const Handler& onResult, const Handler& onError,
                                             const std::function<void()>& idle) {
    while (device_.run()) {
        client_.update();
        if (const auto found = answers_.extract(callerId)) {
            Answer& answer = found.mapped();
            return (answer.isError ? onError : onResult)(std::move(answer.value));
        }
        idle();
        drawFrame();
    }
    return false;
}

void BlockingProcedureCaller::OnRPCResult(int callerId, std::unique_ptr<IRPCValue> result) {
    answers_.insert_or_assign(callerId, Answer{false, std::move(result)});
}

void BlockingProcedureCaller::OnRPCError(int callerId, std::unique_ptr<IRPCValue> error) {
    answers_.insert_or_assign(callerId, Answer{true, std::move(error)});
}

void BlockingProcedureCaller::drawFrame() {
    constexpr double turnsPerSec = -0.3;
    constexpr float partOfScreen = 0.25f;
    const video::SColor black(0xFF000000), white(0xFFFFFFFF);

    video::IVideoDriver& driver = *device_.getVideoDriver();
    engine::beginFrame(driver, black);
    device_.getGUIEnvironment()->drawAll();
    if (waiting_) {
        const core::dimension2df screen(driver.getScreenSize());
        const float size = partOfScreen * std::min(screen.Width, screen.Height);
        const auto angle = static_cast<float>(std::fmod(360 * turnsPerSec * getSecs(), 360));
        drawer_.setColor(white);
        drawer_.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
        drawer_.draw(waiting_, core::vector2df(screen.Width / 2, screen.Height / 2), {size, size}, angle,
                     {0.5f, 0.5f});
        drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    }
    meanwhile_();
    driver.endScene();
}
