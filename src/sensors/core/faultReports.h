#pragma once

/// Asked before a line about faulty data is written: of a flood only the first lines of each second may be.
/// Each thread has a count of its own.
bool mayReportFault();
