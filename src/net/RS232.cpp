#include "net/RS232.h"

RS232::~RS232() {
    if (line_) closeTerm(*line_);  // after close(), g++ 14 takes line_ for uninitialized
}

bool RS232::open(int baudRate, const std::string& device, bool hardwareFlowControl, bool minimumReadOne) {
    close();
    if (const auto speed = getBaudFlag(baudRate))
        line_ = openTerm(device, *speed, hardwareFlowControl, minimumReadOne);
    return line_.has_value();
}

void RS232::close() {
    if (line_) closeTerm(*line_);
    line_.reset();
}

int RS232::recv(char* buffer, unsigned size) {
    if (!line_) return -1;
    const int received = recvTermData(*line_, buffer, size);
    if (received > 0 || !hasHungUp(*line_)) return received;
    close();
    return -1;
}

bool RS232::send(const char* data, unsigned length) {
    return line_ && sendWholeTermData(*line_, data, length) == length;
}
