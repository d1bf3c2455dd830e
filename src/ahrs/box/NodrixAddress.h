#pragma once

#include <string>

/// Where a Nodrix is looked for, and the radio box beside it.
struct NodrixAddress {
    std::string host = "192.168.3.1";  // unless a box announces itself
    int controlPort = 8639;
    int dataPort = 5327;
    int discoveryPort = 27815;  // above 65535: no discovery
    double discoverySecs = 2;
    double answerSecs = 4;  // for its first record after that

    int radioControlPort = 18723;
    int radioDataPort = 47352;
};
