#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "devices/gdl90/messages/GDL90Message.h"

/// Finds the messages in the bytes of one link.
class GDL90Parser {
public:
    GDL90Parser();

    /// Takes the next byte. True when it completes a message.
    bool parse(unsigned char byte);

    /// The message completed last. It is there until the next byte.
    GDL90Message createParsedMessage() const;
    /// Whether that one had a checksum. Some devices send 0 for it, and so does much of what is no message.
    bool isChecked() const { return isChecked_; }

private:
    void store(unsigned char byte);
    bool finish();

    std::vector<std::uint8_t> content_;  // what stands between the flags, without escapes
    std::size_t size_ = 0;               // of the content so far
    bool isInFrame_ = false;
    bool isEscaped_ = false;       // the next byte is
    std::size_t messageSize_ = 0;  // of the message completed last
    bool isChecked_ = false;
};
