#pragma once

#include <functional>
#include <map>
#include <memory>

#include "foundation/irrlicht.h"
#include "net/web/IRemoteProcedureCaller.h"

class Drawer2D;
class IRPC;

/// For calls whose answer the user waits for: pass this object as the caller, then block.
class BlockingProcedureCaller final : public IRemoteProcedureCaller {
public:
    using Handler = std::function<bool(std::unique_ptr<IRPCValue>)>;

    /// `waiting` is the picture that turns meanwhile; it may be null. `meanwhile` draws over it in each
    /// frame.
    BlockingProcedureCaller(
        IRPC& client, irr::IrrlichtDevice& device, Drawer2D& drawer, irr::video::ITexture* waiting,
        std::function<void()> meanwhile = [] {});

    /// Draws frames until the answer has come. Gives what its handler returns, or false when the device
    /// stops. `idle` runs before each frame, sets their pace and sees to the events. Not while a scene is
    /// drawn.
    bool blockForResult(int callerId, const Handler& onResult, const Handler& onError,
                        const std::function<void()>& idle);

    void OnRPCResult(int callerId, std::unique_ptr<IRPCValue> result) override;
    void OnRPCError(int callerId, std::unique_ptr<IRPCValue> error) override;

private:
    struct Answer {
        bool isError;
        std::unique_ptr<IRPCValue> value;
    };

    void drawFrame();

    IRPC& client_;
    irr::IrrlichtDevice& device_;
    Drawer2D& drawer_;
    irr::video::ITexture* const waiting_;
    const std::function<void()> meanwhile_;
    std::map<int, Answer> answers_;  // that nobody has taken yet
};
