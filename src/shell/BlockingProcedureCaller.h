#pragma once

#include <functional>
#include <map>
#include <memory>

#include "foundation/irrlicht.h"
#include "net/web/IRemoteProcedureCaller.h"

class Context;

/// For calls of the context's RPC client whose answer the user waits for: pass this object as the caller,
/// then block.
class BlockingProcedureCaller final : public IRemoteProcedureCaller {
public:
    using Handler = std::function<bool(std::unique_ptr<IRPCValue>)>;

    /// `waiting` is the picture that turns meanwhile; it may be null.
    BlockingProcedureCaller(Context& context, irr::video::ITexture* waiting)
        : context_(context), waiting_(waiting) {}

    /// Draws frames until the answer has come. Gives what its handler returns, or false when the device
    /// stops. Not while a scene is drawn.
    bool blockForResult(int callerId, const Handler& onResult, const Handler& onError);

    void OnRPCResult(int callerId, std::unique_ptr<IRPCValue> result) override;
    void OnRPCError(int callerId, std::unique_ptr<IRPCValue> error) override;

private:
    struct Answer {
        bool isError;
        std::unique_ptr<IRPCValue> value;
    };

    void drawPicture() const;

    Context& context_;
    irr::video::ITexture* const waiting_;
    std::map<int, Answer> answers_;  // that nobody has taken yet
};
