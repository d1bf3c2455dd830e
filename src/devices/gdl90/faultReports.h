#pragma once

/// Asked before a line about faulty data is written: of a flood only the first lines of each second may be.
/// Main thread only.
bool mayReportFault();
