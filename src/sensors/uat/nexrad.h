#pragma once

#include "sensors/uat/UATFISBHeader.h"

/// Prints the blocks of a radar picture (products 63 and 64), with a digit for each intensity from 0 to 7.
/// Prints nothing for other products.
void decode_nexrad(const UATFISBHeader& header);
