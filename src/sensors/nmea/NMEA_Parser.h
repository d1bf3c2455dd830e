#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sensors/nmea/IAdditionalParser.h"
#include "sensors/records/GPS_Data.h"

/// All characters xor-ed, but for the "$" at the start and the "*" at the end of a sentence.
int calculateNMEAChecksum(std::string_view sentence);

/// Reads NMEA 0183 sentences, character by character, and keeps the fix that they describe. Not locked.
class NMEA_Parser {
public:
    /// Which sentences describe the fix.
    enum NMEA_VERSION {
        GP,           // those of a receiver for GPS only
        GN,           // those of a receiver for several systems
        GN_EXTENDED,  // the same since version 4.10, which added fields
        ANY_TALKER
    };

    /// Sentences that tell of no fix are taken only when none has told of one for `timeoutMs`: another one
    /// may know better.
    NMEA_Parser(NMEA_VERSION version, int timeoutMs) : version_(version), timeoutMs_(timeoutMs) {}

    /// True when the character ended a sentence that changed the fix or that the additional parser took.
    bool doStep(char c);

    /// Its time stamp counts the milliseconds of the day, UTC. It never gets too old by itself.
    const GPS_Data& getGPSData() const { return fix_; }

    /// Whether the last sentence told speed and track. The others of the same fix leave them as they were.
    bool hasNewVelocity() const { return hasNewVelocity_; }

    /// Null for none. It has to outlive its registration.
    void setAdditionalParser(IAdditionalParser* parser) { additionalParser_ = parser; }

private:
    bool parse();
    void splitSentence();
    bool isFixSentence(std::string_view kind, std::size_t fewestFields, std::size_t mostFields) const;

    // True when the sentence was taken.
    bool updateFix();
    bool readGGA();
    bool readGSA();
    bool readRMC();
    bool mayTake(bool hasFix);

    void hlp_ParseTime(std::size_t field);
    void hlp_ParseLatLong(std::size_t latitudeField, std::size_t longitudeField);
    int getInt(std::size_t field) const;
    double getDouble(std::size_t field) const;

    const NMEA_VERSION version_;
    const int timeoutMs_;
    IAdditionalParser* additionalParser_ = nullptr;

    enum { Waiting, InSentence, InChecksum } state_ = Waiting;
    std::string sentence_;      // up to the "*"
    std::string checksumText_;  // stays until the next "*"
    std::vector<std::string_view> fields_;

    GPS_Data fix_;
    bool hasNewVelocity_ = false;
    std::optional<std::uint32_t> lastFixMs_;  // getMilliSecs()

    // Whether the fix has them at all, old or new: other sentences only confirm them.
    bool hasPosition_ = false;
    bool hasAltitude_ = false;

    // A receiver for several systems lists the satellites of each in a sentence of its own.
    bool isCountingSatellites_ = false;
    std::uint32_t satelliteCount_ = 0;
};
