#include "sensors/nmea/NMEA_Parser.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "foundation/clock.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"

/// Far more than any device sends. What is longer is dropped up to the next "$".
constexpr std::size_t longestSentence = 1024;
constexpr std::size_t longestChecksum = 8;

static int xorAll(std::string_view text) {
    int result = 0;
    for (const char c : text) result ^= static_cast<unsigned char>(c);
    return result;
}

int calculateNMEAChecksum(std::string_view sentence) {
    if (sentence.starts_with('$')) sentence.remove_prefix(1);
    if (sentence.ends_with('*')) sentence.remove_suffix(1);
    return xorAll(sentence);
}

bool NMEA_Parser::doStep(char c) {
    if (c == '$' || (c == '\n' && state_ != Waiting)) {
        const bool taken = parse();
        sentence_.clear();
        state_ = InSentence;  // some devices leave out the "$"
        return taken;
    }
    if (state_ == Waiting) return false;

    if (c == '*') {
        checksumText_.clear();
        state_ = InChecksum;
    } else if (state_ == InChecksum) {
        if (checksumText_.size() < longestChecksum) checksumText_ += c;
    } else if (sentence_.size() < longestSentence) {
        sentence_ += c;
    } else {
        state_ = Waiting;
    }
    return false;
}

bool NMEA_Parser::parse() {
    if (state_ == Waiting) return false;
    splitSentence();
    long checksum = 0;
    std::from_chars(checksumText_.data(), checksumText_.data() + checksumText_.size(), checksum, 16);
    const bool isValid = checksum == xorAll(sentence_);
    if (isValid && updateFix()) return true;
    return additionalParser_ && additionalParser_->parse(fields_, isValid);
}

void NMEA_Parser::splitSentence() {
    fields_.clear();
    std::string_view rest = sentence_;
    for (std::size_t comma; (comma = rest.find(',')) != rest.npos; rest.remove_prefix(comma + 1))
        fields_.push_back(rest.substr(0, comma));
    fields_.push_back(rest);
}

bool NMEA_Parser::isFixSentence(std::string_view kind, std::size_t fewestFields,
                                std::size_t mostFields) const {
    const std::string_view address = fields_.front();
    if (!address.ends_with(kind) || fields_.size() < fewestFields) return false;
    if (version_ == ANY_TALKER) return true;
    return address.size() == 5 && address.starts_with(version_ == GP ? "GP" : "GN") &&
           fields_.size() <= mostFields;
}

bool NMEA_Parser::mayTake(bool hasFix) {
    const auto now = static_cast<std::uint32_t>(getMilliSecs());
    if (hasFix) lastFixMs_ = now;
    return hasFix || !lastFixMs_ || TimeDiff(now, *lastFixMs_) >= timeoutMs_;
}

bool NMEA_Parser::updateFix() {
    hasNewVelocity_ = false;
    const std::size_t added = version_ == GN_EXTENDED ? 1 : 0;
    if (isFixSentence("GGA", 15, 15) && readGGA()) return true;
    if (isFixSentence("GSA", 18 + added, 18 + added)) {
        if (readGSA()) return true;
    } else if (isCountingSatellites_ && !sentence_.empty()) {
        isCountingSatellites_ = false;
        fix_.satellites = static_cast<std::int32_t>(satelliteCount_);
    }
    return isFixSentence("RMC", 12, 13 + added) && readRMC();
}

bool NMEA_Parser::readGGA() {
    hlp_ParseTime(1);
    const int quality = getInt(6);
    if (!mayTake(quality > 0)) return false;

    fix_.fixQuality = quality;
    if (quality != 0 && !fields_[2].empty() && !fields_[4].empty()) hlp_ParseLatLong(2, 4);
    fix_.hdop = getDouble(8);
    if (fields_[9].empty() || fields_[10] != "M") {
        fix_.altitudeAvailable = false;
    } else {
        if (quality != 0) {
            fix_.altitude = getDouble(9);
            hasAltitude_ = true;
        }
        if (hasAltitude_ && fix_.altitude != 0) fix_.altitudeAvailable = true;
    }
    return true;
}

