#pragma once

/// An airway or radial through a fix, and how it is joined. Degrees.
struct InterceptLine {
    double courseToElement = 0;   // along the line towards the fix
    double interceptOffset = 45;  // between the intercept leg and the line
    bool to = true;               // the line is flown away from the fix, to where the airway or radial leads
};
