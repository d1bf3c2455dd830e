#pragma once

/// Two taps on one place within this time are a double tap. Tests, whose fingers are quicker than any, put 0
/// here: then there is none.
inline double doubleTapSecs = 0.5;
