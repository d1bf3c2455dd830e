#include "devices/gdl90/GDL90Parser.h"

#include <iostream>

#include "devices/gdl90/gdl90Frame.h"
#include "foundation/text/strings.h"
#include "sensors/core/faultReports.h"

static constexpr std::size_t greatestContent = 65535;
static constexpr std::size_t checksumSize = 2;

GDL90Parser::GDL90Parser() : content_(greatestContent) {}

bool GDL90Parser::parse(unsigned char byte) {
    if (isEscaped_) {
        isEscaped_ = false;
        store(byte ^ gdl90EscapeMask);
    } else if (byte == gdl90Flag) {
        if (isInFrame_ && size_ > checksumSize) return finish();
        isInFrame_ = true;
        size_ = 0;
    } else if (isInFrame_) {
        isEscaped_ = byte == gdl90Escape;
        if (!isEscaped_) store(byte);
    }
    return false;
}

void GDL90Parser::store(unsigned char byte) {
    content_[size_++] = byte;
    if (size_ < content_.size()) return;
    isInFrame_ = false;
    if (mayReportFault()) std::cerr << "GDL90 buffer overflow detected\n";
}

bool GDL90Parser::finish() {
    isInFrame_ = false;
    messageSize_ = size_ - checksumSize;
    const int received = content_[messageSize_] | content_[messageSize_ + 1] << 8;
    isChecked_ = received != 0;
    if (!isChecked_) return true;  // from a device that doesn't work it out
    const int calculated = calcGDL90Checksum({content_.data(), messageSize_});
    if (received == calculated) return true;
    if (mayReportFault())
        std::cerr << "Bad Checksum received: " + convertToString(received) +
                         " calculated: " + convertToString(calculated) + "\n";
    return false;
}

GDL90Message GDL90Parser::createParsedMessage() const {
    return readGDL90Message({content_.data(), messageSize_});
}
