/*
 * Opens the sources that the engine reads by default, and passes its notices on to the screen, the
 * console or a callback, whichever is there.
 */
#include "ahrs/fusion/FusionPlatform.h"

#include "ahrs/sources/ExternalRawDataSource.h"
#include "ahrs/sources/InternalRawDataSource.h"
#include "foundation/files/Logger.h"
#include "foundation/text/utf8.h"
#include "net/bluetooth/RFCommSocket.h"

RawSources openRawSources(const FusionSettings& settings, const std::optional<BluetoothDevice>& receiver) {
    std::unique_ptr<IRawSource> external;
    if (receiver) {
        constexpr int longestMs = std::numeric_limits<int>::max() / 2;
        // Negative timeouts become 0, and the upper limit keeps the doubled value below within an
        // int: 2 * 1073741823 is 2147483646.
        const int timeoutMs = std::clamp(settings.timeoutMs, 0, longestMs);
        external =
            std::make_unique<ExternalRawDataSource>(*receiver, std::make_unique<RFCommSocket>(),
                                                    settings.receiveBufferSize, timeoutMs, 2 * timeoutMs);
    }
    // The external source is null without a receiver; the internal one is always made.
    return {std::move(external), std::make_unique<InternalRawDataSource>()};
}

void FusionPlatform::printMessage(const std::wstring& text) const {
    if (screens) {
        screens->printMessage(text);
    } else {
        Logger::logStringConsole(convertWStringToUtf8String(text));
    }
}

void FusionPlatform::notifyConfigSaved() const {
    // Calling an empty std::function would throw.
    if (OnConfigSaved) OnConfigSaved();
}
