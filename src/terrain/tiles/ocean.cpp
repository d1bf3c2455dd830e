#include "terrain/tiles/ocean.h"

#include <cstdint>

// ocean.bits is a fixed table without a header: bit n % 8 of byte n / 8, counted from the lowest, is that of
// node n. tools/oceanBits.cpp makes it from the land polygons of Natural Earth (1:10 million, see NOTICE).
// A leaf's bit is set when no land touches it, or it lies south of 60° south or outside the world; a parent's
// when those of all its children are.
// The build hands in the table's path, and the assembler copies it into the program.
asm(R"(
    .pushsection .rodata
isOcean:
    .incbin ")" OCEAN_BITS_FILE R"("
    .popsection
)");

constexpr unsigned oceanBytes = 16644;
extern "C" const std::uint8_t isOcean[oceanBytes] __attribute__((visibility("hidden")));

bool isAllOcean(unsigned id) { return id / 8 >= oceanBytes || (isOcean[id / 8] >> id % 8 & 1) != 0; }
