#pragma once

class Context;

/// One frame of the program, 36 ms or more after the last one: takes what has come in, then draws the screen.
void runFrame(Context& context);

/// Only hands the waiting events to those who look at them.
void processEvents(Context& context);

/// Only draws the screen.
void drawFrame(Context& context);
