#include "shell/system/defaultSettings.h"

const char* const standardCalibrationINI = R"(AccLenBias = 0.0
GyroBias.X = 0.0
GyroBias.Y = 0.0
GyroBias.Z = 0.0
rateCalibEpochTime = 0
restCalibEpochTime = 0
)";

const char* const standardExtSensorConfigINI = R"(RS232BaudRate = 4800
RS232Device = /dev/ttyUSB0
btAddress =
btDevice =
mode = 0
)";

const char* const standardHotspotINI = R"(Key = key\ of\ hotspot
SSID = ssid\ of\ your\ hotspot
)";

const char* const standardAircraftsINI = R"(aircraftCount = 1
currentAircraft = 0

[A0]
ListCount = 0
Name = Default
Vbe = 55
Vbg = 60
Vfe = 100
Vne = 200
Vno = 120
Vs = 55
Vso = 45
Vsse = -1
inverseGlideRatio = 9.35
icaoAddress = -1
)";
