/*
 * Turns numbers into short texts for display.
 */
#include "foundation/text/numberFormats.h"

#include "foundation/text/strings.h"

std::string withTwoDigits(int number) {
    const std::string text = std::to_string(number);
    return text.size() == 1 ? "0" + text : text;
}

std::string getHumanReadableSpace(double bytes) {
    // A larger unit starts at about 100 of the smaller: 50000 gives 50.00KB, 500000 gives 0.50MB.
    if (bytes < 100 * 1024) return roundToString(bytes / 1e3, 2) + "KB";
    if (bytes < 100 * 1024 * 1024) return roundToString(bytes / 1e6, 2) + "MB";
    return roundToString(bytes / 1e9, 2) + "GB";
}
