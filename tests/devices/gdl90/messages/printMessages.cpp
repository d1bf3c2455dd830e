/*
 * Checks the text that GDL90 messages print of themselves. print catches what a message writes to
 * stdout, and the tests compare it whole or search it for a part. Messages are filled by hand or,
 * for the uplink, by frames copied into the payload.
 */
#include <gtest/gtest.h>

#include "devices/gdl90/messages/GDL90Message.h"
#include "devices/gdl90/receiver.h"

namespace {

template <class Message>
std::string print(const Message& message) {
    // One capture runs at a time and GetCapturedStdout ends it, so each call hands back just the
    // text of its own message.
    testing::internal::CaptureStdout();
    message.print();
    return testing::internal::GetCapturedStdout();
}

TEST(GDL90Message, PrintsItself) {
    EXPECT_EQ(print(UnknownGDL90Message{0x7A}), "UnknownGDL90Message: 0x7a (122)\n");

    LevilAoAMessage levil;
    levil.outsideTempValid = true;
    levil.outsideTemp = 59;
    EXPECT_EQ(print(levil),
              "LevilAoAMessage: \naoa: invalid; outsideTemp: 59; speedOffset: 0; altitudeOffset: 0; "
              "turbineSpeed: 0\n");

    TalosTemperatureMessage talos;
    EXPECT_EQ(print(talos), "TalosTemperatureMessage: \ninvalid\n");
    talos.valid = true;
    talos.timeStamp = 1234567.25;
    talos.temperature = 20;
    EXPECT_EQ(print(talos),
              "TalosTemperatureMessage: \n\t timeStamp: 1234567.250000\n\t temperature: 20.000000\n");

    const std::string ownShip = print(OwnShipGDL90Message());
    EXPECT_TRUE(
        ownShip.starts_with("OwnShipGDL90Message:\nTrafficGDL90Message:\n\t trafficAlertStatus: 0\n"));
    EXPECT_NE(ownShip.find("\t pos: 0, 0 posAvail: 0\n"), std::string::npos);
}

TEST(UATUplinkGDL90Message, PrintsItsWeather) {
    UATUplinkGDL90Message message;
    EXPECT_EQ(print(message).find("UATUplinkHeader"), std::string::npos);

    // Frames of 7 and of 1 byte. The first is a METAR (20) of no time with the text "H", 5 blanks, "I".
    const std::string frames = fromHex("0380 0050 0000 21C149 0081 00");
    // Two bytes before each frame hold a length of nine bits and, at their end, a type of four:
    // 0380 is length 7, type 0. With them the first frame fills 9 bytes from 8 on, so the next
    // begins at 17. 21C149 splits into the six-bit codes 8, 28, 5 and 9: H, a tab of 5 blanks, I.
    std::ranges::copy(frames, message.payload.begin() + 8);
    const std::string text = print(message);
    EXPECT_NE(text.find("offset: 8, frameType: 0, length: 7\n"), std::string::npos) << text;
    EXPECT_NE(text.find("Dlac text:\nH     I\n"), std::string::npos) << text;
    EXPECT_NE(text.find("offset: 17, frameType: 1, length: 1\nNo parsable FISB package.\n"),
              std::string::npos)
        << text;
}

}  // namespace
