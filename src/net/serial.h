#pragma once

#include <optional>
#include <string>
#include <vector>

/// The devices that may be serial ports, in no particular order.
std::vector<std::string> findSerialPorts();

/// An open line. Its faults are reported on the console.
struct SerialLine {
    int handle;
    std::string path;  // for the reports
};

/// What termios calls this speed in baud; nothing when it doesn't know it.
std::optional<unsigned> getBaudFlag(int rate);

/// Opens a line for 8 data bits, no parity and 1 stop bit that changes none of the bytes. Nothing on it ever
/// waits, but with `minimumReadOne` reading waits for a first byte and writing for room.
std::optional<SerialLine> openTerm(const std::string& path, unsigned speed, bool hardwareFlowControl,
                                   bool minimumReadOne);
void closeTerm(const SerialLine& line);

/// Gives the number of bytes read, below 0 for an error.
int recvTermData(const SerialLine& line, char* buffer, unsigned size);

/// Whether the device is gone. Reading only finds silence then.
bool hasHungUp(const SerialLine& line);

/// Gives the number of bytes written: less than `length` after an error, or when the device takes no more
/// and the system has kept some kilobytes for it already.
unsigned sendWholeTermData(const SerialLine& line, const char* data, unsigned length);
