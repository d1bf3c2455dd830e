#pragma once

#include <optional>
#include <string>

#include "net/ICommunicationEndpoint.h"
#include "net/serial.h"

/// A serial port. It closes when recv() finds that its device was unplugged: that one gets another name when
/// it comes back, as long as anybody holds the old line.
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
    bool isOpen() const { return line_.has_value(); }

    int recv(char* buffer, unsigned size) override;
    bool send(const char* data, unsigned length) override;

private:
    std::optional<SerialLine> line_;
};