bool NMEA_Parser::readGSA() {
    if (!isCountingSatellites_) satelliteCount_ = 0;
    isCountingSatellites_ = true;
    const int fixType = getInt(2);
    if (!mayTake(fixType > 1)) return false;

    fix_.fixType = fixType;
    if (fixType > 1 && hasPosition_) fix_.positionAvailable = true;
    if (fixType > 2 && hasAltitude_) fix_.altitudeAvailable = true;
    satelliteCount_ += static_cast<std::uint32_t>(std::count_if(
        fields_.begin() + 3, fields_.begin() + 15,
        [](std::string_view satellite) { return !satellite.empty() && isAnInteger(satellite); }));
    fix_.dopAvailable = !fields_[15].empty() && !fields_[16].empty() && !fields_[17].empty();
    if (fix_.dopAvailable) {
        fix_.pdop = getDouble(15);
        fix_.hdop = getDouble(16);
        fix_.vdop = getDouble(17);
    }
    return true;
}

bool NMEA_Parser::readRMC() {
    const bool isTrusted = fields_[2] == "A";
    if (!mayTake(isTrusted)) return false;

    hlp_ParseTime(1);
    fix_.status = isTrusted;
    if (isTrusted && !fields_[3].empty() && !fields_[5].empty()) hlp_ParseLatLong(3, 5);
    fix_.speedAvailable = isTrusted && !fields_[7].empty();
    if (fix_.speedAvailable) fix_.groundSpeed = getDouble(7);
    fix_.trackAvailable = isTrusted && !fields_[8].empty();
    if (fix_.trackAvailable) fix_.groundTrack = getDouble(8);
    hasNewVelocity_ = true;

    const std::string_view date = fields_[9];  // ddmmyy
    fix_.dateAvailable = date.size() > 5;
    if (fix_.dateAvailable) {
        fix_.day = convertStringTo<int>(date.substr(0, 2));
        fix_.month = convertStringTo<int>(date.substr(2, 2));
        fix_.year = convertStringTo<int>(date.substr(4));
    }
    fix_.magneticVariationAvailable = false;
    return true;
}

/// hhmmss or hhmmss.sss
void NMEA_Parser::hlp_ParseTime(std::size_t field) {
    const std::string_view time = fields_[field];
    fix_.timeAvailable = time.size() > 5;
    if (!fix_.timeAvailable) return;
    fix_.hours = convertStringTo<int>(time.substr(0, 2));
    fix_.minutes = convertStringTo<int>(time.substr(2, 2));
    fix_.seconds = convertStringTo<int>(time.substr(4, 2));
    std::string fraction(time.substr(std::min(time.find('.'), time.size() - 1) + 1));
    fraction.resize(3, '0');
    fix_.milliseconds = convertStringTo<int>(fraction);
    fix_.timeStamp = static_cast<std::uint32_t>(fix_.hours * 3600000 + fix_.minutes * 60000 +
                                                fix_.seconds * 1000 + fix_.milliseconds);
}

/// dddmm.mmm in degrees.
static std::optional<double> parseAngle(std::string_view text) {
    const std::size_t point = std::min(text.find('.'), text.size());
    if (point < 2) return {};
    return convertStringTo<int>(text.substr(0, point - 2)) +
           convertStringTo<double>(text.substr(point - 2)) / 60;
}

void NMEA_Parser::hlp_ParseLatLong(std::size_t latitudeField, std::size_t longitudeField) {
    const auto isAngle = [this](std::size_t field, std::string_view positive, std::string_view negative) {
        const std::string_view hemisphere = fields_[field + 1];
        return fields_[field].size() > 3 && (hemisphere == positive || hemisphere == negative);
    };
    if (!isAngle(latitudeField, "N", "S") || !isAngle(longitudeField, "E", "W")) {
        fix_.positionAvailable = false;
        return;
    }
    const std::optional latitude = parseAngle(fields_[latitudeField]);
    const std::optional longitude = parseAngle(fields_[longitudeField]);
    if (!latitude || !longitude) return;
    if (std::abs(*latitude) > 90 || std::abs(*longitude) > 180) {
        fix_.positionAvailable = false;
        return;
    }
    fix_.latitude = fields_[latitudeField + 1] == "S" ? -*latitude : *latitude;
    fix_.longitude = fields_[longitudeField + 1] == "W" ? -*longitude : *longitude;
    hasPosition_ = true;
    if (fix_.latitude != 0 && fix_.longitude != 0) fix_.positionAvailable = true;
}

int NMEA_Parser::getInt(std::size_t field) const { return convertStringTo<int>(fields_[field]); }
double NMEA_Parser::getDouble(std::size_t field) const { return convertStringTo<double>(fields_[field]); }
