/*
 * Reads and writes the calibration as number keys of an ini file and turns the vectors between the
 * device's and the screen's orientation on the way. Both save() methods load the existing file
 * first, change their own keys and write it all back, so each leaves the other's values alone.
 */
#include "ahrs/calibration/CalibrationFile.h"

#include "ahrs/calibration/MagnetometerFit.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

namespace {

double getNumber(const IniFile& ini, const std::string& key) {
    const double value = ini.getDouble("", key);
    // Squaring also rejects finite numbers too large to calculate with: 1e200 becomes 0 because
    // its square overflows.
    return std::isfinite(value * value) ? value : 0;
}

Vector3d getVector(const IniFile& ini, const std::string& name) {
    return {getNumber(ini, name + ".X"), getNumber(ini, name + ".Y"), getNumber(ini, name + ".Z")};
}

void setNumber(IniFile& ini, const std::string& key, double value) {
    ini.set("", key, convertToString(value));
}

void setVector(IniFile& ini, const std::string& name, const Vector3d& vector) {
    setNumber(ini, name + ".X", vector.X);
    setNumber(ini, name + ".Y", vector.Y);
    setNumber(ini, name + ".Z", vector.Z);
}

std::string magName(std::size_t index) { return "mag[" + std::to_string(index) + "]"; }

}  // namespace

CalibrationFile::Contents CalibrationFile::load() const {
    const IniFile ini(path_);
    Contents contents;
    contents.bias = {screenOrientation_ * getVector(ini, "GyroBias"), getNumber(ini, "AccLenBias")};
    contents.angles = {getNumber(ini, "Pitch"), getNumber(ini, "Yaw"), getNumber(ini, "Roll")};
    // The count comes from the file, so it is capped before it decides how many samples are read.
    const unsigned count =
        std::min(convertStringTo<unsigned>(ini.get("", "magCount")), MagnetometerFit::maxSamples);
    for (unsigned i = 0; i < count; ++i)
        contents.magSamples.push_back(screenOrientation_ * getVector(ini, magName(i)));
    return contents;
}

bool CalibrationFile::save(const InstallationAngles& angles) const {
    IniFile ini(path_);
    setNumber(ini, "Pitch", angles.pitch);
    setNumber(ini, "Yaw", angles.yaw);
    setNumber(ini, "Roll", angles.roll);
    return ini.save(path_);
}

bool CalibrationFile::save(const SensorBias& bias, const std::vector<Vector3d>& magSamples) const {
    // The transpose of a rotation is its inverse, so this undoes what load() applies.
    const Matrix3x3 toNatural = screenOrientation_.getTranspose();
    IniFile ini(path_);
    setVector(ini, "GyroBias", toNatural * bias.gyro);
    setNumber(ini, "AccLenBias", bias.accLength);
    // When fewer samples are saved than before, the old keys beyond the new count remain, but
    // load() stops at the count.
    if (!magSamples.empty()) ini.set("", "magCount", std::to_string(magSamples.size()));
    for (std::size_t i = 0; i < magSamples.size(); ++i) setVector(ini, magName(i), toNatural * magSamples[i]);
    return ini.save(path_);
}

Matrix3x3 createInstallationMatrix(const InstallationAngles& angles) {
    // The angles are in degrees. The rightmost matrix acts first on a vector: roll, then pitch,
    // then yaw. Another order would give a different orientation.
    return createYawMatrix(angles.yaw / degreesPerRadian) *
           createPitchMatrix(angles.pitch / degreesPerRadian) *
           createRollMatrix(angles.roll / degreesPerRadian);
}
