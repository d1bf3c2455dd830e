#pragma once

#include "sensors/nmea/sentences.h"

/// A good fix at 48° N 11° E, at a second after noon.
inline std::string makeFixSentences(int second, double altitudeMetres, double speedKt, double trackDeg) {
    const std::string time = std::to_string(120000 + second), place = ",4800.000,N,01100.000,E,";
    return frameSentence("GPGSA,A,3,01,02,03,04,05,06,,,,,,,1.5,1.0,1.1") +
           frameSentence("GPGGA," + time + place + "1,06,1.0," + std::to_string(altitudeMetres) +
                         ",M,47,M,,") +
           frameSentence("GPRMC," + time + ",A" + place + std::to_string(speedKt) + "," +
                         std::to_string(trackDeg) + ",010126,,");
}
