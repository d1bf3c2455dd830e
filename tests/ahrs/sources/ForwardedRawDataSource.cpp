/*
 * Forwards records to a raw data source by hand and checks what it then hands out. Each test sets
 * the shared record, gives it to the source with setData and reads the values back. The clock is
 * the member now, which moves only when turn adds to it, so integrated angles come out exact.
 */
#include "ahrs/sources/ForwardedRawDataSource.h"

#include "ahrs/near.h"

namespace {

class ForwardedSource : public testing::Test {
protected:
    // The clock moves before the record is given, so a rate counts for the seconds that end with
    // its record.
    void turn(const Vector3d& degreesPerSec, double secs) {
        now += secs;
        record.gyr = degreesPerSec / degreesPerRadian;
        record.gyrAvail = true;
        source.setData(&record);
    }

    double now = 50;
    ForwardedRawDataSource source{{[this] { return now; }}};
    Raw_Data record;
};

TEST_F(ForwardedSource, RestsUntilARecordComesAndThenShowsThat) {
    Vector3d vector;
    GPS_Data fix;
    source.setData(nullptr);
    EXPECT_TRUE(source.getAcc(vector));
    EXPECT_THAT(vector, IsNear({0, -9.81, 0}));
    EXPECT_TRUE(source.getMag(vector));
    EXPECT_THAT(vector, IsNear({0, 0, 1}));
    EXPECT_TRUE(source.getGPS(fix));

    record.acc = {1, 2, 3};
    record.accAvail = record.gpsAvail = true;
    record.gps.latitude = 48;
    record.nmea = "$GPRMC";
    source.setData(&record);
    EXPECT_TRUE(source.getAcc(vector));
    EXPECT_THAT(vector, IsNear({1, 2, 3}));
    // The uncorrected acceleration keeps its value at rest, whatever the record holds.
    EXPECT_TRUE(source.receiveUnCorrectedAcc(vector));
    EXPECT_THAT(vector, IsNear({0, -9.81, 0}));
    EXPECT_FALSE(source.getGyro(vector));
    EXPECT_FALSE(source.getMag(vector));
    EXPECT_TRUE(source.getGPS(fix));
    EXPECT_EQ(fix.latitude, 48);
    EXPECT_EQ(source.getRawNMEA(), "$GPRMC");
}

TEST_F(ForwardedSource, AddsUpRotationsUntilTheyAreFetched) {
    source.setInterpolatedMatrix(makeAttitude(200, 0, 5));
    turn({0, 45, 0}, 2);
    turn({}, 7);
    turn({-20, 0, 0}, 0.5);

    // 45 degrees/s for 2 s make 90, the 7 s at rest add nothing, and -20 degrees/s for 0.5 s make
    // the 10 of the second angle.
    Matrix3x3 rotation;
    double t0 = 0, t1 = 0;
    EXPECT_TRUE(source.getDeltaMatrix(rotation, t0, t1));
    EXPECT_THAT(rotation, IsAttitude(90, 10, 0));
    EXPECT_TRUE(source.getDeltaMatrix(rotation, t0, t1));
    EXPECT_THAT(rotation, IsAttitude(0, 0, 0));
    EXPECT_DOUBLE_EQ(t0, -9999.000001);
    EXPECT_EQ(t1, -9999);

    EXPECT_TRUE(source.getIntegratedMatrix(rotation));
    EXPECT_THAT(rotation, IsAttitude(200, 0, 5));
}

}  // namespace
