#pragma once

#include <optional>
#include <string>

#include "net/ICommunicationEndpoint.h"
#include "net/serial.h"

/// A serial port.
class RS232 final : public ICommunicationEndpoint {
public:
    RS232() = default;
    ~RS232() override;
    RS232(const RS232&) = delete;
    RS232& operator=(const RS232&) = delete;

    /// `baudRate` is one that getBaudFlag() knows; for the rest see openTerm(). Closes the line that was open
    /// before, also when the new one fails.
    bool open(int baudRate, const std::string& device, bool hardwareFlowControl, bool minimumReadOne);
    void close();

    int recv(char* buffer, unsigned size) override;
    bool send(const char* data, unsigned length) override;

private:
    std::optional<SerialLine> line_;
};
