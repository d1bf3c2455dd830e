/*
 * Reads four compressed tables and joins them into samples, one for each inertial row. The other
 * tables are followed in step with the inertial times: magnetic field and attitude keep their
 * latest row until the next is due, whereas a fix is attached just once, when its table moves on.
 */
#include "recordedFlight.h"

#include <zlib.h>

#include "foundation/text/strings.h"

namespace {

using Row = std::vector<double>;

class Table {
public:
    Table(const std::string& path, std::size_t columns) {
        const gzFile file = gzopen(path.c_str(), "rb");
        if (!file) return;
        char line[512];
        for (bool isHeading = true; gzgets(file, line, sizeof line); isHeading = false) {
            Row row;
            for (const std::string& field : parseSeparatedString(line, ','))
                row.push_back(convertStringTo<double>(field));
            if (!isHeading && row.size() >= columns) rows.push_back(std::move(row));
        }
        gzclose(file);
    }

    /// Moves on to the last row up to that time; false when it is the same as before.
    bool advanceTo(double ms) {
        // The index does not go back, so calls need ascending times. Several rows passed in one
        // call count as one move, and just the last of them is seen.
        const std::size_t before = index_;
        while (index_ + 1 < rows.size() && rows[index_ + 1][0] <= ms) ++index_;
        return index_ != before;
    }
    const Row& row() const { return rows[index_]; }

    std::vector<Row> rows;

private:
    std::size_t index_ = 0;
};

/// Also reversed: the log has the force that holds the aircraft up, and the field towards north.
Vector3d toBody(const Row& row, std::size_t x) { return {-row[x + 1], row[x + 2], -row[x]}; }

}  // namespace

std::vector<FlightSample> readRecordedFlight(const std::string& folder) {
    // The number is the least a row needs to be kept: here time, three rates and three
    // accelerations.
    const Table inertial(folder + "/inertial.csv.gz", 7);
    Table magnetic(folder + "/magnetic.csv.gz", 4);
    Table attitude(folder + "/attitude.csv.gz", 4);
    Table gnss(folder + "/gnss.csv.gz", 7);
    // row() needs at least one row. The inertial table needs no check, since without rows the loop
    // does not run and the result is empty.
    if (magnetic.rows.empty() || attitude.rows.empty() || gnss.rows.empty()) return {};

    std::vector<FlightSample> samples;
    for (const Row& row : inertial.rows) {
        magnetic.advanceTo(row[0]);
        attitude.advanceTo(row[0]);
        const Row& angles = attitude.row();
        // Time starts at 0 with the first inertial row. The angles are passed in reverse, as the
        // table has roll first and makeAttitude() takes the heading first.
        samples.push_back({.time = (row[0] - inertial.rows[0][0]) / 1000,
                           .acc = toBody(row, 4),
                           .gyro = toBody(row, 1),
                           .mag = toBody(magnetic.row(), 1),
                           .newFix = {},
                           .attitude = makeAttitude(angles[3], angles[2], angles[1])});
        if (!gnss.advanceTo(row[0])) continue;
        const Row& fix = gnss.row();
        samples.back().newFix = makeFix(fix[0] / 1000, fix[3], fix[2], fix[4], fix[5], fix[6]);
        // Replaces the fixed count that makeFix() fills in.
        samples.back().newFix->satellites = static_cast<int>(fix[1]);
    }
    return samples;
}
